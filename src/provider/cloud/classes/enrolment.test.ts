/*
 * Reads a roster as a teacher while the server's call for names fails. One refusal is made good by
 * the second try. Two in a row leave the learner whose name only the server tells as "Học viên",
 * until the next read.
 */
import { expect, test } from 'vitest';
import { smallCloud } from '../../../../test/fixtures/cloud-page';

test('a teacher reads who is in the class, also while nobody tells the names of those without an account', async () => {
  const cloud = await smallCloud();
  const { data } = await cloud.signedIn('demo-gv');
  const names = async () => (await data.roster('WAY-01')).current.map(({ name }) => name);
  const all = await names();
  expect(all).toContain('Vũ Dung');
  cloud.refuse('call', 'classRosterPage');
  expect(await names()).toEqual(all);
  // Two refusals use up both the ask and its one repeat.
  cloud.refuse('call', 'classRosterPage', { times: 2 });
  expect(await names()).toEqual(all.map((name) => (name === 'Vũ Dung' ? 'Học viên' : name)));
  expect(await names()).toEqual(all);
});
