/*
 * Checks the decision that ends one teacher's work and passes their classes and coming sessions to
 * another. The tests share one valid set of options and state only what differs, so an answer can
 * be traced to the changed fields. The main path is compared as a whole plan, the other cases by
 * the parts that matter. Time is a fixed instant passed in as an option, so the results don't
 * depend on the day of the run.
 */
import { expect, test } from 'vitest';
import { decideHandoverAndStop, type HandoverOptions } from './hand-over';

const now = Date.UTC(2026, 2, 2, 3); // 10:00 on 2 March in Vietnam
const lan = { uid: 'lan', role: 'gv', active: true };
/**
 * The locked sign-in is deliberate in every case: a receiver needs to be active, not able to sign
 * in.
 */
const minh = { uid: 'minh', role: 'gv', active: true, authDisabled: true };
const session = (id: string, date: string, startMin = 600, classId = 'B1', staffUid = 'lan') => ({
  id,
  classId,
  date,
  startMin,
  endMin: startMin + 60,
  staffUid,
  room: '',
});
/**
 * The stored terms use `from` and may lack a bound; the plan must show them as `fromMs` and
 * `untilMs`, with null for an open end.
 */
const b1 = {
  id: 'B1',
  code: 'B1',
  staffUids: ['hoa', 'lan'],
  staffTerms: { lan: { from: 1, role: 'main' }, hoa: { role: 'co' } },
};
/**
 * `users` can be left out because the last-administrator check reads it only when the target is an
 * administrator.
 */
const options: HandoverOptions = {
  target: lan,
  actorUid: 'boss',
  toUid: 'minh',
  toUser: minh,
  nowMs: now,
  opId: 'op',
  classes: [b1],
};
/**
 * The merge is shallow: a given field replaces the whole default, and an explicit undefined
 * removes it, as the test without a time needs.
 */
const changed = (change: HandoverOptions) => decideHandoverAndStop({ ...options, ...change });

test('the receiver takes the classes from now on and the sessions that nobody has recorded yet', () => {
  // This term starts 5 ms after the decision, so it moves to the receiver with both bounds, and
  // nothing of it stays with `lan`. In B1 the term has begun, so it's kept and cut at `now`.
  const future = {
    code: 'B2',
    staffUids: ['lan'],
    staffTerms: { lan: { from: now + 5, until: now + 9, role: 'co' } },
  };
  // The later session comes first in the input, while the plan must list them by date. `noted` is
  // linked to a record and stays with `lan`.
  const plan = changed({
    classes: [b1, future],
    futureSessions: [
      session('late', '2026-03-04'),
      session('early', '2026-03-03'),
      session('noted', '2026-03-03', 900),
    ],
    linked: { noted: true },
  });
  const early = session('early', '2026-03-03');
  const late = session('late', '2026-03-04');
  expect(plan).toEqual({
    ok: true,
    opId: 'op',
    employmentActive: false,
    writes: [
      {
        col: 'classes',
        id: 'B1',
        patch: { staffUids: ['minh', 'hoa'] },
        terms: {
          lan: { fromMs: 1, untilMs: now, role: 'main' },
          hoa: { fromMs: null, untilMs: null, role: 'co' },
          minh: { fromMs: now, untilMs: null, role: 'main' },
        },
      },
      {
        col: 'classes',
        id: 'B2',
        patch: { staffUids: ['minh'] },
        terms: { minh: { fromMs: now + 5, untilMs: now + 9, role: 'co' } },
      },
      { col: 'sessions', id: 'early', patch: { staffUid: 'minh' } },
      { col: 'sessions', id: 'late', patch: { staffUid: 'minh' } },
      { col: 'users', id: 'lan', patch: { active: false } },
    ],
    today: '2026-03-02',
    moving: [early, late],
    excluded: [
      {
        session: session('noted', '2026-03-03', 900),
        reason: 'Buổi đã có điểm danh / nhật ký nối buổi — giữ giáo viên đã ghi',
      },
    ],
    conflicts: [],
    writeCount: 12,
    writeLimit: 450,
    classIds: ['B1', 'B2'],
  });
});

test('without a time only the lists of teachers change', () => {
  // With no terms in play, `lan` is dropped from the list and `minh` added at its end; the write
  // has no `terms`.
  expect(changed({ nowMs: undefined, fromDate: '2026-03-02' })).toMatchObject({
    ok: true,
    writes: [{ col: 'classes', id: 'B1', patch: { staffUids: ['hoa', 'minh'] } }, { col: 'users' }],
  });
});

/**
 * One session a day from 1 April, so that none overlap and the size alone causes the refusal: the
 * count of 455 is just over the limit of 450.
 */
const days = Array.from({ length: 150 }, (_, day) =>
  session(`s${day}`, new Date(Date.UTC(2026, 3, 1 + day)).toISOString().slice(0, 10)),
);
// At 10:00, minute 600, a session from 590 to 650 is running and one from 480 to 540 is over,
// which gives two different refusals. The sessions at 600 and 630 overlap by half an hour. In the
// gap case `lan` ends at `now + 5` and `minh` begins at `now + 6`, which leaves 1 ms uncovered.
test.each([
  ['to nobody', { toUid: '' }, 'Cần mã giáo viên nhận bàn giao (toUid)', {}],
  ['to oneself', { toUid: 'lan', toUser: lan }, 'Cần mã giáo viên nhận bàn giao (toUid)', {}],
  ['to a stranger', { toUser: lan }, 'Không tìm thấy giáo viên nhận.', {}],
  ['to a learner', { toUser: { ...minh, role: 'hv' } }, 'Người nhận phải là giáo viên hoặc quản trị.', {}],
  ['to someone who left', { toUser: { ...minh, active: false } }, 'Giáo viên nhận đang ngừng hoạt động.', {}],
  [
    'while teaching',
    { futureSessions: [session('a', '2026-03-02', 590)] },
    'Giáo viên đang dạy một buổi — bàn giao sau khi buổi kết thúc (không bỏ rơi buổi, không cắt quyền ghi dở).',
    {},
  ],
  [
    'after teaching today',
    { futureSessions: [session('a', '2026-03-02', 480)] },
    'Giáo viên đã dạy hôm nay — ngừng công tác sẽ khoá quyền ghi nhật ký / điểm danh buổi đó. Thực hiện lại sau khi ghi xong (từ ngày mai).',
    { startedToday: true },
  ],
  [
    'with records of no session',
    {
      futureSessions: [session('a', '2026-03-03')],
      recordsByClass: { B1: [{ path: 'attendance/x', sessionNo: 4, v: 1 }] },
    },
    'Lớp có 1 bản ghi điểm danh / nhật ký chưa nối buổi lịch (buổi số 4) — không xác định được bản ghi thuộc buổi nào. Chưa đổi buổi nào. Quản trị đối chiếu và xác nhận trước (“Xác nhận đối chiếu bản ghi”).',
    { ambiguous: true, classId: 'B1', unmappedNos: [4] },
  ],
  [
    'into a full hour',
    {
      futureSessions: [session('a', '2026-03-03')],
      receiverSessions: [session('b', '2026-03-03', 630, 'C1', 'minh')],
    },
    'Giáo viên nhận trùng giờ 1 chỗ — chưa bàn giao.',
    { conflict: true, classIds: ['B1'] },
  ],
  [
    'of 150 sessions',
    { futureSessions: days },
    'Quá nhiều buổi trong một lần (150 buổi) — bàn giao từng lớp bằng “Đổi giáo viên” trước.',
    { tooLarge: true, writeCount: 455 },
  ],
  [
    'across a gap',
    { classes: [{ code: 'B1', staffTerms: { lan: { until: now + 5 }, minh: { from: now + 6 } } }] },
    'Giáo viên nhận đã có phân công ở lớp B1 bắt đầu sau khi khoảng bàn giao kết thúc (có khe trống) — chỉnh khoảng đó bằng “Đổi giáo viên” trước.',
    { gap: true },
  ],
])('a hand-over %s is refused', (_, change, reason, details) => {
  const answer = changed(change);
  expect(answer).toMatchObject({ ok: false, reason, ...details });
  // A refusal must carry nothing that a caller could apply.
  expect(answer).not.toHaveProperty('writes');
});

test('nothing to hand over and nobody to take it: a plain stop', () => {
  // `authLock` appears only in the plan of a plain stop, so it shows which path was taken.
  expect(changed({ classes: [], toUid: '' })).toMatchObject({ ok: true, authLock: false });
});
