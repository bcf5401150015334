/*
 * Checks the figures shown for assignments, grades and certificates, then the report and the
 * overview for administrators. One set of assignments, four published and one a draft, serves the
 * assignment, grade and overview tests. The expected labels and details are written out in full,
 * so they pin the counting rules and the wording together.
 */
import { expect, test } from 'vitest';
import { summarizeAssignments, summarizeCertificates, summarizeGrades } from './coursework';
import { adminOpsSummary } from './live';
import { buildReport, checkReport } from './report';

const assignments = [
  { id: 'a1', status: 'published', dueAtMs: 1000, publishedAtMs: 10, maxScore: 20 },
  { id: 'a2', status: 'published', dueAtMs: 1000, publishedAtMs: 20 },
  { id: 'a3', status: 'published', dueAtMs: null, publishedAtMs: 30 },
  { id: 'a4', status: 'published', dueAtMs: 1000, publishedAtMs: 40 },
  { id: 'a5', status: 'draft', dueAtMs: 1000 },
];
/**
 * For u, a1 was handed in late in version 2 but exactly at the due time in version 1, which is on
 * time; a2 came one millisecond late. The a5 hand-in belongs to a draft, and the last row has no
 * learner, so neither counts.
 */
const submissions = [
  { assignmentId: 'a1', studentUid: 'u', version: 2, submittedAtMs: 1500 },
  { assignmentId: 'a1', studentUid: 'u', version: 1, submittedAtMs: 1000 },
  { assignmentId: 'a2', studentUid: 'u', version: 1, submittedAtMs: 1001 },
  { assignmentId: 'a3', studentUid: 'u', version: 1 },
  { assignmentId: 'a5', studentUid: 'u', version: 1, submittedAtMs: 1 },
  { assignmentId: 'a1', studentUid: 'v', version: 1 },
  { assignmentId: 'a1', version: 1 },
];

// The period goes by the publishing time of the assignment, with both bounds included: 20 to 30
// takes in a2 and a3. The class count of 4 is u's three assignments plus v's hand-in for a1.
test.each([
  [
    'a learner: one version on time is enough',
    { studentUid: 'u' },
    '3/4 bài đã nộp',
    '3/4 đã nộp · 1 đúng hạn · 1 nộp muộn · 1 không đặt hạn',
  ],
  [
    'a class: a hand-in without a time is late',
    {},
    '4 lượt nộp / 4 bài đã giao',
    '4 lượt nộp / 4 bài · 1 đúng hạn · 2 nộp muộn · 1 không đặt hạn',
  ],
  [
    'a period',
    { studentUid: 'u', fromMs: 20, toMs: 30 },
    '2/2 bài đã nộp',
    '2/2 đã nộp · 0 đúng hạn · 1 nộp muộn · 1 không đặt hạn',
  ],
  ['no assignments', { fromMs: 9999 }, 'Chưa có bài giao', '0/0 bài đã giao'],
])('assignments of %s', (_name, options, label, detail) => {
  const summary = summarizeAssignments(assignments, submissions, options);
  expect([summary.label, summary.detail]).toEqual([label, detail]);
});

test('grades: published ones of the learner, out of the maximum of the assignment or their own', () => {
  const grade = { studentUid: 'u', classId: 'A', status: 'published', publishedAtMs: 5 };
  // The assignment's maximum of 20 wins over the grade's own 10; 'gone' has no assignment and
  // falls back to its own. A score of 0 is a grade like others.
  const grades = [
    { ...grade, assignmentId: 'a1', score: 15, maxScore: 10, comment: 'ok' },
    { ...grade, assignmentId: 'gone', score: 0, maxScore: 10 },
    { ...grade, assignmentId: 'a2', score: 5, status: 'draft' },
    { ...grade, assignmentId: 'a2', score: 5, studentUid: 'v' },
  ];
  const { rows, label } = summarizeGrades(grades, assignments, { studentUid: 'u', classId: 'A' });
  const common = { studentUid: 'u', publishedAtMs: 5 };
  expect(rows).toEqual([
    { ...common, assignmentId: 'a1', score: 15, maxScore: 20, comment: 'ok' },
    { ...common, assignmentId: 'gone', score: 0, maxScore: 10, comment: '' },
  ]);
  expect(label).toBe('2 điểm đã công bố');
});

test('certificates: old records without a status count, drafts, revoked and nameless ones do not', () => {
  // An issue time of 0 is a date, null is none.
  const certificates = [
    { id: 'old', title: 'A', issuedAtMs: 0 },
    { id: 'shown', title: 'A', issuedAtMs: 1, status: 'published' },
    { id: 'draft', title: 'A', issuedAtMs: 1, status: 'draft' },
    { id: 'revoked', title: 'A', issuedAtMs: 1, status: 'revoked' },
    { id: 'nameless', title: '', issuedAtMs: 1 },
    { id: 'undated', title: 'A', issuedAtMs: null },
  ];
  const { rows, label } = summarizeCertificates(certificates);
  expect([rows.map(({ id }) => id), label]).toEqual([['old', 'shown'], '2 chứng nhận']);
});

// The first rows each add the next required field, as the first lack found is the one reported.
// ieltsFromPct is refused even at 0, so its presence decides and not its value.
test.each([
  [{}, 'Thiếu mã lớp.'],
  [{ classId: 'A' }, 'Thiếu học viên.'],
  [{ classId: 'A', studentUid: 'u' }, 'Thiếu kỳ báo cáo.'],
  [{ classId: 'A', studentUid: 'u', periodKey: '2025-03', ieltsFromPct: 0 }, 'Không quy đổi sang IELTS.'],
  [
    { classId: 'A', studentUid: 'u', periodKey: '2025-03', status: 'archived' },
    'Trạng thái báo cáo không hợp lệ.',
  ],
  [{ classId: 'A', studentUid: 'u', periodKey: '2025-03' }, null],
])('checks the report %j', (payload, refusal) => {
  expect(checkReport(payload)).toBe(refusal);
});

test('builds a report of its own fields only', () => {
  const given = {
    classId: 'A',
    studentUid: 'u',
    periodKey: '2025-03',
    strengths: ' Nghe ',
    status: 'archived',
  };
  // TypeScript does not check spread properties for unknown names, which lets ieltsBand in here.
  // The result drops it, and the status archived falls back to draft.
  expect(buildReport({ ...given, ...{ ieltsBand: 5 } })).toEqual({
    classId: 'A',
    studentUid: 'u',
    periodKey: '2025-03',
    fromMs: null,
    toMs: null,
    strengths: 'Nghe',
    improve: '',
    suggest: '',
    status: 'draft',
    snapshot: null,
    sources: ['attendance', 'assignments', 'grades'],
    dateFields: {
      attendance: { field: 'atMs', label: 'ngày ghi nhận buổi' },
      assignments: { field: 'publishedAtMs', label: 'ngày phát hành bài' },
      grades: { field: 'publishedAtMs', label: 'ngày công bố điểm' },
      certificates: { field: 'issuedAtMs', label: 'ngày cấp chứng nhận' },
    },
    byUid: '',
  });
});

test('the overview counts a learner of two classes once', () => {
  // u has two active classes and counts once; v has withdrawn and the last has a personId but no
  // uid, which leaves a studentCount of 1.
  const enrollments = [
    { uid: 'u', classId: 'A', status: 'active' },
    { uid: 'u', classId: 'B', status: 'active' },
    { uid: 'v', classId: 'A', status: 'withdrawn' },
    { uid: '', personId: 'p', classId: 'A', status: 'active' },
  ];
  // Two marks in one lesson make one recorded session.
  const attendance = [
    { classId: 'A', sessionNo: 1, studentUid: 'u' },
    { classId: 'A', sessionNo: 1, studentUid: 'v' },
  ];
  expect(adminOpsSummary({ classes: [{ code: 'A' }], enrollments, attendance, assignments })).toEqual({
    classCount: 1,
    studentCount: 1,
    sessionLogCount: 0,
    recordedSessionCount: 1,
    publishedAssignmentCount: 4,
    publishedReportCount: 0,
  });
});
