/*
 * Covers staff profiles from the form to the stored value, then the questions asked of stored
 * windows. Forms carry clock texts such as '18:00', stored windows carry minutes such as 1080, so
 * the two fixtures, evening and window, are not interchangeable.
 */
import { expect, test } from 'vitest';
import { availabilityOf, availLabel, toMin, validateStaff, weekday } from './staff-profiles';

/**
 * A text, a repeat and a day out of range: this comes out as [1, 3].
 */
const evening = { days: ['3', 1, 1, 9], start: '18:00', end: '20:00' };

test('a profile is stored with its windows in minutes', () => {
  const form = { staffCode: 'GV 01', title: 'Giáo  viên', programs: ['P04', '', 'P04'], note: ' x ' };
  // 30 February is accepted, because a bound is checked for its pattern and not against the length
  // of the month.
  const availability = [{ ...evening, from: '2026-02-30' }];
  expect(validateStaff({ ...form, availability }, ['P04'])).toEqual({
    ok: true,
    reason: '',
    value: {
      staffCode: 'GV 01',
      codeKey: 'gv01',
      title: 'Giáo viên',
      titleKey: 'giao vien',
      programs: ['P04'],
      availability: [{ from: '2026-02-30', to: '', days: [1, 3], startMin: 1080, endMin: 1200 }],
      note: 'x',
    },
  });
});

test.each([
  ['unknown programmes', { programs: ['P98', 'P04', 'P99'] }, 'Chương trình không có trong danh mục: P99.'],
  ['nine windows', { availability: Array(9).fill(evening) }, 'Tối đa 8 khoảng nhận lớp.'],
  [
    'a 13th month',
    { availability: [{ ...evening, from: '2026-13-01' }] },
    'Khoảng 1: ngày bắt đầu chưa đúng.',
  ],
  [
    'a window that ends before it begins',
    { availability: [evening, { ...evening, from: '2026-02-02', to: '2026-02-01' }] },
    'Khoảng 2: ngày kết thúc trước ngày bắt đầu.',
  ],
  ['no weekday', { availability: [{ ...evening, days: [0, 8, 1.5] }] }, 'Khoảng 1: chọn ít nhất một thứ.'],
  [
    'no time between',
    { availability: [{ ...evening, end: '18:00' }] },
    'Khoảng 1: giờ bắt đầu / kết thúc chưa đúng.',
  ],
])('a profile with %s is refused', (_, form, reason) => {
  expect(validateStaff({ staffCode: 'GV01', ...form }, ['P04'])).toEqual({ ok: false, reason });
});

/**
 * 6 January 2025 is a Monday, and the days are Monday, Wednesday and Sunday.
 */
const window = { from: '2025-01-06', to: '', days: [1, 3, 7], startMin: 1080, endMin: 1200 };
test.each([
  ['the whole window', '2025-01-06', 1080, 1200, 'inside'],
  ['a Sunday', '2025-01-12', 1080, 1140, 'inside'],
  ['a minute early', '2025-01-06', 1079, 1200, 'outside'],
  ['a Tuesday', '2025-01-07', 1080, 1200, 'outside'],
  ['before the first day', '2025-01-05', 1080, 1200, 'outside'],
  ['across two windows', '2025-01-06', 1140, 1260, 'outside'],
  ['no date', '', 1080, 1200, 'outside'],
])('%s is %s', (_, date, start, end, result) => {
  // The windows meet at 1200, but 1140 to 1260 fits in neither of them alone, so it is outside.
  const availability = [window, { ...window, startMin: 1200, endMin: 1320 }];
  expect(availabilityOf({ availability }, date, start, end)).toBe(result);
});

test('a profile without windows says nothing', () => {
  expect(availabilityOf({ availability: [] }, '2025-01-06', 0, 60)).toBe('undeclared');
});

test('labels and clock texts', () => {
  expect(availLabel(window)).toBe('T2, T4, CN 18:00–20:00 (2025-01-06 → …)');
  expect(availLabel({ ...window, from: '' })).toBe('T2, T4, CN 18:00–20:00');
  // An hour may have one digit, minutes need two, and 23 is the last hour: 7 * 60 + 30 = 450.
  expect(['7:30', ' 07:30 ', '24:00', '7:5', null].map(toMin)).toEqual([450, 450, null, null, null]);
  expect(['2026-12-27', '2026-12-28', 'x'].map(weekday)).toEqual([7, 1, null]);
});
