import { expect, test } from 'vitest';
import { numberText } from './number';

test.each([0, 999, 1000, -1234, 123_456_789, 1234.5, 1e21])('%d reads as in Vietnamese', (value) => {
  expect(numberText(value)).toBe(value.toLocaleString('vi-VN'));
});
