/*
 * Checks what happens to classes, sessions and rights when a teacher is replaced, leaves, changes
 * account state or stands in for another. The tests drive the callables as different users against
 * an in-memory centre, then read its documents or call again as the user concerned. `turnClock`
 * sets day and time where a right begins or ends. In the two last tests the order of calls
 * matters: each step builds on the records, patches and clock left by the one before.
 */
import { describe, expect, it } from 'vitest';
import { calendar, cloudCentre, turnClock } from '../../../../test/fixtures/cloud-centre';

describe('a change of teacher', () => {
  const change = { classId: 'WAY-01', mode: 'replace', toUid: 'gv-5', effectiveFrom: calendar.day(7) };

  it('moves the previewed sessions at once, and the rights on its day', async () => {
    const { admin, as, documents } = cloudCentre();
    const { moving } = await admin('staffChangePreview', { kind: 'reassign', ...change });
    expect(moving).toHaveLength(8);
    // `due` is false because the change takes effect on day 7, yet the eight sessions are moved at
    // once.
    expect(await admin('classReassignStaff', change)).toMatchObject({ moved: 8, due: false });
    // Session 16 lies before the effective day and keeps its teacher; 17 is the first to change.
    // 17 to 24 makes the eight.
    expect(['16', '17'].map((no) => documents.get(`sessions/way01s${no}`)?.staffUid)).toEqual([
      'demo-gv',
      'gv-5',
    ]);
    // Asks through the teacher's own list of classes, so it tests the right as the teacher meets
    // it and not a stored field.
    const holds = async (uid: string) =>
      (await as(uid)('gvMyClasses')).rows.some(({ id }) => id === 'WAY-01');
    expect([await holds('demo-gv'), await holds('gv-5')]).toEqual([true, false]);
    // Turning the clock to the first minute of day 7 is enough: no further call is made before the
    // class changes hands.
    turnClock(7, '00:00');
    expect([await holds('demo-gv'), await holds('gv-5')]).toEqual([false, true]);
  });

  it('waits until records without a session are reviewed, in the version that was shown', async () => {
    const { admin, patch } = cloudCentre();
    const path = 'sessionLogs/WAY-01_3';
    // Asks for the preview anew each time, since the review has to carry the record as it is at
    // that moment.
    const unmapped = async () =>
      (await admin('staffChangePreview', { kind: 'reassign', ...change })).unmappedDocs?.[0];
    const review = (record?: object) =>
      admin('classRecordReview', { classId: 'WAY-01', items: [{ ...record, sessionId: 'way01s03' }] });
    // Takes the session away from an existing log, which is what holds up the change of teacher.
    patch(path, { sessionId: '' });
    await expect(admin('classReassignStaff', change)).rejects.toThrow('chưa nối buổi lịch');
    const shown = await unmapped();
    // The log changes after it was shown, so a review based on the earlier copy must be refused.
    // The copy fetched afterwards passes.
    patch(path, { taught: 'Sửa lại.' });
    await expect(review(shown)).rejects.toThrow('đã đổi sau lúc xem');
    expect(await review(await unmapped())).toMatchObject({ count: 1, remaining: 0 });
    // The same request that was refused at the start now passes, as no record is left to review.
    expect(await admin('classReassignStaff', change)).toMatchObject({ moved: 8 });
  });
});

describe('accounts', () => {
  // `as const` keeps the callable names as literal types, which the typed `admin` call needs. The
  // rows on `demo-admin` show that an administrator cannot stop, lock or demote themselves.
  it.each([
    ['staffHandoverAndStop', { uid: 'gv-3' }, 'Cần mã giáo viên nhận'],
    ['staffHandoverAndStop', { uid: 'gv-3', toUid: 'gv-4' }, 'trùng giờ 1 chỗ'],
    ['staffHandoverAndStop', { uid: 'demo-admin' }, 'Không tự ngừng'],
    ['authLock', { uid: 'demo-admin' }, 'Không tự khóa'],
    ['adminRevoke', { uid: 'demo-admin' }, 'Không tự hạ'],
    ['adminGrant', { uid: 'gv-1' }, 'callable từ chối'],
    ['adminAssignRole', { email: 'quan-tri@quilo.example', role: 'gv' }, 'Không đổi vai trò quản trị'],
    ['adminAssignRole', { email: 'giao-vien@quilo.example', role: 'hv' }, 'Không đổi vai trò giáo viên'],
    ['adminAssignRole', { email: 'nguoi-moi@quilo.example', role: 'admin' }, 'Chỉ cấp vai trò'],
    ['adminAssignRole', { email: 'la@quilo.example', role: 'hv' }, 'Chưa có tài khoản'],
  ] as const)('refuses %s of %o', async (name, input, reason) => {
    await expect(cloudCentre().admin(name, input)).rejects.toThrow(reason);
  });

  it('keeps one administrator when two lock each other at once', async () => {
    const { admin, as, patch, accounts } = cloudCentre();
    patch('users/gv-1', { role: 'admin' });
    // `allSettled` lets the test go on whichever call is refused. What counts is the state after
    // it: one of the two accounts is still open.
    await Promise.allSettled([
      admin('authLock', { uid: 'gv-1' }),
      as('gv-1')('authLock', { uid: 'demo-admin' }),
    ]);
    expect(['demo-admin', 'gv-1'].map((uid) => accounts.get(uid)?.disabled)).toEqual([false, true]);
    await admin('authUnlock', { uid: 'gv-1' });
    expect(accounts.get('gv-1')?.disabled).toBe(false);
    // Passes if it does not throw: after the unlocking, the second administrator can use
    // administrator calls again.
    await as('gv-1')('adminOpsStats');
  });

  it('hands classes and sessions over, and gives none back with the employment', async () => {
    const { admin, as, documents } = cloudCentre();
    await admin('staffHandoverAndStop', { uid: 'gv-3', toUid: 'gv-5' });
    expect(documents.get('classes/A3-02')).toMatchObject({ staffUids: ['gv-5'], formerStaffUids: ['gv-3'] });
    // What he has taught stays his.
    const kept = documents.list('sessions').filter(([, { staffUid }]) => staffUid === 'gv-3');
    // The first two sessions are over and keep his name; no other session may still carry it.
    expect(kept.map(([id]) => id)).toEqual(['a302s01', 'a302s02']);
    await expect(as('gv-3')('gvMyClasses')).rejects.toThrow('đã ngừng');
    await admin('staffRestore', { uid: 'gv-3' });
    // Restoring the employment opens his list again, but it is empty: the classes stay with the
    // one who took them over.
    expect((await as('gv-3')('gvMyClasses')).rows).toEqual([]);
  });

  it('gives a role to who can already sign in', async () => {
    const { admin, as } = cloudCentre();
    // The blank and the capitals in the address are deliberate; the account must be found all the
    // same.
    await admin('adminAssignRole', { email: ' Nguoi-Moi@quilo.example', role: 'gv', name: 'Cô Trang' });
    expect((await as('newcomer')('gvMyClasses')).rows).toEqual([]);
    // The search finds the name without its accents. `profile` is null because the role was given
    // without a staff profile.
    expect((await admin('staffDirectory', { q: 'co tr' })).rows).toMatchObject([
      { uid: 'newcomer', profile: null },
    ]);
  });
});

it('lets a substitute record the one session, from shortly before it to the end of its day', async () => {
  const { as, documents, patch } = cloudCentre();
  const teacher = as('demo-gv');
  const form = {
    sessionId: 'ka03s13',
    sessionNo: 13,
    taught: 'Đồ chơi',
    attendance: { 'cm-hv-001': 'late' },
  };
  // Each call sends the full form with one part replaced, so a refusal points to that part.
  const record = (other = {}) => teacher('subSessionRecord', { ...form, ...other });
  // The roll can already be read here, before the time from which records are taken.
  expect((await teacher('subSessionContext', form)).students).toHaveLength(10);
  turnClock(2, '17:14');
  await expect(record()).rejects.toThrow('Ghi được từ 15 phút trước 17:30');
  turnClock(2, '17:15');
  await expect(record({ sessionNo: 12 })).rejects.toThrow('nội dung buổi 13');
  await expect(record({ attendance: { 'hv-01': 'late' } })).rejects.toThrow('không còn ghi danh');
  // The refused mark came after the log was drafted, so this proves that nothing of a refused call
  // is kept.
  expect(documents.get('sessionLogs/KA-03_13')).toBeUndefined();

  expect(await record()).toMatchObject({ attendance: 1 });
  // Changes late to present; together with the first record this must leave exactly one edit.
  await record({ attendance: { 'cm-hv-001': 'present' } });
  expect(documents.get('sessionLogs/KA-03_13')).toMatchObject({ bySubstitute: true, sessionId: 'ka03s13' });
  expect(documents.list('attendance/KA-03_13_cm-hv-001/edits')).toMatchObject([
    [expect.any(String), { prevStatus: 'late' }],
  ]);
  // Flattens the answer to the log flag followed by the marks shown, leaving out learners without
  // a mark.
  const recorded = async () => {
    const { students, hasLog } = await teacher('subSessionContext', form);
    return [hasLog, ...students.flatMap(({ mark }) => mark ?? [])];
  };
  // His own log and mark are hidden from him. Once both are patched to carry another teacher's id,
  // they appear as true and present.
  expect(await recorded()).toEqual([false]);
  for (const path of ['sessionLogs/KA-03_13', 'attendance/KA-03_13_cm-hv-001'])
    patch(path, { byUid: 'gv-3' });
  expect(await recorded()).toEqual([true, 'present']);

  // Midnight ends the day of the session: both recording and the view of the class are closed.
  turnClock(3, '00:00');
  await expect(record()).rejects.toThrow('Ngoài khung này');

  turnClock(3, '00:00');
  await expect(teacher('subSessionContext', form)).rejects.toThrow('Ngoài khung này');
});

it('keeps a substitute from the number and the roll of another session', async () => {
  const { as, patch, documents } = cloudCentre();
  const record = (sessionNo: number) =>
    as('demo-gv')('subSessionRecord', { sessionId: 'ka03s13', sessionNo, taught: 'Đồ chơi' });
  turnClock(2, '18:00');
  // Without a planned number, the one sent along is used, so the checks on a free number come into
  // play.
  patch('sessions/ka03s13', { contentSessionNo: null });
  await expect(record(14)).rejects.toThrow('Nội dung buổi 14 đã gắn cho buổi khác của lớp.');
  const mark = { classId: 'KA-03', sessionNo: 13, studentUid: 'cm-hv-001', status: 'absent' };
  // The mark under number 13 now belongs to session 12. The call sends no attendance at all and
  // must be refused even so.
  patch('attendance/KA-03_13_cm-hv-001', { ...mark, sessionId: 'ka03s12' });
  await expect(record(13)).rejects.toThrow('Điểm danh buổi số 13 đã nối với một buổi lịch khác');
  expect(documents.get('sessionLogs/KA-03_13')).toBeUndefined();

  // With the mark tied to this session, the same call passes and creates the log, on which the
  // last step relies.
  patch('attendance/KA-03_13_cm-hv-001', { sessionId: 'ka03s13' });
  await record(13);
  // Planned for another day since, it stays his to correct.
  patch('sessions/ka03s14', { contentSessionNo: 13 });
  // Number 13 is now planned for another session, but the log exists already and belongs to this
  // one, so the correction is accepted. No marks were sent, hence 0.
  expect(await record(13)).toMatchObject({ attendance: 0 });
});
