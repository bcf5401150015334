import { expect, test } from 'vitest';
import { dueLabel, formatScore, publishedGradeLabel, rowsForClassView, submissionStateLabel } from './labels';

const ids = { assignmentId: 'a1', studentUid: 'hv1', classId: 'KA01' };
const grade = { ...ids, version: 1, score: 7.5, comment: 'Tốt', status: 'published' };
const handedIn = (version: number) => ({ ...ids, version });

test.each([
  ['nothing', null, null, 'Chưa có điểm công bố'],
  ['a draft grade', { ...grade, status: 'draft' }, handedIn(1), 'Bản 1 đang chờ chấm.'],
  ['the graded version', grade, handedIn(1), 'Điểm đã công bố (bản 1): 7,5/10 · Tốt'],
  ['no hand-in loaded', { ...grade, comment: '' }, null, 'Điểm đã công bố (bản 1): 7,5/10'],
  [
    'a newer version waits',
    grade,
    handedIn(2),
    'Bản 2 đang chờ chấm. Điểm đã công bố của bản 1: 7,5/10 · Tốt',
  ],
  ['a grade of a later version', { ...grade, version: 3 }, handedIn(2), 'Bản 2 đang chờ chấm.'],
  ['a grade of another class', { ...grade, classId: 'KB01' }, handedIn(1), 'Bản 1 đang chờ chấm.'],
  ['a grade without score', { ...grade, score: null }, handedIn(1), 'Bản 1 đang chờ chấm.'],
])('what the learner reads of a grade: %s', (_, given, submission, label) => {
  expect(publishedGradeLabel(given, submission, 10)).toBe(label);
});

test('scores', () => {
  expect([formatScore(null, 10), formatScore(0, 10), formatScore(0.25, 7.5)]).toEqual([
    '',
    '0/10',
    '0,25/7,5',
  ]);
});

test('due times', () => {
  const due = new Date(2027, 0, 5, 8, 3).getTime();
  expect(dueLabel(due, due)).toBe('Hạn 05.01 08:03');
  expect(dueLabel(due, due + 1)).toBe('Quá hạn · 05.01 08:03');
  expect([dueLabel(null), dueLabel(undefined), dueLabel(9e15)]).toEqual(Array(3).fill('Không hạn nộp'));
});

test('versions', () => {
  expect([null, {}, { version: 1 }, { version: 3 }].map(submissionStateLabel)).toEqual([
    'Chưa nộp',
    'Đã nộp · bản 1',
    'Đã nộp · bản 1',
    'Đã nộp lại · bản 3',
  ]);
});

test('only the assignments of the class on screen are shown', () => {
  const rows = [
    { id: 'a1', classId: 'KA01' },
    { id: 'a2', classId: 'KA01', programId: 'P01' },
    { id: 'a3', classId: 'KA01', programId: 'P02' },
    { id: 'a4', classId: 'KB01', programId: 'P01' },
  ];
  const shown = (classId: string, programId?: string) =>
    rowsForClassView(rows, classId, programId).map((row) => row.id);
  expect([shown('KA01', 'P01'), shown('KA01'), shown('')]).toEqual([['a1', 'a2'], ['a1', 'a2', 'a3'], []]);
});
