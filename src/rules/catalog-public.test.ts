/*
 * Keeps the public catalogue and the programme list in step, so that a change of id, title,
 * session count or order in one must be repeated in the other.
 */
import { expect, test } from 'vitest';
import catalog from './catalog-public';
import programs from './programs';

test('the public catalogue tells the same of each programme as the programme list', () => {
  const facts = Object.entries(catalog.programs).map(([id, { title, declaredSessions }]) => [
    id,
    title,
    declaredSessions,
  ]);
  // List names may end in the number of sessions, which the titles leave out: `X - 35 buổi` is
  // compared as `X`.
  const withoutSessions = (name: string) => name.replace(/\s*-\s*\d+ buổi$/i, '');
  expect(facts).toEqual(programs.map(({ id, name, sessions }) => [id, withoutSessions(name), sessions]));
});

test('every programme has a level code and a goal line of its own', () => {
  const entries = Object.values(catalog.programs);
  expect(new Set(entries.map(({ level }) => level)).size).toBe(19);
  expect(new Set(entries.map(({ goal }) => goal)).size).toBe(19);
  expect(catalog.programs.P19).toMatchObject({ programId: 'P19', level: 'ADV', sessionCount: 35 });
});
