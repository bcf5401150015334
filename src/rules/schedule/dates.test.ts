/*
 * Checks the date helpers on plain year-month-day strings, including month ends, a leap year and
 * text that is not a date. Bad input gives an empty string, or -1 for the weekday, and does not
 * throw.
 */
import { expect, test } from 'vitest';
import {
  addDays,
  dayLabel,
  dayShort,
  endOfMonth,
  startOfMonth,
  startOfWeek,
  validDate,
  weekday,
} from './dates';

// The pattern is anchored at both ends, so a space before or a line break after is refused.
test.each([
  ['2026-09-21', true],
  ['2026-02-30', true],
  ['2026-9-21', false],
  [' 2026-09-21', false],
  ['2026-09-21\n', false],
])('%j has the form of a date: %j', (date, valid) => {
  expect(validDate(date)).toBe(valid);
});

test.each([
  ['2024-02-28', 1, '2024-02-29'],
  ['2026-12-31', 1, '2027-01-01'],
  ['2026-03-01', -1, '2026-02-28'],
  ['2026-02-30', 0, '2026-03-02'],
  ['2026-9-21', 1, ''],
])('%s and %i days', (date, days, expected) => {
  expect(addDays(date, days)).toBe(expected);
});

// A Sunday closes its week: (0 + 6) % 7 = 6 days back from the 20th is Monday the 14th.
test.each([
  ['a Sunday', '2026-09-20', [0, '2026-09-14', '2026-09-01', '2026-09-30', 'Chủ nhật 20/9', 'CN 20/9']],
  ['a Monday', '2026-09-21', [1, '2026-09-21', '2026-09-01', '2026-09-30', 'Thứ hai 21/9', 'T2 21/9']],
  ['a leap month', '2024-02-10', [6, '2024-02-05', '2024-02-01', '2024-02-29', 'Thứ bảy 10/2', 'T7 10/2']],
  ['December', '2026-12-31', [4, '2026-12-28', '2026-12-01', '2026-12-31', 'Thứ năm 31/12', 'T5 31/12']],
  ['no date', '2026-9-20', [-1, '', '', '', '', '']],
])('what surrounds %s', (_, date, expected) => {
  const around = [weekday, startOfWeek, startOfMonth, endOfMonth, dayLabel, dayShort];
  expect(around.map((question) => question(date))).toEqual(expected);
});
