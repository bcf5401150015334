import { expect, test } from 'vitest';
import { vietnamDayText } from './vietnam-time';

test('a day is named by the clock in Vietnam', () => {
  expect(vietnamDayText(Date.parse('2026-12-31T16:59Z'))).toBe('Thứ Năm, 31/12/2026');
  expect(vietnamDayText(Date.parse('2026-12-31T17:00Z'))).toBe('Thứ Sáu, 1/1/2027');
  expect(vietnamDayText(Date.parse('2027-01-03'), 'without year')).toBe('Chủ Nhật, 3/1');
});
