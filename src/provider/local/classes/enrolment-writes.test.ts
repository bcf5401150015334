/*
 * Follows learners as they join, leave and return, both with an account and without one. It checks
 * the enrolment record and also the class's own `studentUids`, which has to change along with it.
 */
import { expect, test } from 'vitest';
import { offlineCentre } from '../../../../test/fixtures/offline-centre';

test('a learner leaves and comes back on one record', async () => {
  const { core, data } = offlineCentre();
  const before = core.store.entries('enrollments').length;
  expect(await data.unenrollStudent('WAY-01', 'demo-hv-a')).toMatchObject({ status: 'withdrawn' });
  expect(await data.enrollStudent('WAY-01', 'demo-hv-a')).toMatchObject({
    id: 'WAY-01_demo-hv-a',
    status: 'active',
  });
  // The record's id is made of class and learner, so coming back lands on the withdrawn record and
  // the count stays the same.
  expect(core.store.entries('enrollments')).toHaveLength(before);
});

test('a person without an account is enrolled, listed and withdrawn by the key of the pickers', async () => {
  const { core, data } = offlineCentre();
  const key = 'person:pe-dung';
  expect(await data.enrollStudent('KID-01', key)).toMatchObject({ id: 'KID-01_pe-dung', uid: 'pe-dung' });
  const { current } = await core.call('roster', 'KID-01');
  // The new enrolment is the last entry of the store, hence the last row of the roster.
  expect(current.at(-1)).toMatchObject({ personId: 'pe-dung', name: 'Vũ Dung' });
  expect(await data.unenrollStudent('KID-01', key, 'reserved')).toMatchObject({ status: 'reserved' });
  // The shipped enrolment names the person only in `personId`.
  expect(await data.unenrollStudent('WAY-01', key)).toMatchObject({ id: 'WAY-01_pe-dung' });
});

// Neither value leads to an enrolment id, so the refusal carries the general message and nothing
// is saved.
test.each(['hv-unknown', ''])('withdrawing %j touches nobody', async (uid) => {
  const { core, data } = offlineCentre();
  const before = core.store.text();
  await expect(data.unenrollStudent('WAY-01', uid)).rejects.toMatchObject({
    code: 'demo-only',
    message: 'Thao tác này chưa mô phỏng trong bản demo; hệ thống thật sẽ nối sau.',
  });
  expect(core.store.text()).toBe(before);
});

test('the class lists the accounts that learn in it, each once', async () => {
  const { core, data } = offlineCentre();
  const listed = () => core.store.get('classes', 'KID-01')?.studentUids;
  // Another account is put on the list first, to show that joining and leaving keep it.
  core.write('classes', 'KID-01', { studentUids: ['demo-hv-b'] });
  // Enrolling twice must not list the account twice, and the person without an account must not
  // appear at all.
  for (const key of ['demo-hv-a', 'demo-hv-a', 'person:pe-dung']) await data.enrollStudent('KID-01', key);
  expect(listed()).toEqual(['demo-hv-b', 'demo-hv-a']);
  // Any status other than `active` takes the learner off the list, not only a withdrawal.
  await data.unenrollStudent('KID-01', 'demo-hv-a', 'reserved');
  expect(listed()).toEqual(['demo-hv-b']);
});
