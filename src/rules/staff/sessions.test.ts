/*
 * Pins down the time rules behind the staff decisions, mostly at their boundaries. It covers the
 * change of day in Vietnam, valid calendar days, the state of a session at a given minute,
 * overlapping lessons, the write estimate and the window in which a substitute may record. Times
 * are minutes from midnight, and fixed instants replace the system clock.
 */
import { expect, test } from 'vitest';
import { subWindow, validYmd, vnNow } from './clock';
import { estimateWrites, sessionState, teacherConflicts } from './sessions';

const session = (id: string, date: string, startMin: number, endMin: number, staffUid = 'lan') => ({
  id,
  classId: 'B1-01',
  date,
  startMin,
  endMin,
  staffUid,
  status: 'scheduled',
  room: 'P1',
});

test('the Vietnam day begins at 17:00 UTC', () => {
  expect(vnNow(Date.UTC(2026, 1, 28, 16, 59, 59))).toEqual({ today: '2026-02-28', nowMin: 1439 });
  expect(vnNow(Date.UTC(2026, 1, 28, 17))).toEqual({ today: '2026-03-01', nowMin: 0 });
  // Given a day but no clock, the minute is -1, so even a session at 00:00 has not begun.
  expect(vnNow(undefined, '2026-03-01')).toEqual({ today: '2026-03-01', nowMin: -1 });
});

// Besides the form with its padded zeros and the leap day, the table fixes the accepted years as
// 2000 to 2100.
test.each([
  ['2024-02-29', true],
  ['2026-02-29', false],
  ['2026-04-31', false],
  ['1999-12-31', false],
  ['2000-01-01', true],
  ['2100-12-31', true],
  ['2101-01-01', false],
  ['2026-1-1', false],
  ['2026/01/01', false],
  [null, false],
])('%s is a real day: %s', (date, real) => {
  expect(validYmd(date)).toBe(real);
});

const at10 = { today: '2026-03-02', nowMin: 600 };
// The end counts as over and the start as begun at the very minute. Missing minutes meet neither
// condition, a missing date sorts before today, and cancellation wins over a future date. With no
// day at all, even an old session stays movable.
test.each([
  ['ends now', session('a', '2026-03-02', 540, 600), at10, 'ended'],
  ['begins now', session('a', '2026-03-02', 600, 660), at10, 'inProgress'],
  ['begins in a minute', session('a', '2026-03-02', 601, 660), at10, 'movable'],
  ['has no minutes', { id: 'a', date: '2026-03-02', startMin: null }, at10, 'movable'],
  ['was yesterday', session('a', '2026-03-01', 601, 660), at10, 'ended'],
  ['has no date', { id: 'a' }, at10, 'ended'],
  ['is cancelled', { id: 'a', status: 'cancelled', date: '2026-03-09' }, at10, 'cancelled'],
  ['on a day without a clock', session('a', '2026-03-02', 0, 60), vnNow(null, '2026-03-02'), 'movable'],
  ['without a day', session('a', '2020-03-02', 0, 60), vnNow(null), 'movable'],
])('a session that %s', (_, row, now, state) => {
  expect(sessionState(row, now)).toBe(state);
});

test('conflicts: first with what the receiver teaches, then among the moving sessions; touching is none', () => {
  // These two share the single minute from 600 to 601, enough for a conflict among themselves.
  const moving = [session('a', '2026-03-02', 540, 601), session('b', '2026-03-02', 600, 660)];
  // Only the first counts, as it overlaps the second moving session from 650 to 660. The next
  // starts just as that one ends, another belongs to a different teacher, the repeated id is
  // itself moving and the last is cancelled.
  const taught = [
    session('c', '2026-03-02', 650, 700, 'minh'),
    session('d', '2026-03-02', 660, 700, 'minh'),
    session('e', '2026-03-02', 540, 700, 'hoa'),
    session('a', '2026-03-02', 540, 601, 'minh'),
    { ...session('f', '2026-03-02', 540, 700, 'minh'), status: 'cancelled' },
  ];
  const pairs = teacherConflicts(moving, taught, 'minh').map((row) => [
    row.kind,
    row.session.id,
    row.other.id,
  ]);
  expect(pairs).toEqual([
    ['receiver', 'b', 'c'],
    ['inSet', 'a', 'b'],
  ]);
});

test('three sessions on two dates and two further writes', () => {
  const rows = [
    session('a', '2026-03-02', 0, 1),
    session('b', '2026-03-02', 2, 3),
    session('c', '2026-03-03', 0, 1),
  ];
  // Three sessions at 2 writes, 2 dates, 2 further writes and the fixed 3: 6 + 2 + 2 + 3 = 13.
  expect(estimateWrites(rows, 2)).toBe(13);
});

test('a substitute records an 18:00 session from 17:45 until the end of the day', () => {
  const evening = session('a', '2026-03-02', 1080, 1170);
  // Vietnam is 7 hours ahead, so 17:45 there is 10:45 UTC and the day ends at 17:00 UTC.
  const utc = (hour: number, minute: number) => Date.UTC(2026, 2, 2, hour, minute);
  expect(subWindow(evening, utc(10, 45))).toEqual({ ok: true, fromMs: utc(10, 45), untilMs: utc(17, 0) });
  // The window includes its first millisecond but not its end.
  expect(subWindow(evening, utc(10, 45) - 1).ok).toBe(false);
  expect(subWindow(evening, utc(17, 0)).ok).toBe(false);
  // Without a start minute or a date in the expected form there is no window to compute, so the
  // answer is a refusal.
  expect(subWindow({ ...evening, startMin: null }, utc(11, 0)).ok).toBe(false);
  expect(subWindow({ ...evening, date: '2/3/2026' }, utc(11, 0)).ok).toBe(false);
});
