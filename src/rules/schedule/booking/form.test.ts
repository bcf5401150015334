/*
 * Checks what `normalize` makes of a session form: the value of a good one, and the reason given
 * for a bad one. The table changes a few fields of one good form and also pins the limits on
 * length.
 */
import { expect, test } from 'vitest';
import { normalize } from './form';

/**
 * The blanks around the class and room are there to show that the value comes out trimmed.
 */
const form = {
  classId: ' K1 ',
  date: '2026-09-21',
  start: '18:00',
  end: '19:30',
  room: ' P1 ',
  staffUid: 'u1',
};

test('a good form becomes a session value', () => {
  const value = {
    classId: 'K1',
    date: '2026-09-21',
    startMin: 1080,
    endMin: 1170,
    slot: '18:00–19:30',
    room: 'P1',
    staffUid: 'u1',
  };
  expect(normalize(form)).toEqual({ ok: true, reason: '', value });
});

test('no form at all is refused like an empty one', () => {
  expect(normalize(undefined)).toEqual({ ok: false, reason: 'Chọn lớp.' });
});

test.each([
  ['nothing at all', { classId: '', date: '', start: '' }, 'Chọn lớp.'],
  ['no date', { date: ' ' }, 'Chọn ngày buổi học.'],
  [
    'a date typed by hand',
    { date: '21/9/2026' },
    'Ngày chưa đúng. Chọn từ lịch hoặc ghi năm-tháng-ngày, ví dụ 2026-09-21.',
  ],
  ['no end', { end: undefined }, 'Chọn giờ bắt đầu và giờ kết thúc, ví dụ 18:00.'],
  ['the end first', { start: '19:00', end: '18:00' }, 'Giờ kết thúc phải sau giờ bắt đầu.'],
  ['14 minutes', { end: '18:14' }, 'Buổi học phải dài ít nhất 15 phút.'],
  ['15 minutes', { end: '18:15' }, ''],
  ['8 hours', { start: '10:00', end: '18:00' }, ''],
  ['a minute more', { start: '10:00', end: '18:01' }, 'Một buổi không dài quá 8 tiếng.'],
  ['30 February, which the writer refuses', { date: '2026-02-30' }, ''],
  ['no room and no teacher', { room: undefined, staffUid: null }, ''],
])('the form with %s', (_, change, reason) => {
  // An empty reason in a row means the form passes. From 10:00, an end at 18:00 is exactly 480
  // minutes and passes; 18:01 makes 481 and is refused.
  expect(normalize({ ...form, ...change })).toMatchObject({ ok: reason === '', reason });
});
