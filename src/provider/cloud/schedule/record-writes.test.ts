/*
 * Exercises the attendance and session-log saves as the teacher demo-gv, checking both what the
 * reads return and what lies in the store. The cases are make-up records beside regular ones, a
 * session that cannot be read, the trail of attendance edits, and repeated attempts at a log. Each
 * test asks for its own fixture through asTeacher, so none relies on what another wrote.
 */
import { expect, test } from 'vitest';
import { smallCloud } from '../../../../test/fixtures/cloud-page';

const classId = 'WAY-01';

async function asTeacher() {
  const cloud = await smallCloud();
  return { cloud, ...(await cloud.signedIn('demo-gv')) };
}

test('a make-up’s records lie apart, also beside a learner whose uid looks like its mark', async () => {
  const { cloud, data } = await asTeacher();
  // The log key expected below marks a make-up with m and the session id, and this uid starts with
  // the same letter. Its row must still be read as a regular one.
  cloud.set('attendance/WAY-01_4_mai_2', { classId, sessionNo: 4, studentUid: 'mai_2', status: 'late' });
  await data.saveAttendance(classId, 4, 'demo-hv-a', { status: 'absent', sessionId: 's-cancelled' });
  // Same learner and lesson number as the line before, so a key without the make-up mark would
  // overwrite the absence.
  await data.saveAttendance(classId, 4, 'demo-hv-a', { status: 'Có mặt', sessionId: 'makeup1' });
  await data.saveSessionLog(classId, 4, { taught: 'Học bù', sessionId: 'makeup1' });
  const makeup = { makeupSid: 'makeup1' };
  expect(await data.attendanceOf(classId, 4)).toMatchObject({
    'demo-hv-a': { status: 'absent' },
    mai_2: { status: 'late' },
  });
  // Compared as an array of entries because toMatchObject ignores extra keys of an object, but not
  // extra elements of an array: mai_2 must not show up here.
  expect(Object.entries(await data.attendanceOf(classId, 4, makeup))).toMatchObject([
    ['demo-hv-a', { status: 'present' }],
  ]);
  expect([await data.sessionLog(classId, 4), (await data.sessionLog(classId, 4, makeup))?.id]).toEqual([
    null,
    'WAY-01_4_mmakeup1',
  ]);
  await expect(data.saveSessionLog(classId, 3, { taught: 'Khác', sessionId: 'makeup1' })).rejects.toThrow(
    'ghi nhận ở trang buổi 4',
  );
});

test('when the session cannot be read, nothing is saved as if it were a regular one', async () => {
  const { cloud, data } = await asTeacher();
  // Refused without end, so no later attempt can get through and hide the failure.
  cloud.refuse('read', 'sessions', { code: 'unavailable', times: Number.POSITIVE_INFINITY });
  const sessionId = 'makeup1';
  await expect(
    data.saveAttendance(classId, 4, 'demo-hv-a', { status: 'late', sessionId }),
  ).rejects.toHaveProperty('code', 'unavailable');
  await expect(data.saveSessionLog(classId, 4, { taught: 'Bù', sessionId })).rejects.toHaveProperty(
    'code',
    'unavailable',
  );
  expect([await data.recordSession(sessionId), cloud.count('write')]).toEqual([null, 0]);
});

test('only a change of status or note is an edit, and the first time and session stay', async () => {
  const { cloud, data } = await asTeacher();
  const save = (status: string, more = {}) =>
    data.saveAttendance(classId, 1, 'demo-hv-b', { status, ...more });
  const before = cloud.get('attendance/WAY-01_1_demo-hv-b');
  // Already absent in the store, so only hw changes and no edit may be recorded.
  await save('Vắng', { hw: 'Đủ' });
  await save('excused', { note: 'Ốm' });
  // Sent without a note: the stored one is kept, nothing differs, and the list below still holds a
  // single edit.
  await save('excused');
  await expect(save('late', { sessionId: 's-today' })).rejects.toThrow('đã nối với một buổi lịch khác');
  expect(await data.listAttendanceEdits(classId, 1, 'demo-hv-b')).toMatchObject([
    { prevStatus: 'absent', nextStatus: 'excused', note: 'Ốm', byUid: 'demo-gv' },
  ]);
  expect(cloud.get('attendance/WAY-01_1_demo-hv-b')).toMatchObject({
    atMs: before?.atMs,
    sessionId: 's-past',
    ...{ note: 'Ốm', hw: 'Đủ' },
  });
});

test('a repeated attempt keeps the stored log; another keeps what its form does not show', async () => {
  const { data } = await asTeacher();
  const save = (taught: string, attemptId: string, more = {}) =>
    data.saveSessionLog(classId, 3, { taught, attemptId, ...more });
  await save('Một', 's1', { speakingLink: 'https://example.com' });
  expect([await save('Hai', 's1'), (await data.sessionLog(classId, 3))?.taught]).toEqual([
    { id: 'WAY-01_3', reused: true },
    'Một',
  ]);
  // A new attempt id writes, and the link left out of the input survives from the first save.
  await save('Ba', 's2');
  expect(await data.sessionLog(classId, 3)).toMatchObject({
    taught: 'Ba',
    speakingLink: 'https://example.com',
  });
});
