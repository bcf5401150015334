import { expect, test } from 'vitest';
import { classLiveProgress, classMissingLogKeys, rosterHeadline } from './live';
import { applySessionRetry, checkSessionLog, sessionRecorded } from './log';

test.each([
  [{ sessionNo: 2, taught: 'a' }, 'Thiếu mã lớp.'],
  [{ classId: 'A', sessionNo: 0, taught: 'a' }, 'Chọn buổi học.'],
  [{ classId: 'A', sessionNo: 2, taught: ' ' }, 'Ghi nội dung đã dạy.'],
  [{ classId: 'A', sessionNo: 2, taught: 'a', ieltsBand: 5 }, 'Không quy đổi sang IELTS.'],
  [{ classId: 'A', sessionNo: '3', taught: 'a', ieltsBand: null }, null],
])('checks the log %j', (payload, refusal) => {
  expect(checkSessionLog(payload)).toBe(refusal);
});

test.each([
  ['the same try', { attemptId: 's1' }, { attemptId: 's1', taught: 'new' }, 'reuse'],
  ['another try', { attemptId: 's1' }, { attemptId: 's2' }, 'update'],
  ['no try named', { attemptId: '' }, { attemptId: '' }, 'update'],
  ['nothing stored', null, { attemptId: 's1' }, 'create'],
])('a log write: %s', (_name, stored, incoming, action) => {
  expect(applySessionRetry(stored, incoming)).toEqual({
    action,
    doc: action === 'reuse' ? stored : incoming,
  });
});

const attendance = [
  { classId: 'A', sessionNo: 5, sessionId: 'makeup', studentUid: 'u' },
  { classId: 'A', sessionNo: 6, studentUid: 'u' },
  { classId: 'A', sessionNo: 'Ôn tập', sessionId: 's9', studentUid: 'u' },
  { classId: 'B', sessionNo: 7, studentUid: 'u' },
];

test.each([
  ['a make-up of that content', 5, 'other', 'Đã điểm danh'],
  ['a log', 8, '', 'Đã ghi nhật ký'],
  ['a blank log', 9, '', 'Chưa ghi'],
  ['an extra session by its id', 'Ôn tập', 's9', 'Đã điểm danh'],
  ['an extra session by its label', 'Kiểm tra', 's10', 'Đã ghi nhật ký'],
  ['another class', 7, '', 'Chưa ghi'],
])('a session is recorded by %s', (_name, sessionNo, sessionId, label) => {
  const logs = [
    { classId: 'A', sessionNo: 8, homework: 'p. 3' },
    { classId: 'A', sessionNo: 9, taught: ' ' },
    { classId: 'A', sessionNo: 'Kiểm tra', taught: 'a' },
  ];
  expect(sessionRecorded(logs, attendance, 'A', sessionNo, sessionId).label).toBe(label);
});

test('a log, even a blank one, takes its session off the list of missing logs', () => {
  expect(classMissingLogKeys(attendance, [{ classId: 'A', sessionNo: '5', taught: '' }], 'A')).toEqual([
    'A#6',
    'A@s9',
  ]);
});

test.each([
  [9, 72, 13],
  [80, 72, 111],
  [23, 40, 58],
  [9, '72', null],
  [9, 0, null],
])('the progress bar of %j sessions out of %j', (recorded, declaredSessions, barPct) => {
  const rows = Array.from({ length: recorded }, (_, index) => ({ classId: 'A', sessionNo: index + 1 }));
  expect(classLiveProgress(rows, [], { classId: 'A', declaredSessions })).toEqual({
    kind: 'ready',
    recorded,
    logged: 0,
    missingLog: recorded,
    label: `${recorded} buổi đã điểm danh`,
    logLabel: 'Chưa có nhật ký',
    barPct,
  });
});

test('loading and failure never read as 0', () => {
  expect(classLiveProgress([], [], { error: 'x', loading: true })).toMatchObject({
    kind: 'error',
    barPct: null,
  });
  expect(rosterHeadline(null)).toEqual({ ready: false, count: null, text: 'Đang tải sĩ số…' });
  expect(rosterHeadline([])).toEqual({ ready: true, count: 0, text: '0 học viên' });
});
