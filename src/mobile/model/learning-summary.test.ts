/*
 * Checks what a learner's summary counts, which grade it picks, and how both come out as HTML. Of
 * the two assignments `essay` has a scale of 10 and `old` has none, which separates grades that a
 * summary may show from those it passes over.
 */
import { expect, test } from 'vitest';
import { latestGrade, render, scoreLabel, summary } from './learning-summary';

const assignments = [{ id: 'essay', title: '<i>Essay</i>', maxScore: 10 }, { id: 'old' }];
const grade = { assignmentId: 'essay', classId: 'A1', status: 'published', score: 8.5, publishedAtMs: 5 };

test('attendance counts the labels of the class, the grade is its newest on a scale', () => {
  // Five of the six are known labels and four of those mean that the learner came: 4 / 5 gives 80.
  const statuses = ['Có mặt', 'Có mặt', 'Có mặt', 'Đi muộn', 'Vắng', 'present'];
  const model = {
    attendance: [...statuses.map((status) => ({ classId: 'A1', status })), { classId: 'B1', status: 'Vắng' }],
    grades: [
      grade,
      { ...grade, assignmentId: 'old', publishedAtMs: 9 },
      { ...grade, score: 11, publishedAtMs: 9 },
      { ...grade, status: 'draft', publishedAtMs: 9 },
    ],
    assignments,
  };
  // The three grades at time 9 drop out, for a missing scale, for 11 points of 10 and as a draft,
  // which leaves the one at 5.
  expect(summary(model, 'A1')).toEqual({ known: 5, present: 4, rate: 80, grade });
  expect(summary(model, '')).toEqual({ known: 0, present: 0, rate: null, grade: null });
  expect(
    render(model, 'A1')
      .replace(/<[^>]+>|\s+/g, ' ')
      .replace(/\s+/g, ' ')
      .trim(),
  ).toBe(
    'fact_check Chuyên cần 80% 4/5 bản ghi có đi học grade Điểm mới nhất 8.5 / 10 &lt;i&gt;Essay&lt;/i&gt;',
  );
});

test('the newest grade goes by the first time that it has, then by its version', () => {
  // A time of 0 counts as absent, so the 7 seconds apply as 7000 ms and beat the 5 of `grade`.
  const second = { ...grade, publishedAtMs: 0, publishedAt: { seconds: 7 }, version: 2 };
  const grades = [
    grade,
    { ...second, version: 1 },
    second,
    { ...second, published: false, version: 3 },
    null,
  ];
  expect(latestGrade(grades)).toBe(second);
  expect(
    [grade, { ...grade, assignmentId: 'old' }, { ...grade, score: '8' }, null].map((one) =>
      scoreLabel(one, assignments),
    ),
  ).toEqual(['8.5 / 10', '8.5 (chưa có thang điểm)', 'Chưa có điểm hợp lệ', 'Chưa có điểm hợp lệ']);
});
