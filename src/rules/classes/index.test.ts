/*
 * Exercises the class rules along the way a class takes: its code and record, enrolment against
 * capacity, progress labels, clash warnings, and saving in several steps. The save tests pass a
 * ledger from `noteClassSave` into planning, permission to go on and the final message, so they
 * show how a half-finished save is resumed. Everything runs on plain objects without a store.
 */
import { describe, expect, it, test } from 'vitest';
import * as rules from './index';

const prog = { id: 'P04', name: 'Nhịp 1 · 48 buổi' };

// Codes are trimmed and put in capitals before the check. Nineteen characters pass and twenty
// don't; a single character, a leading hyphen, an underscore or a marked letter is refused.
test.each([
  [' ka-01 ', 'KA-01'],
  ['A234567890123456789', 'A234567890123456789'],
  ['A2345678901234567890', null],
  ['K', null],
  ['-KA', null],
  ['KA_1', null],
  ['LỚP1', null],
  [null, null],
])('class code %j is kept as %j', (raw, code) => {
  expect(rules.normalizeClassCode(raw)).toBe(code);
});

// A bare lookup of `constructor` on a plain object would find an inherited function instead of
// nothing.
test('names that every object inherits are no states and no programmes', () => {
  expect(rules.statusLabel('constructor')).toBe('Chưa xác định');
  expect(rules.levelCodeOfProgram('constructor')).toBeNull();
  expect(rules.levelCodeOfProgram('P19')).toBe('ADV');
});

describe('class records', () => {
  it('writes a new class, its key cut to 80 characters', () => {
    // The key has 81 characters, one more than is kept.
    const form = { code: 'KA-01', prog, staffUid: 'gv1', room: 'P.1', createKey: 'k'.repeat(81) };
    expect(rules.buildCreateClassData(form)).toEqual({
      code: 'KA-01',
      programId: 'P04',
      programName: prog.name,
      staffUids: ['gv1'],
      studentUids: [],
      sched: '',
      room: 'P.1',
      status: 'open',
      done: 0,
      logged: 0,
      createKey: 'k'.repeat(80),
    });
  });

  // Without a place, the ids stay out of the patch and keep their stored values. Null or a place
  // without a room writes empty ids, which clears them, and keeps the typed room. A chosen place
  // overrides the typed room.
  const patch = { programId: 'P04', programName: prog.name, sched: '', status: 'paused' };
  const place = { roomId: 'r1', campusId: 'c1', room: 'Phòng 1' };
  test.each([
    ['no place', undefined, { ...patch, room: 'tự gõ' }],
    ['a cleared place', null, { ...patch, room: 'tự gõ', roomId: '', campusId: '', campusLabel: '' }],
    ['a place without room', {}, { ...patch, room: 'tự gõ', roomId: '', campusId: '', campusLabel: '' }],
    ['a place', place, { ...patch, ...place, campusLabel: '' }],
  ])('updates a class with %s', (_, chosen, expected) => {
    const form = { prog, room: 'tự gõ', status: 'paused', place: chosen };
    expect(rules.buildUpdateClassPatch(form)).toEqual(expected);
  });

  // Unlike the enrolment checks, which return their reason, this one throws.
  it('refuses an unknown state', () => {
    expect(() => rules.buildUpdateClassPatch({ prog, status: 'mở' })).toThrow('Trạng thái lớp không hợp lệ.');
  });

  it('counts what a change of teachers does to each', () => {
    // `b` stands twice before and once after, which gives -1, so duplicates count. `a` is
    // unchanged and left out, as is the empty id.
    expect(rules.staffCountDeltas(['a', 'b', '', 'b'], ['c', 'b', 'a'])).toEqual([
      { uid: 'b', delta: -1 },
      { uid: 'c', delta: 1 },
    ]);
  });
});

const missing =
  'Lớp chưa cấu hình sức chứa. Quản trị cần đặt sĩ số nguyên dương trước khi ghi danh hoặc chuyển lớp.';
const invalid = 'Sức chứa không hợp lệ. Phải là số nguyên dương — không dùng số mặc định.';
const uncounted = 'Thiếu số chỗ đang học (đếm enrollments active, không đếm trang hiển thị).';
const learner = { role: 'hv' };

// The order of the checks shows in which reason wins: class state, then learner, capacity, and
// seats last. An empty capacity is not set, but a blank one is invalid. Seats must be a number, so
// "3" is refused, and 12 of 12 is full while 11 leaves one seat.
test.each([
  ['no class', null, learner, 0, 'Lớp không tồn tại.'],
  ['state before learner', { status: 'draft' }, null, 0, 'Lớp đang ở trạng thái dự thảo, chưa ghi danh.'],
  ['old paused state', { status: 'closed' }, learner, 0, 'Lớp đã tạm dừng, không ghi danh.'],
  [
    'locked learner',
    { capacity: 9 },
    { role: 'hv', active: false },
    0,
    'Học viên không hợp lệ hoặc đã khóa.',
  ],
  ['capacity not set', { capacity: '' }, learner, 0, missing],
  ['blank capacity', { capacity: ' ' }, learner, 0, invalid],
  ['capacity text 12.0', { capacity: '12.0' }, learner, 0, invalid],
  ['capacity 2.5', { capacity: 2.5 }, learner, 0, invalid],
  ['seats as text', { capacity: 12 }, learner, '3', uncounted],
  ['full class', { capacity: ' 12 ' }, learner, 12, 'Lớp đã đủ chỗ.'],
  ['a free seat', { capacity: ' 12 ' }, learner, 11, null],
])('enrolling an account: %s', (_, classRecord, account, seats, expected) => {
  expect(rules.checkEnrollPreconditions(classRecord, account, seats)).toBe(expected);
});

// `validCapacity` wants a whole positive number without a leading zero, while
// `capacityUnconfigured` only converts and compares with 1. So "07" counts as configured, being 7,
// yet can't be saved.
test('the three readers of a capacity differ', () => {
  const read = (capacity: unknown) => [
    rules.validCapacity(capacity),
    rules.capacityUnconfigured({ capacity }),
  ];
  expect([' 12 ', '07', 2.5, '', '0', undefined].map(read)).toEqual([
    [12, false],
    [null, false],
    [null, false],
    [null, true],
    [null, true],
    [null, true],
  ]);
});

test('progress labels', () => {
  const done: [number, number][] = [
    [15, 10],
    [-2, 10],
    [1, 0],
    [23, 40],
  ];
  // More sessions than planned may exceed 100, a negative count becomes 0, and a plan of 0 has no
  // percentage. 23 of 40 is 57.5, rounded to 58.
  expect(done.map(([count, planned]) => rules.progressPct(count, planned))).toEqual([150, 0, null, 58]);
  // The count done is shown even as text, but the total appears only when both are real numbers.
  expect(rules.progressCountLabel('4', '48')).toBe('4 buổi đã ghi · đang cập nhật');
  expect(rules.progressCountLabel(4, 48)).toBe('4/48 buổi');
  expect(rules.sessionMetaLabel(null, ' 90 phút ')).toBe('Đang cập nhật · 90 phút');
});

test('wizard warnings say what is known of a clash', () => {
  const full = {
    date: '2026-09-07',
    slot: '18:00 – 19:30',
    classId: 'KA-01',
    otherClassId: 'KB-02',
    otherSlot: '18:30',
  };
  // Each clash becomes its own line, so the first person has two. A person without a name is shown
  // by key, then by a general word; the null row is dropped, but a null clash still warns. Room
  // notes that are empty or not text are skipped.
  const preview = {
    rows: [
      { name: ' An \n Bình ', conflicts: [full, { slot: '18:00' }] },
      { personKey: 'p:1', conflicts: [{ otherSlot: '18:30' }] },
      null,
      { conflicts: [null] },
    ],
    roomReview: ['P.1 <b>', '', {}],
  };
  expect(rules.wizardWarningLines(preview)).toEqual([
    'An Bình: 07/09/2026 18:00 – 19:30 (lớp KA-01) trùng lớp KB-02 18:30',
    'An Bình: 18:00 (trùng lịch; thiếu thông tin buổi còn lại)',
    'p:1: trùng giờ 18:30 (thiếu thông tin ngày / buổi đã chọn)',
    'Học viên: xung đột lịch (thiếu thông tin ngày, giờ hoặc lớp)',
    'Cần đối chiếu phòng — P.1 <b>',
  ]);
  expect(rules.wizardWarningLines(undefined)).toEqual([]);
});

describe('saving a class in steps', () => {
  // Reduces a plan to the names of its steps, in a fixed order, so the cases can list them.
  const steps = (plan: ReturnType<typeof rules.planClassSave>) =>
    (['create', 'update', 'capacity', 'reassign'] as const).filter((step) => plan[step]);
  // These ledgers are reused by later cases, so `noteClassSave` must return a new one and leave
  // the given one as it was. `halfway` is a class that was created but whose capacity failed.
  const created = rules.noteClassSave(null, ' ka-01 ', 'create', true);
  const halfway = rules.noteClassSave(created, 'KA-01', 'capacity', false);
  const new_ = { code: 'ka-01', cap: '12' };

  // A ledger counts only for its own class: the one of KB-02 doesn't stop KA-01 from being
  // created. On a retry the finished create is not repeated, and an update joins only if something
  // changed. A capacity of "07" drops its step without holding back the create.
  test.each([
    ['a new class', null, new_, ['create', 'capacity']],
    ['a new class with a slip in the capacity', null, { ...new_, cap: '07' }, ['create']],
    ['a class after the ledger of another', { ...created, code: 'KB-02' }, new_, ['create', 'capacity']],
    ['a retry', halfway, { ...new_, editing: true }, ['capacity']],
    ['a retry with changes', halfway, { ...new_, editing: true, changed: true }, ['update', 'capacity']],
    ['an edit', null, { ...new_, editing: true, staffUid: 'gv1' }, ['update', 'reassign']],
  ])('plans %s', (_, ledger, intent, expected) => {
    expect(steps(rules.planClassSave(ledger, intent))).toEqual(expected);
  });

  // The later steps need the class to exist, so a planned create that failed stops them, and a
  // successful one lets them go on.
  it('writes nothing more after a create that failed', () => {
    const plan = rules.planClassSave(null, new_);
    const failed = rules.noteClassSave(null, 'KA-01', 'create', false);
    expect(failed.created).toBe(false);
    expect(rules.classSaveMayFollow(plan, failed)).toBe(false);
    expect(rules.classSaveMayFollow(plan, created)).toBe(true);
  });

  // Continues the same ledger: the capacity is saved on the second try, then moving the sessions
  // to the teacher fails.
  const finished = rules.noteClassSave(halfway, 'KA-01', 'capacity', true);
  const reassigning = rules.noteClassSave(finished, 'KA-01', 'reassign', false);
  const pending = 'Sức chứa lớp KA-01 vẫn chưa lưu. Nhập số nguyên dương rồi bấm Lưu lại.';
  // `before` is the ledger as it stood ahead of this save. Comparing it with `ledger` lets the
  // message tell a capacity saved just now on a retry from one saved along with the create.
  const base = { code: 'ka-01', before: null };
  // The last column tells whether the form may close; the error flag is its opposite. A new class
  // without a capacity closes with a reminder, but one whose capacity failed stays open.
  // `attempted` separates a capacity that was tried and failed from one left empty on the retry.
  test.each([
    ['created', { ...base, ledger: created }, 'Đã tạo lớp KA-01. Đặt sức chứa trước khi ghi danh.', true],
    [
      'created with capacity',
      { ...base, ledger: finished, cap: ' 12 ' },
      'Đã tạo lớp KA-01. Sức chứa 12 học viên.',
      true,
    ],
    [
      'capacity failed',
      { ...base, ledger: halfway, attempted: true },
      'Đã tạo lớp KA-01. Lớp đã tạo nhưng chưa lưu được sức chứa.',
      false,
    ],
    ['capacity emptied', { ...base, ledger: halfway }, pending, false],
    [
      'capacity emptied, class changed',
      { ...base, ledger: halfway, savedChange: true },
      `Đã ghi thay đổi mới của lớp KA-01. ${pending}`,
      false,
    ],
    ['capacity resumed', { ...base, ledger: finished, before: halfway }, 'Đã lưu sức chứa lớp KA-01.', true],
    [
      'teacher not moved',
      { ...base, ledger: reassigning },
      'Đã lưu lớp KA-01. Buổi theo giáo viên vẫn chưa đổi.',
      false,
    ],
    ['edited', { ...base, ledger: null, editing: true }, 'Đã cập nhật lớp KA-01.', true],
  ])('says after a save: %s', (_, save, message, close) => {
    expect(rules.classSaveOutcome(save)).toEqual({ message, error: !close, close });
  });

  it('knows a taken code by the code or the words of the error', () => {
    // The error may be plain text, an object with a code, an `Error` or null, and an unrelated
    // failure must not pass for a taken code.
    const errors = ['Mã lớp Đã tồn tại', { code: 'functions/class-exists' }, new Error('Mất mạng'), null];
    expect(errors.map(rules.classAlreadyExists)).toEqual([true, true, false, false]);
  });
});
