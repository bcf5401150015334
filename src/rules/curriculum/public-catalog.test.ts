/*
 * Guards the public programme list against two programmes sharing a level or a goal.
 */
import { expect, test } from 'vitest';
import catalog from './public-catalog';

test('every programme has its title, a level code and a goal line of its own', () => {
  const entries = Object.values(catalog.programs);
  expect(new Set(entries.map(({ level }) => level)).size).toBe(19);
  expect(new Set(entries.map(({ goal }) => goal)).size).toBe(19);
  // The name of P05 is `A2-  48 Buổi`: its count is cut off despite the uneven spacing. P19
  // declares no count but still has 35 sessions.
  const { P05, P19 } = catalog.programs;
  expect(P05).toMatchObject({ title: 'A2', declaredSessions: 48, sessionCount: 48 });
  expect(P19).toMatchObject({
    ...{ programId: 'P19', level: 'ADV', title: 'IELTS ADVANCED 6.5+' },
    ...{ declaredSessions: null, sessionCount: 35 },
  });
});
