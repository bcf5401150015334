/*
 * Pins how the number texts of catalogue rows are read, labelled and counted, above all at the
 * limits where a range stops being one.
 */
import { expect, test } from 'vitest';
import { catalogCount, catalogSessionMax, sessionItemLabel, sessionSpan } from './numbers';

const extra = (label: string) => ({ form: 'extra', start: null, end: null, sessions: 0, label });

// `1-6` covers six sessions, one too many; `499-501` ends past 500 and `0-2` starts below 1. Such
// texts survive as labels, with long dashes turned into hyphens.
test.each([
  ['007', { form: 'one', start: 7, end: 7, sessions: 1, label: '7' }, 'Buổi 7'],
  ['71-72', { form: 'range', start: 71, end: 72, sessions: 2, label: '71–72' }, 'Buổi 71–72'],
  [' 71 – 72 ', { form: 'range', start: 71, end: 72, sessions: 2, label: '71–72' }, 'Buổi 71–72'],
  ['1—5', { form: 'range', start: 1, end: 5, sessions: 5, label: '1–5' }, 'Buổi 1–5'],
  ['72–71', extra('72-71'), 'Bổ trợ'],
  ['1-6', extra('1-6'), 'Bổ trợ'],
  ['0-2', extra('0-2'), 'Bổ trợ'],
  ['499-501', extra('499-501'), 'Bổ trợ'],
  ['Ôn tập', extra('Ôn tập'), 'Bổ trợ'],
  [' ', { form: 'none', start: null, end: null, sessions: 0, label: '' }, 'Buổi học'],
])('the catalogue number %j', (no, span, label) => {
  expect(sessionSpan(no)).toEqual(span);
  expect(sessionItemLabel(no)).toBe(label);
});

const rows = (...numbers: string[]) => numbers.map((no) => ({ no }));

// In the third case two numbered rows cover 1 + 2 = 3 sessions, and the blank number counts among
// the extras. The label names the items because 2 differs from the 3 declared. A declared 0 counts
// as no declaration.
test.each([
  [rows('1', '2'), undefined, { declared: null, items: 2, covered: 2, extras: 0, label: '2 buổi' }],
  [rows('1', '2'), 2, { declared: 2, items: 2, covered: 2, extras: 0, label: '2 buổi' }],
  [
    rows('1', '2-3', 'extra', ''),
    3,
    { declared: 3, items: 2, covered: 3, extras: 2, label: '3 buổi · 2 mục · 2 buổi bổ trợ' },
  ],
  [rows(), 0, { declared: null, items: 0, covered: 0, extras: 0, label: '0 buổi' }],
])('counts %j with %j declared', (programme, declared, count) => {
  expect(catalogCount(programme, declared)).toEqual(count);
});

test('the highest session is 0 without numbered rows and unknown without rows', () => {
  expect([rows('3', '71-72', 'x'), rows('x'), [], null].map(catalogSessionMax)).toEqual([72, 0, null, null]);
});
