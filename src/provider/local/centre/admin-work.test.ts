/*
 * Runs the administrator's to-do lists on fixture records, moving the clock and adding records to
 * see rows come and go. The last test covers paging and the change of day.
 */
import { beforeAll, expect, test } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import { fixtureCore, fixtureNow } from '../../../../test/fixtures/local-provider';
import { unchecked } from '../../../../test/fixtures/unchecked';
import { offlineProvider } from '../provider';

// The lists take their rules from loaded scripts and refuse to work without them.
beforeAll(() => loadScripts('admin-work-ops', 'schedule-ops'));

test('the to-do lists', async () => {
  const core = fixtureCore('demo-admin');
  // An open class with no staff belongs in `noStaff`; its one active enrolment gives the count of
  // 1 below.
  core.write('classes', 'NEW-01', { status: 'open', staffUids: [] });
  core.write('enrollments', 'NEW-01_hv-chi', { classId: 'NEW-01', uid: 'hv-chi', status: 'active' });
  const { adminWork } = offlineProvider(core).data;
  expect((await adminWork('today')).rows).toMatchObject([
    { sessionId: 's-today', staffName: 'Lê Thu Giang', startMin: 1080 },
    { sessionId: 'k-today', staffName: 'Phạm Hải' },
  ]);
  expect((await adminWork('noLog')).rows).toMatchObject([
    { sessionId: 's-unlogged' },
    { sessionId: 'k-old', startMin: 510 },
  ]);
  expect((await adminWork('noStaff')).rows).toMatchObject([
    { id: 'NEW-01', reason: 'Lớp demo chưa phân công giáo viên', students: 1 },
  ]);
  const waiting = { assignmentTitle: 'Viết thư', title: 'Viết thư', studentName: 'Trần An', regrade: true };
  expect((await adminWork('toGrade')).rows).toMatchObject([
    { id: 'a-letter_demo-hv-a', version: 2, ...waiting },
  ]);
  // `regrade` above shows that a grade already exists. Once the grade carries version 2, like the
  // submission, the row leaves the list.
  core.write('grades', 'a-letter_demo-hv-a', { version: 2 });
  expect((await adminWork('toGrade')).rows).toEqual([]);
  await expect(unchecked({ adminWork }).adminWork('other')).rejects.toThrow('Loại việc demo chưa hỗ trợ.');
});

test('a session wants its log from the minute in which it ends, until one of its number is written', async () => {
  const core = fixtureCore('demo-admin');
  // `endMin` 540 is 09:00, so the session is not yet due at 08:59 and is due at 09:00.
  const session = { classId: 'KID-01', date: '2026-09-23', startMin: 480, endMin: 540, contentSessionNo: 30 };
  core.write('sessions', 'morning', session);
  async function isFirstAt(time: string): Promise<boolean> {
    core.environment.now = () => Date.parse(`2026-09-23T${time}+07:00`);
    return (await offlineProvider(core).data.adminWork('noLog')).rows[0]?.id === 'morning';
  }
  expect([await isFirstAt('08:59'), await isFirstAt('09:00')]).toEqual([false, true]);
  // This log has no `sessionId`. It settles the session through its own key, built from class
  // KID-01 and `contentSessionNo` 30.
  core.write('sessionLogs', 'KID-01_30', { classId: 'KID-01', sessionNo: 30 });
  expect(await isFirstAt('09:00')).toBe(false);
});

test('eight rows at a time, of the Vietnam day', async () => {
  const core = fixtureCore('demo-admin');
  for (let index = 0; index < 9; index += 1) {
    core.write('sessions', `extra${index}`, { classId: 'KID-01', date: '2026-09-23' });
  }
  // 23:30 UTC of the 22nd is the morning of the 23rd in Vietnam.
  core.environment.now = () => fixtureNow + 20.5 * 3_600_000;
  const { adminWork } = offlineProvider(core).data;
  // Nine sessions fill one page of eight, and `next` is the offset 8. Reading from there gives the
  // ninth row alone and a null `next`.
  expect(await adminWork('today')).toMatchObject({ today: '2026-09-23', next: 8, total: 9 });
  expect(await adminWork('today', 8)).toMatchObject({ rows: [{ id: 'extra8' }], next: null });
});
