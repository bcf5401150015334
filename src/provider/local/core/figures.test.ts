import { expect, test } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import { offlineCentre } from '../../../../test/fixtures/offline-centre';

test('a lesson counts for its class and its learner once it is recorded, and only once', async () => {
  await loadScripts('progress-ops');
  const { core, data } = offlineCentre();
  core.write('classes', 'WAY-01', { done: 14, logged: 14 });
  for (const [id] of [...core.store.entries('attendance'), ...core.store.entries('sessionLogs')])
    core.commit([
      { collection: 'attendance', key: id, record: null },
      { collection: 'sessionLogs', key: id, record: null },
    ]);
  const figures = () => {
    const { done, logged } = core.doc('classes', 'WAY-01') ?? {};
    return [done, logged, core.doc('enrollments', 'WAY-01_demo-hv-a')?.done];
  };
  const lessons = Array.from({ length: 15 }, (_, index) => index + 1);
  for (const no of lessons)
    for (const status of ['Vắng', 'Có mặt']) await data.saveAttendance('WAY-01', no, 'demo-hv-a', { status });
  expect(figures()).toEqual([15, 14, 15]);
  for (const no of lessons) await data.saveSessionLog('WAY-01', no, { taught: 'Ôn tập' });
  // Recorded, and called off afterwards.
  const calledOff = { classId: 'WAY-01', sessionNo: 16, sessionId: 's-cancelled' };
  core.write('attendance', 'off', { ...calledOff, studentUid: 'demo-hv-a', status: 'Có mặt' });
  core.write('sessionLogs', 'off', calledOff);
  expect(figures()).toEqual([15, 15, 15]);
  core.write('classes', 'WAY-01', { done: undefined });
  expect(figures()).toEqual([undefined, 15, 15]);
});

test("an enrolment and a new class reach the classes of the people's accounts", async () => {
  const { data } = offlineCentre();
  const classesOf = async (uid: string) => (await data.userOf(uid))?.classes;
  await data.enrollStudent('KID-01', 'demo-hv-a');
  expect(await classesOf('demo-hv-a')).toEqual(['WAY-01', 'KID-01']);
  await data.unenrollStudent('WAY-01', 'demo-hv-a');
  expect(await classesOf('demo-hv-a')).toEqual(['KID-01']);
  await data.createClass({ code: 'WAY-02', programId: 'P16', staffUid: 'demo-gv' });
  expect(await classesOf('demo-gv')).toEqual(['WAY-01', 'WAY-02']);
});
