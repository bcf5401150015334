/*
 * Pins down which assignment forms are refused, how typed scales and session numbers are read, and
 * what gets stored. The tables vary one valid form or feed raw values to a parser; null means no
 * refusal from a check but no usable number from a parser.
 */
import { expect, test } from 'vitest';
import {
  buildCreateAssignment,
  checkAssignment,
  checkPublishAssignment,
  parseSessionNo,
} from './assignments';
import { parseMaxScore } from './points';

const form = { title: ' Bài viết 1 ', classId: 'KA01', maxScore: '10' };

// A band of 0 is refused while null passes, so the check can't be a plain truthiness test.
test.each([
  ['the least form', {}, null],
  ['blank title', { title: '  ' }, 'Nhập tiêu đề bài giao.'],
  ['no class', { classId: '' }, 'Chọn lớp được phân công.'],
  ['scale with a comma', { maxScore: '7,5' }, 'Thang điểm từ 1 đến 100. Không quy đổi sang IELTS.'],
  ['an IELTS band of 0', { ieltsBand: 0 }, 'Không quy đổi điểm sang IELTS.'],
  ['an IELTS band of null', { ieltsBand: null }, null],
  ['unreadable due date', { dueAt: 'mai' }, 'Hạn nộp không hợp lệ.'],
  ['empty due date', { dueAt: '' }, null],
])('the assignment form: %s', (_, change, refusal) => {
  expect(checkAssignment({ ...form, ...change })).toBe(refusal);
});

test('only publishing asks for instructions', () => {
  expect(checkPublishAssignment(form)).toBe('Thêm hướng dẫn trước khi phát hành.');
  expect(checkPublishAssignment({ ...form, instructions: 'Viết 150 từ.' })).toBeNull();
});

// Too large a scale is refused, not cut down to 100. Accepted ones are rounded to two decimals;
// 1.005 gives 1 because its binary value lies just below 1.005.
test.each([
  ['100', 100],
  [100.01, null],
  ['0.5', null],
  ['', null],
  ['0x10', null],
  ['7.456', 7.46],
  [1.005, 1],
])('a scale of %j is %j', (raw, points) => {
  expect(parseMaxScore(raw)).toBe(points);
});

test.each([
  ['2.9', 2],
  ['0', null],
  ['abc', null],
  ['', null],
  [null, null],
  [undefined, null],
])('session %j is %j', (raw, no) => {
  expect(parseSessionNo(raw)).toBe(no);
});

test('the stored assignment', () => {
  const filled = {
    ...form,
    sessionNo: '3',
    dueAt: '2026-12-30T10:00:00Z',
    materialId: ' m1 ',
    status: 'published',
  };
  // The form asked for "published", yet a draft is stored. Months in `Date.UTC` count from 0, so
  // 11 is December.
  expect(buildCreateAssignment(filled, 'gv1')).toEqual({
    title: 'Bài viết 1',
    instructions: '',
    classId: 'KA01',
    sessionNo: 3,
    dueAtMs: Date.UTC(2026, 11, 30, 10),
    maxScore: 10,
    rubric: '',
    materialId: 'm1',
    status: 'draft',
    byUid: 'gv1',
  });
});
