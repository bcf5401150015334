/*
 * Pins down which scores a scale accepts and in which order a grading is refused.
 */
import { expect, test } from 'vitest';
import { checkGrade, parseScore } from './grades';

// The range is tested before rounding: 10.004 is refused, while 9.996 becomes 10.
test.each([
  ['', 10, 0],
  ['10', 10, 10],
  [10.004, 10, null],
  [9.996, 10, 10],
  [-1, 10, null],
  ['7,5', 10, null],
  [5, 0, null],
])('a score of %j on a scale of %j is %j', (raw, maxScore, score) => {
  expect(parseScore(raw, maxScore)).toBe(score);
});

// With both faults present, the score is reported before the version.
test.each([
  [{ score: 8, version: '2' }, null],
  [{ score: 8, version: 0 }, 'Chấm đúng bản đã nộp.'],
  [{ score: 8 }, 'Chấm đúng bản đã nộp.'],
  [{ score: 11, version: 0 }, 'Điểm phải từ 0 đến hết thang. Không quy đổi sang IELTS.'],
])('grading %j', (payload, refusal) => {
  expect(checkGrade(payload, 10)).toBe(refusal);
});
