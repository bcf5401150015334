import { expect, test } from 'vitest';
import { failureWords, isUnsure, unconfirmed } from './outcome';

const offline = 'Không kết nối được máy chủ. Kiểm tra mạng rồi thử lại.';
const failed = (message: string, code = '') => Object.assign(new Error(message), { code });

test.each([
  ['a refusal', failed('Lớp đã đủ chỗ. [400]', 'functions/failed-precondition'), false, 'Lớp đã đủ chỗ.'],
  [
    'a refusal under a code of lost answers',
    failed('Chưa nối Firebase', 'unavailable'),
    false,
    'Chưa nối Firebase',
  ],
  ['a call without an answer', failed('internal [0]', 'functions/internal'), true, ''],
  [
    'a read without a connection',
    failed('Failed to get documents from server. (They “may” exist.)', 'unavailable'),
    true,
    offline,
  ],
  ['a request that broke in Chromium', new Error('Failed to fetch'), true, offline],
  [
    'a request that broke in Firefox',
    new TypeError('NetworkError when attempting to fetch resource.'),
    true,
    offline,
  ],
  ['a request that broke in Safari', new TypeError('Load failed'), true, offline],
  ['a request that took too long', new DOMException('signal timed out', 'TimeoutError'), true, offline],
  ['a fault in the program', new TypeError("Cannot read properties of undefined (reading 'id')"), false, ''],
  [
    'a right that is missing',
    failed('Missing or insufficient permissions.', 'permission-denied'),
    false,
    'Tài khoản không có quyền với dữ liệu này.',
  ],
  ['an unknown one', failed('Precondition check failed.', 'failed-precondition'), false, ''],
])('%s', (_, error, unsure, words) => {
  expect([isUnsure(error), failureWords(error)]).toEqual([unsure, words]);
});

test('a lost answer stays one when it is told in our words', () => {
  expect(isUnsure(unconfirmed(new TypeError('Failed to fetch')))).toBe(true);
});
