/*
 * Saves a plan through the offline centre and checks that it lies under its class, keyed by the
 * `sessionId` sent, with that key added as `id`.
 */
import { expect, test } from 'vitest';
import { offlineCentre } from '../../../../test/fixtures/offline-centre';
import { unchecked } from '../../../../test/fixtures/unchecked';

test('the plan of a session lies with its class', async () => {
  const { core, data } = offlineCentre();
  const plan = { classId: 'WAY-01', sessionId: 's3', mode: 'custom', custom: { note: 'Nghe' } };
  await unchecked(data).saveSessionPlan(plan);
  expect(core.doc('classes/WAY-01/sessionPlans', 's3')).toMatchObject({ ...plan, id: 's3' });
});
