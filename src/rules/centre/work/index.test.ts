/*
 * Pins the centre's work rules at their edges with fixed instants: Vietnam days and minutes,
 * stored timestamps, to-do checks, report periods and the change log. The tests share no changing
 * state and never read the real clock, so the current moment is passed in as a number. Instants
 * are built with `Date.UTC`, seven hours behind the Vietnam time they stand for.
 */
import { expect, test } from 'vitest';
import {
  assignmentInPeriod,
  auditActions,
  auditDetail,
  auditLabel,
  auditTarget,
  dayStartMs,
  monthsOf,
  needsGrade,
  needsLog,
  periodOk,
  ratio,
  toMs,
  vnDate,
  vnMin,
} from './index';

test('Vietnam time', () => {
  // Months count from 0 here, so this is 1 March 17:00 UTC, which is 00:00 on 2 March in Vietnam.
  // One millisecond earlier is still minute 1439 of 1 March.
  const midnight = Date.UTC(2026, 2, 1, 17);
  expect([vnDate(midnight), vnMin(midnight), vnMin(midnight - 1)]).toEqual(['2026-03-02', 0, 1439]);
  // 30 February rolls over to 2 March instead of being refused; only text of another shape gives
  // null.
  expect([dayStartMs('2026-03-02'), dayStartMs('2026-02-30'), dayStartMs('2/3/2026')]).toEqual([
    midnight,
    midnight,
    null,
  ]);
});

// Numeric text is not parsed, `toMillis` keeps its milliseconds, and the seconds form drops its
// 0.9 second.
test.each([
  [0, 0],
  [Number.NaN, null],
  ['1000', null],
  [{ toMillis: () => 1500 }, 1500],
  [{ seconds: 2, nanoseconds: 900_000_000 }, 2000],
  [{ _seconds: 3 }, 3000],
  [undefined, null],
])('the time %j is %s', (value, ms) => {
  expect(toMs(value)).toBe(ms);
});

/**
 * Takes the hour and minute of a Vietnam clock on 2 March 2026.
 */
const at = (hour: number, minute: number) => Date.UTC(2026, 2, 2, hour - 7, minute);
/**
 * Minute 1080 is 18:00, so 17:59 is the last minute without a log due.
 */
const evening = { date: '2026-03-02', endMin: 1080, status: 'scheduled' };
test.each([
  ['a minute before its end', evening, at(17, 59), false],
  ['at its end', evening, at(18, 0), true],
  ['of today without an end', { date: '2026-03-02' }, at(23, 0), false],
  ['of yesterday without an end', { date: '2026-03-01' }, at(8, 0), true],
  ['of tomorrow', { ...evening, date: '2026-03-03' }, at(23, 0), false],
  ['that was cancelled', { ...evening, status: 'cancelled' }, at(23, 0), false],
  ['without a date', { endMin: 1 }, at(23, 0), false],
])('a session %s needs its log', (_, session, now, needed) => {
  expect(needsLog(session, now)).toBe(needed);
});

test('work handed in again after its grade waits for a new one', () => {
  const work = { status: 'submitted', version: 3 } as const;
  const published = { status: 'published' };
  expect(needsGrade(work, null, published)).toBe(true);
  // Grade version 2 is older than submission version 3, so the work counts as ungraded again.
  expect(needsGrade(work, { version: 2 }, published)).toBe(true);
  expect(needsGrade(work, { version: 3 }, published)).toBe(false);
  expect(needsGrade(work, { version: 2 }, { status: 'draft' })).toBe(false);
});

test('an assignment belongs to the period of its due time, else of its publication', () => {
  // The due time 100 equals the exclusive end, and it decides alone: the publication at 5 would
  // have been inside.
  expect(assignmentInPeriod({ dueAtMs: 100, publishedAt: 5 }, 0, 100)).toBe(false);
  // Second 0 becomes 0 ms, a real time on the inclusive start, and must not be taken for a missing
  // one.
  expect(assignmentInPeriod({ dueAtMs: null, publishedAt: { seconds: 0 } }, 0, 100)).toBe(true);
  expect(assignmentInPeriod({}, 0, 100)).toBe(false);
  expect([ratio(3, 10), ratio(0, 0)]).toEqual(['3/10', 'Chưa đủ dữ liệu']);
});

// The two midnights of the first case lie 365 + 5 = 370 days apart, which is still allowed; one
// day more is refused.
test.each([
  [
    '2025-01-01',
    '2026-01-06',
    { ok: true, fromMs: Date.UTC(2024, 11, 31, 17), toMsExcl: Date.UTC(2026, 0, 6, 17) },
  ],
  ['2025-01-01', '2026-01-07', { ok: false, reason: 'Khoảng báo cáo tối đa 370 ngày.' }],
  ['2025-01-02', '2025-01-01', { ok: false, reason: 'Ngày kết thúc trước ngày bắt đầu.' }],
  ['2025-01-01', '', { ok: false, reason: 'Chọn ngày bắt đầu và kết thúc hợp lệ.' }],
])('the period from %s to %s', (from, to, answer) => {
  expect(periodOk(from, to)).toEqual(answer);
});

test('months of a period', () => {
  expect(monthsOf('2025-11-30', '2026-02-03')).toEqual(['2025-11', '2025-12', '2026-01', '2026-02']);
  // An end before the start still yields the starting month, and a far end stops at 24 months.
  expect(monthsOf('2025-11-15', '2025-01-01')).toEqual(['2025-11']);
  expect(monthsOf('2025-11-15', '2035-01-01')).toHaveLength(24);
});

test.each([
  [
    'a certificate before its class',
    { certId: 'c', classId: 'B1', sessionId: 's' },
    { kind: 'cert', id: 'c' },
  ],
  [
    'a session with its class',
    { classId: 'B1', sessionId: 's', uid: 'u' },
    { kind: 'session', id: 's', classId: 'B1' },
  ],
  [
    "a class's plan",
    { action: 'sessionPlanSave', classId: 'B1', sessionId: 'KA-01' },
    { kind: 'class', id: 'B1' },
  ],
  ['a material', { matId: 'm', classId: 'B1' }, { kind: 'material', id: 'm' }],
  ['the class moved to', { toClassId: 'B2', studentUid: 'u' }, { kind: 'class', id: 'B2' }],
  ['an account', { targetUid: 'u' }, { kind: 'user', id: 'u' }],
  ['nothing', { sessionId: 's' }, null],
])('an entry about %s', (_, entry, target) => {
  expect(auditTarget(entry)).toEqual(target);
});

test('the words of an entry', () => {
  expect(auditActions()).toHaveLength(38);
  // Index 37 is the last of the 38 actions, so this fixes the order as well as the count.
  expect(auditActions()[37]).toEqual({ id: 'siteContentSave', label: 'Lưu nội dung website' });
  expect([auditLabel('authLock'), auditLabel('setRole'), auditLabel('')]).toEqual([
    'Khóa đăng nhập',
    'Thao tác “setRole”',
    'Thao tác “?”',
  ]);
  // The empty `uid`, the object in `reason` and the `phone` stay out of the line, while `false` is
  // a value worth showing.
  const entry = {
    status: false,
    classId: 'B1',
    uid: '',
    reason: { why: 1 },
    result: 'x'.repeat(100),
    phone: '09',
  };
  expect(auditDetail(entry)).toBe(`classId: B1 · result: ${'x'.repeat(80)} · status: false`);
});
