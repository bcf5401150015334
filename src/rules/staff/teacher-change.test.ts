/*
 * Checks what the teacher change screens show and send: the list of terms, session lines, the
 * preview of a change and the choices for records without a session. Most expectations are the
 * exact Vietnamese texts, so a change of wording, separator or order fails here. Times are built
 * from one fixed Vietnam midnight, which makes the results independent of the machine's clock.
 */
import { expect, test } from 'vitest';
import { vietnamMidnight } from '../../common/vietnam-time';
import {
  ambiguityGroups,
  mainUidAt,
  mapOptions,
  reviewItems,
  sessionLine,
  subWindowText,
  summary,
  termsView,
} from './teacher-change';

/**
 * Midnight in Vietnam on 1 October; the tests add or subtract milliseconds to step across a
 * boundary.
 */
const october = vietnamMidnight('2026-10-01');
/**
 * Every session lasts 90 minutes, so a start at 570 reads as 09:30–11:00.
 */
const session = (id: string, date: string, startMin: number, status = 'scheduled') => ({
  id,
  classId: 'B1',
  date,
  startMin,
  endMin: startMin + 90,
  status,
});

test('a class from before the terms: its teachers in their order, the first as main', () => {
  // Without staffTerms the roles come from the position in the list, and no dates are shown.
  const cls = { staffUids: ['minh', 'an'] };
  const live = { state: 'live', stateLabel: 'Đang phụ trách', span: '' };
  expect(termsView(cls, october)).toEqual([
    { uid: 'minh', name: 'minh', role: 'main', roleLabel: 'GV chính', ...live },
    { uid: 'an', name: 'an', role: 'co', roleLabel: 'Đồng giảng', ...live },
  ]);
  expect(mainUidAt(cls, october)).toBe('minh');
});

test('terms: who teaches now first, the last day is the day before the end', () => {
  // The bounds come as seconds, as plain milliseconds and as an object with toMillis, and all must
  // be read alike. One term ends exactly at the tested instant and one starts a millisecond after
  // it.
  const staffTerms = {
    gone: { until: { seconds: october / 1000 }, role: 'main' },
    soon: { from: october + 1, until: october + 86_400_000 },
    d: { role: 'co' },
    đ: { from: { toMillis: () => october }, role: 'trợ giảng' },
    e: {},
  };
  const rows = termsView({ staffTerms }, october).map((row) => [row.uid, row.state, row.span]);
  // A start at this very instant is live, while an end at it is over. The end is exclusive: a term
  // until midnight on 2 October is shown as lasting through the 1st. Among the live ones đ stands
  // between d and e, where plain code order would put it last.
  expect(rows).toEqual([
    ['d', 'live', ''],
    ['đ', 'live', 'từ 01/10/2026'],
    ['e', 'live', ''],
    ['soon', 'future', 'từ 01/10/2026 đến hết 01/10/2026'],
    ['gone', 'ended', 'đến hết 30/09/2026'],
  ]);
  // At midnight the only teacher with the main role has just ended, so the first live one answers;
  // a millisecond earlier the main teacher still does.
  expect(mainUidAt({ staffTerms }, october)).toBe('d');
  expect(mainUidAt({ staffTerms }, october - 1)).toBe('gone');
  // Empty terms are still terms: the older list of teachers is not used in their place.
  expect(mainUidAt({ staffTerms: {}, staffUids: ['an'] }, october)).toBe('');
});

test('session lines', () => {
  expect(sessionLine(session('a', '2026-10-01', 570))).toBe('01/10/2026 · 09:30–11:00 · B1');
  // A date that cannot be read is shown as it stands, missing minutes become 00:00 and a missing
  // class leaves no trailing separator.
  expect(sessionLine({ date: 'thứ Hai' })).toBe('thứ Hai · 00:00–00:00');
  expect(sessionLine(null)).toBe('');
  expect(subWindowText(session('a', '2026-10-01', 570))).toBe(
    'Ghi được từ 15 phút trước 09:30 tới hết ngày 01/10/2026 (giờ Việt Nam). Ngoài khung này, quản trị ghi hoặc sửa giúp.',
  );
});

test('a preview in words', () => {
  const a = session('a', '2026-10-01', 570);
  const b = session('b', '2026-10-01', 600);
  // The same pair under both kinds, so that only the wording between the two lines differs.
  const conflicts = [
    { kind: 'inSet', session: a, other: b },
    { kind: 'receiver', session: a, other: b },
  ];
  // An excluded entry may be a session with its reason or a bare session, which then gets a line
  // without one.
  expect(
    summary({
      ok: true,
      effectiveMs: october,
      moving: [a],
      excluded: [{ session: b, reason: 'Buổi đã hủy' }, b],
      conflicts,
    }),
  ).toEqual({
    ok: true,
    head: '1 buổi sẽ chuyển. Có hiệu lực từ 00:00 ngày 01/10/2026 (giờ Việt Nam).',
    moving: [{ line: '01/10/2026 · 09:30–11:00 · B1' }],
    excluded: [
      { line: '01/10/2026 · 10:00–11:30 · B1 — Buổi đã hủy' },
      { line: '01/10/2026 · 10:00–11:30 · B1' },
    ],
    conflicts: [
      {
        line: '01/10/2026 · 09:30–11:00 · B1 trùng giờ với buổi cũng đang chuyển 01/10/2026 · 10:00–11:30 · B1',
      },
      {
        line: '01/10/2026 · 09:30–11:00 · B1 trùng lịch sẵn có của người nhận 01/10/2026 · 10:00–11:30 · B1',
      },
    ],
    hasMoving: true,
    hasExcluded: true,
    hasConflicts: true,
    ambiguous: false,
  });
  // A change that is due says so instead of naming a date, and the missing lists are read as
  // empty.
  expect(summary({ ok: true, due: true }).head).toBe('Không có buổi nào phải chuyển. Có hiệu lực ngay.');
  expect(summary({ ok: false, reason: 'Lớp không tồn tại.' }).head).toBe('Lớp không tồn tại.');
  // Without any answer a general text stands in for the reason.
  expect(summary(null).head).toBe('Không thực hiện được.');
});

test('records without a session are decided group by group', () => {
  // The last entry has no path and is left out, so number 3 counts one log and one attendance row.
  // One stale record is enough to mark the whole group.
  const groups = ambiguityGroups([
    { path: 'attendance/a', sessionNo: null, v: 1 },
    { path: 'attendance/b', sessionNo: 10, v: 2 },
    { path: 'attendance/c', sessionNo: 3, v: 3, stale: true },
    { path: 'sessionLogs/d', sessionNo: 3, v: 4 },
    { sessionNo: 3 },
  ]);
  // Groups follow their numeric value, 3 before 10, with the unnumbered group at the end.
  expect(groups.map((group) => [group.sessionNo, group.label])).toEqual([
    [3, 'Buổi số 3 — 1 nhật ký, 1 điểm danh (đã sửa sau lần đối chiếu trước)'],
    [10, 'Buổi số 10 — 1 điểm danh'],
    [null, 'Buổi số ? — 1 điểm danh'],
  ]);
  // The unnumbered group is chosen under '?'. Number 3 has no choice yet, so its records are not
  // sent, whereas an empty string is a choice: these records belong to no session.
  expect(reviewItems(groups, { 10: 's1', '?': '' })).toEqual([
    { path: 'attendance/b', v: 2, sessionId: 's1' },
    { path: 'attendance/a', v: 1, sessionId: '' },
  ]);
});

test('records can belong to sessions that have begun', () => {
  const sessions = [
    session('yesterday', '2026-09-30', 1080),
    session('now', '2026-10-01', 570),
    session('tonight', '2026-10-01', 1080),
    session('off', '2026-09-29', 570, 'cancelled'),
  ];
  // At 10:00 the session from 09:30 is running and qualifies, the one at 18:00 has not begun and
  // the cancelled one is out. The latest comes first, and the label omits the class.
  expect(mapOptions(sessions, october + 10 * 3_600_000)).toEqual([
    { id: 'now', label: '01/10/2026 · 09:30–11:00' },
    { id: 'yesterday', label: '30/09/2026 · 18:00–19:30' },
  ]);
});
