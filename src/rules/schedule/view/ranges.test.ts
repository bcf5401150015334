/*
 * Checks the ranges, steps and labels of the three views, mostly at the edges of months and years.
 * An invalid anchor gives empty texts, or comes back unchanged from a step.
 */
import { expect, test } from 'vitest';
import { daysBetween, navStepLabel, rangeLabel, rangeOf, shiftAnchor } from './ranges';

// Weeks run from Monday, so Sunday the 20th closes the week of the 14th. A week across New Year
// bears the year of its last day.
test.each([
  ['day', '2026-09-21', '2026-09-21', '2026-09-21', 'Thứ hai 21/9/2026'],
  ['week', '2026-09-20', '2026-09-14', '2026-09-20', '14/9 – 20/9/2026'],
  ['week', '2026-12-31', '2026-12-28', '2027-01-03', '28/12 – 3/1/2027'],
  ['month', '2024-02-10', '2024-02-01', '2024-02-29', 'Tháng 2/2024'],
  ['month', '2026-9-20', '', '', ''],
] as const)('the %s of %s', (mode, anchor, from, to, label) => {
  expect([rangeOf(mode, anchor), rangeLabel(mode, anchor)]).toEqual([{ from, to }, label]);
});

test.each([
  ['day', '2026-09-30', 1, '2026-10-01', 'Ngày sau'],
  ['week', '2026-09-21', 2, '2026-10-05', 'Tuần sau'],
  ['month', '2026-01-31', -1, '2025-12-01', 'Tháng trước'],
  ['month', '2026-11-15', 2, '2027-01-01', 'Tháng sau'],
  ['week', 'hôm nay', -1, 'hôm nay', 'Tuần trước'],
] as const)('a step in the %s view from %s by %i', (mode, anchor, step, next, label) => {
  expect([shiftAnchor(mode, anchor, step), navStepLabel(mode, step)]).toEqual([next, label]);
});

test('a list of days ends after 400', () => {
  expect(daysBetween('2026-02-27', '2026-03-02')).toEqual([
    '2026-02-27',
    '2026-02-28',
    '2026-03-01',
    '2026-03-02',
  ]);
  // The 400th day is the 365 days of 2026 plus 35, which is 4 February.
  const long = daysBetween('2026-01-01', '2027-05-15');
  expect([long.length, long.at(-1)]).toEqual([400, '2027-02-04']);
  expect([daysBetween('2026-03-02', '2026-03-01'), daysBetween('', '2026-03-01')]).toEqual([[], []]);
});
