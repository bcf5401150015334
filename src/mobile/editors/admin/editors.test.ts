/*
 * Exercises the office's class, enrolment, family and session editors from painted form to stored
 * document. A test asks editorsOf for a demo user, paints a screen, sends a form through the save
 * that came with it, and reads the result with core.doc. Entries given to save replace single
 * values, and the rest goes out as painted. Because save belongs to the form painted earlier, a
 * core.write between the two plays the part of a colleague's change. Several tests depend on that
 * order.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { fixtureNow } from '../../../../test/fixtures/local-provider';
import { editorsOf } from '../../../../test/fixtures/phone-editors';

// One test stubs a global and another pins Date.now. Left in place, either would leak into the
// tests that follow.
afterEach(() => {
  vi.unstubAllGlobals();
  vi.restoreAllMocks();
});

// One id serves all four screens although it names a class, because the role is checked before any
// painter looks at the params.
test.each(['classEdit', 'enrollment', 'family', 'sessionEdit'] as const)(
  '%s is for administrators',
  async (screen) => {
    const { paint } = await editorsOf('demo-gv');
    await expect(paint(screen, { id: 'WAY-01' })).rejects.toThrow('Chỉ quản trị được mở màn này.');
  },
);

test('a class needs a name of its own and room for its learners', async () => {
  const { paint, core } = await editorsOf('demo-admin');
  const { save } = await paint('classEdit', { id: 'WAY-01' });
  const notWhole = 'Sức chứa phải là số nguyên dương.';
  // Each entry breaks one rule while the rest of the form stays valid. Refusals write nothing, so
  // the same form can be sent again for every row. A lone blank counts as empty, kid-01 hits
  // KID-01 despite its case, and WAY-02 is refused as a changed code even though no class has it.
  for (const [entries, message, field] of [
    [{ programId: ' ' }, 'Nhập mã lớp, tên và mã chương trình.', 'programId'],
    [{ code: 'kid-01' }, 'Mã lớp đã tồn tại.', 'code'],
    [{ code: 'WAY-02' }, 'Mã lớp không đổi.', 'code'],
    [{ capacity: '' }, notWhole, 'capacity'],
    [{ capacity: '0' }, notWhole, 'capacity'],
    [{ capacity: '2.5' }, notWhole, 'capacity'],
    [{ capacity: '2' }, 'Sức chứa không được nhỏ hơn sĩ số đang ghi danh.', 'capacity'],
  ] as const) {
    await expect(save('classEdit', entries)).rejects.toMatchObject({ message, field });
  }
  // Three learners are enrolled, so 3 is the smallest capacity that passes, right after 2 was
  // refused.
  expect(await save('classEdit', { capacity: '3' })).toEqual({
    message: 'Đã lưu lớp.',
    route: { screen: 'classes', params: { id: 'WAY-01' } },
  });
  // The capacity arrives as text and has to be stored as a number.
  expect(core.doc('classes', 'WAY-01')).toMatchObject({ capacity: 3, status: 'studying' });
});

test('a class that was taught goes on to another course only when that is confirmed', async () => {
  const { paint, core } = await editorsOf('demo-admin');
  const { save } = await paint('classEdit', { id: 'WAY-01' });
  // Another programme code is what triggers the question. Changing the name alone would not.
  const next = { programId: 'P17', programName: 'Sau Waystage' };
  await expect(save('classEdit', next)).rejects.toMatchObject({
    message: expect.stringContaining('Đổi khóa của lớp đã học?'),
    field: 'newCourse',
  });
  // The form that was refused is sent again with the box ticked, and this time the taught lessons
  // no longer hold it back.
  await save('classEdit', { ...next, newCourse: 'yes' });
  expect(core.doc('classes', 'WAY-01')).toMatchObject(next);
});

// Covers values that the form cannot offer to a new class: a teacher who is inactive, a second
// teacher, and a status outside the list.
test('a save keeps the teachers until theirs is changed, and a status that the form would not offer', async () => {
  const { paint, core } = await editorsOf('demo-admin');
  core.write('users', 'demo-gv', { active: false });
  core.write('classes', 'WAY-01', { staffUids: ['demo-gv', 'gv-hai'], status: 'draft' });
  // Only the schedule is changed, so the first teacher goes out as painted and teachersOf returns
  // the stored list whole.
  await (await paint('classEdit', { id: 'WAY-01' })).save('classEdit', { sched: 'T3' });
  expect(core.doc('classes', 'WAY-01')).toMatchObject({
    sched: 'T3',
    staffUids: ['demo-gv', 'gv-hai'],
    status: 'draft',
  });
  // Choosing the second teacher is a change of the first, so the list shrinks to that one person.
  await (await paint('classEdit', { id: 'WAY-01' })).save('classEdit', { staffUid: 'gv-hai' });
  expect(core.doc('classes', 'WAY-01')?.staffUids).toEqual(['gv-hai']);
  // A new class has no stored teacher to keep, so the inactive one must not appear among the
  // choices.
  expect((await paint('classEdit')).text).not.toContain('Lê Thu Giang');
});

test('a move never drops a teacher who has left without a word, nor overwrites a newer change', async () => {
  const { paint, core } = await editorsOf('demo-admin');
  // An undefined active flag is enough to count as having left. The teacher is then no longer
  // offered.
  core.write('users', 'demo-gv', { active: undefined });
  expect((await paint('sessionEdit', { id: 'k-today' })).text).not.toContain('Lê Thu Giang');
  const { save } = await paint('sessionEdit', { id: 's-next' });
  await expect(save('sessionEdit')).rejects.toThrow('Nhập lý do điều chỉnh.');
  const move = { date: '2026-09-30', reason: 'Mưa bão' };
  // The session still names the teacher who left. The move is refused aloud, where dropping the
  // teacher silently would leave the session with nobody.
  await expect(save('sessionEdit', move)).rejects.toThrow('Giáo viên không tồn tại hoặc ngừng hoạt động.');
  await save('sessionEdit', { ...move, staffUid: 'gv-hai' });
  expect(core.doc('sessions', 's-next')).toMatchObject({ date: '2026-09-30', staffUid: 'gv-hai' });
  // This form is painted with gv-hai as teacher, and the write after it makes the stored value
  // newer than the painted one.
  const again = await paint('sessionEdit', { id: 's-next' });
  core.write('sessions', 's-next', { staffUid: 'demo-gv' });
  await expect(again.save('sessionEdit', { reason: 'Lại', staffUid: '' })).rejects.toThrow(
    '• staffUid: “demo-gv”',
  );
  // The first attempt reported the newer value by name. Sending the same form again goes through,
  // so the refusal asks for a second look and does not block for good.
  await again.save('sessionEdit', { reason: 'Lại', staffUid: '' });
  expect(core.doc('sessions', 's-next')).toMatchObject({ date: '2026-09-30', staffUid: '' });
});

test('only a cancelled session is made up for, and the make-up keeps its lesson', async () => {
  const { paint, core } = await editorsOf('demo-admin');
  // A function and not a painted form, since painting has to fail before the session is cancelled
  // and succeed afterwards.
  const makeup = () => paint('sessionEdit', { id: 's-next', mode: 'makeup' });
  await expect(makeup()).rejects.toThrow('Tạo buổi bù từ buổi gốc đã nghỉ.');
  const { save } = await paint('sessionEdit', { id: 's-next', mode: 'cancel' });
  // A reason without the confirmation is not enough to cancel for the whole class.
  await expect(save('sessionCancel', { reason: 'Lễ' })).rejects.toThrow(
    'Nhập lý do và xác nhận nghỉ cả lớp.',
  );
  await save('sessionCancel', { reason: 'Lễ', confirmed: 'yes' });

  // The dates below are fixed, so the clock is pinned too. Their distance from now then stays the
  // same on whatever day the test runs.
  vi.spyOn(Date, 'now').mockReturnValue(fixtureNow);
  const form = await makeup();
  const taken = { date: '2026-10-01', startMin: 1080, endMin: 1170, roomId: 'room-101' };
  // Another class takes room-101 for the same day and hours, so a make-up on that date that keeps
  // the original's room has to clash.
  core.write('sessions', 'k-other', { classId: 'KID-01', ...taken, status: 'scheduled' });
  const entries = { date: '2026-10-01', reason: 'Bù lễ' };
  await expect(form.save('sessionEdit', entries)).rejects.toThrow('Trùng phòng với buổi KID-01');
  // Typed without diacritics and with a doubled space, the name must still find room-102. The new
  // date and room also get round the clash above.
  const heldYesterday = { date: '2026-09-21', room: 'phong  102' };
  const saved = await form.save('sessionEdit', { ...entries, ...heldYesterday });
  // The cancelled session records the id of its make-up, and the route has to lead to that same
  // id.
  const id = String(core.doc('sessions', 's-next')?.makeupBy);
  expect(saved).toMatchObject({ route: { screen: 'session', params: { id } } });
  expect(core.doc('sessions', id)).toMatchObject({
    date: '2026-09-21',
    contentSessionNo: 5,
    roomId: 'room-102',
  });
});

// Rows list only the keys that matter, as toMatchObject ignores the others. For free text the
// empty roomId and campusLabel are the point: they show that the ids of the former room were
// cleared.
test.each([
  [
    'the name of a catalogued room',
    'phòng 102',
    { room: 'Phòng 102', roomId: 'room-102', campusLabel: 'Cơ sở Một' },
  ],
  ['its name with the campus', 'Cơ sở Một · Phòng 102', { room: 'Phòng 102', roomId: 'room-102' }],
  ['any other text', 'Sân trường', { room: 'Sân trường', roomId: '', campusLabel: '' }],
  ['the own room, untouched', 'Phòng 101', { room: 'Phòng 101', roomId: 'room-101' }],
])('%s is the room of a session and of a class', async (_, room, place) => {
  const { paint, core } = await editorsOf('demo-admin');
  const own = { room: 'Phòng 101', roomId: 'room-101', campusId: 'campus-1', campusLabel: 'Cơ sở Một' };
  // Starts the class in Phòng 101, so the last row leaves its room unchanged. saveClass then sends
  // no place, and the stored roomId has to survive.
  core.write('classes', 'WAY-01', own);
  await (await paint('sessionEdit', { id: 's-next' })).save('sessionEdit', { room, reason: 'Đổi phòng' });
  expect(core.doc('sessions', 's-next')).toMatchObject(place);
  await (await paint('classEdit', { id: 'WAY-01' })).save('classEdit', { room });
  expect(core.doc('classes', 'WAY-01')).toMatchObject(place);
});

test('with the shared demo a class takes its programme from the library', async () => {
  const { paint, core } = await editorsOf('demo-admin');
  // The library calls the programme Waystage while the stored class calls it Way to English, which
  // lets the checks below tell the two sources apart.
  const courseRequest = vi.fn().mockResolvedValue({ courses: [{ programId: 'P16', name: 'Waystage' }] });
  vi.stubGlobal('QuiloSharedDemo', { courseRequest, catchUp: async () => {} });
  await (await paint('classEdit', { id: 'WAY-01' })).save('classEdit');
  // An untouched save of a class that stays on its course must not take over the library's name.
  expect(core.doc('classes', 'WAY-01')?.programName).toBe('Way to English');

  // The programme in the params preselects the course, so no name has to be given in the entries.
  const { save } = await paint('classEdit', { programId: 'P16' });
  await save('classEdit', { code: 'WAY-02', capacity: '9' });
  expect(core.doc('classes', 'WAY-02')).toMatchObject({
    programName: 'Waystage',
    status: 'recruiting',
    staffUids: [],
  });
  // The form was painted while P16 was still listed. Emptying the library now shows that the save
  // reads it again.
  courseRequest.mockResolvedValue({ courses: [] });
  await expect(save('classEdit', { code: 'WAY-03', capacity: '9' })).rejects.toThrow(
    'Khóa học không còn trong danh mục.',
  );
  courseRequest.mockRejectedValue(new Error('Mất mạng'));
  // Painted while the read fails, this form has no picker, only the manual fields.
  const unread = await paint('classEdit', { id: 'WAY-01' });
  expect(unread.text).toContain('Chưa tải được danh mục khóa.');
  // It can be read by now, which is no colleague's change.
  courseRequest.mockResolvedValue({ courses: [{ programId: 'P16', name: 'Waystage' }] });
  await unread.save('classEdit', { sched: 'T3' });
  expect(core.doc('classes', 'WAY-01')).toMatchObject({ programName: 'Way to English', sched: 'T3' });
});

// Each change puts a different obstacle in the way. The first row also has an invalid capacity,
// which shows that the finished status is reported before it. In the last row 3 places meet three
// learners, so equal already means full.
test.each([
  [{ status: 'completed', capacity: 0 }, 'Lớp đã đóng hoặc hoàn thành. Chưa', 'Lớp đã đóng hoặc hoàn thành.'],
  [{ capacity: 2.5 }, 'Cần đặt sức chứa hợp lệ', 'Đặt sức chứa hợp lệ trước khi ghi danh.'],
  [{ capacity: 3 }, 'Lớp đã đủ sức chứa. Điều chỉnh', 'Lớp đã đủ sức chứa.'],
])('a class with %o takes nobody, not by an older form either', async (change, shown, refusal) => {
  const { paint, core } = await editorsOf('demo-admin');
  // Painted before the change, while enrolling was still possible. Its save at the end has to be
  // stopped by the fresh records.
  const older = await paint('enrollment', { id: 'WAY-01' });
  core.write('classes', 'WAY-01', change);
  const { text, kinds } = await paint('enrollment', { id: 'WAY-01' });
  expect(text).toContain(shown);
  // Three withdrawal forms and no enrolment form: learners can still be taken out of a class that
  // accepts no more.
  expect(kinds).toEqual(['unenroll', 'unenroll', 'unenroll']);
  await expect(older.save('enrollment', { uid: 'hv-chi' })).rejects.toThrow(refusal);
});

test('a learner whose place was reserved meanwhile is not withdrawn by an older form', async () => {
  const { paint, core, data } = await editorsOf('demo-admin');
  const { save } = await paint('enrollment', { id: 'WAY-01' });
  // Goes past the form to reserve the place, as a colleague would while the form is open.
  const { id } = await data.unenrollStudent('WAY-01', 'demo-hv-a', 'reserved');
  await expect(save('unenroll', { confirmed: 'yes' })).rejects.toThrow('Học viên không còn ghi danh lớp.');
  // The refused withdrawal must leave the reservation standing, not turn it into a withdrawal.
  expect(core.doc('enrollments', String(id))?.status).toBe('reserved');
});

test('a link between two people without accounts is revoked and approved again', async () => {
  const { paint, core } = await editorsOf('demo-admin');
  // The id contains both person ids. Approval sends just the two sides, and the last check
  // confirms that it reaches this same document instead of making a second link.
  const id = 'pl_ppe-me__ppe-dung';
  core.write('people', 'pe-me', { kind: 'ph', name: 'Mẹ Dung', authUid: '' });
  const sides = { parentUid: '', studentUid: '', parentPersonId: 'pe-me', studentPersonId: 'pe-dung' };
  core.write('familyLinks', id, { ...sides, kind: 'contact', status: 'active' });
  const active = await paint('family', { id });
  await expect(active.save('familyRevoke')).rejects.toThrow('Xác nhận trước khi thu hồi.');
  await active.save('familyRevoke', { confirmed: 'yes' });
  // Neither side has an account to take a name from, so the row shows the general labels.
  expect((await paint('family')).text).toContain('Hồ sơ phụ huynh → Hồ sơ học viên · Đã thu hồi');

  const revoked = await paint('family', { id });
  await expect(revoked.save('familyApprove')).rejects.toThrow('Xác minh danh tính trước khi duyệt.');
  await revoked.save('familyApprove', { confirmed: 'yes' });
  expect(core.doc('familyLinks', id)?.status).toBe('active');
});
