/*
 * Sends one edit twice under the same `opId`, with a colleague's change stored in between. The
 * second call must find the receipt of the first and write nothing, so the edit's schedule and the
 * colleague's status both remain.
 */
import { expect, test } from 'vitest';
import { smallCloud } from '../../../../test/fixtures/cloud-page';

test("a repeated edit of a class leaves a colleague's later change alone", async () => {
  const cloud = await smallCloud();
  const { data } = await cloud.signedIn('demo-admin');
  const edit = () =>
    data.updateClass({ code: 'WAY-01', programId: 'P16', sched: 'Thứ ba', status: 'studying', opId: 'op1' });
  await edit();
  cloud.update('classes/WAY-01', { status: 'paused' });
  await edit();
  expect(cloud.get('classes/WAY-01')).toMatchObject({ sched: 'Thứ ba', status: 'paused' });
});
