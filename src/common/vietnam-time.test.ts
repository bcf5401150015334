import { expect, test } from 'vitest';
import { hasTurned, vietnamDayText } from './vietnam-time';

test('a day is named by the clock in Vietnam', () => {
  expect(vietnamDayText(Date.parse('2026-12-31T16:59Z'))).toBe('Thứ Năm, 31/12/2026');
  expect(vietnamDayText(Date.parse('2026-12-31T17:00Z'))).toBe('Thứ Sáu, 1/1/2027');
  expect(vietnamDayText(Date.parse('2027-01-03'), 'without year')).toBe('Chủ Nhật, 3/1');
});

test.each([
  ['18:10', '19:20', false],
  ['17:59', '18:00', true],
  ['18:00', '19:29', false],
  ['19:29', '19:30', true],
  ['19:30', '23:59', false],
  ['23:59', '24:00', true],
])('a page drawn at %s is outdated at %s: %s', (then, now, isOutdated) => {
  const at = (time: string) =>
    Date.parse('2026-03-05T00:00+07:00') + (Number(time.slice(0, 2)) * 60 + Number(time.slice(3))) * 60_000;
  const lessons = [
    { date: '2026-03-05', startMin: 1080, endMin: 1170 },
    { date: '2026-03-06', startMin: 1150, endMin: 1160 },
  ];
  expect(hasTurned(at(then), lessons, at(now))).toBe(isOutdated);
});
