import { expect, test } from 'vitest';
import {
  buildSubmissionWrite,
  buildVersionWrite,
  checkAttemptId,
  checkSubmission,
  newAttemptId,
  SUBMISSION_KEYS,
  storagePath,
  VERSION_KEYS,
} from './submissions';

test.each([
  ['blanks only', ' \n', null, 'Nộp văn bản hoặc chọn tệp.'],
  ['text', 'Bài làm', null, null],
  ['a file alone', '', { name: 'bai.pdf', size: 9 }, null],
  [
    'text and a file that is too large',
    'Bài làm',
    { name: 'bai.pdf', size: 20_000_000 },
    'Tệp vượt 15 MB. Nén lại rồi nộp.',
  ],
])('handing in %s', (_, text, file, refusal) => {
  expect(checkSubmission({ text }, file)).toBe(refusal);
});

test('attempt ids', () => {
  expect(newAttemptId()).toMatch(/^t[0-9a-z]{16}$/);
  const accepted = [newAttemptId(), 'a'.repeat(40), 'a'.repeat(41), 'a b', 'a/b', 'a\n', ''].map(
    (id) => checkAttemptId(id) === null,
  );
  expect(accepted).toEqual([true, true, false, false, false, false, false]);
});

test('the records of a hand-in carry every field but the time stamps', () => {
  const meta = { classId: 'KA01', assignmentId: 'a1', studentUid: 'hv1', attemptId: 't1' };
  const path = storagePath(meta, '../Bài 1.pdf');
  expect(path).toBe('work/KA01/a1/hv1/a/t1/B_i_1.pdf');
  const submission = buildSubmissionWrite(
    { ...meta, text: ' Xong ', storagePath: path, fileSize: 9 },
    'hv1',
    2,
  );
  expect(submission).toEqual({
    ...meta,
    text: 'Xong',
    storagePath: path,
    fileName: '',
    fileSize: 9,
    contentType: '',
    version: 2,
    status: 'submitted',
    byUid: 'hv1',
  });
  const version = buildVersionWrite(submission, 'hv1');
  const stamps = ['submittedAt', 'updatedAt'];
  expect(Object.keys(submission).sort()).toEqual(
    SUBMISSION_KEYS.filter((key) => !stamps.includes(key)).sort(),
  );
  expect(Object.keys(version).sort()).toEqual(VERSION_KEYS.filter((key) => !stamps.includes(key)).sort());
});
