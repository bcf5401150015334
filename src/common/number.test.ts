import { expect, test } from 'vitest';
import { numberText, numeric } from './number';

test.each([0, 999, 1000, -1234, 123_456_789, 1234.5, 1e21])('%d reads as in Vietnamese', (value) => {
  expect(numberText(value)).toBe(value.toLocaleString('vi-VN'));
});

test.each([
  ['', 0],
  [' 7.5 ', 7.5],
  ['5.', 5],
  ['.5e1', 5],
  ['7,5', Number.NaN],
  ['.', Number.NaN],
  ['0x10', Number.NaN],
])('the field %j holds %d', (typed, value) => {
  expect(numeric(typed)).toBe(value);
});

test('a flood of digits is read once, not from each of them', () => {
  const started = performance.now();
  expect(numeric(`${'1'.repeat(100_000)}x`)).toBeNaN();
  expect(performance.now() - started).toBeLessThan(1000);
});
