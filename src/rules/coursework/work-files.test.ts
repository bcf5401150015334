import { expect, test } from 'vitest';
import { decideWorkUpload, storagePathConflictsWithGraded } from './work-files';

const bytes = (...values: number[]) => new Uint8Array(values);
const digest = (length: number) => ({ digest: 'd'.repeat(length) });

test.each([
  ['nothing stored', null, { bytes: bytes(1) }, 'upload'],
  ['equal bytes', { bytes: bytes(1, 2).buffer }, { bytes: bytes(1, 2) }, 'reuse'],
  ['one byte differs', { bytes: bytes(1, 2) }, { bytes: bytes(1, 3) }, 'rotate'],
  ['a longer file', { bytes: bytes(1, 2) }, { bytes: bytes(1, 2, 3) }, 'rotate'],
  ['two empty files', { bytes: bytes() }, { bytes: bytes() }, 'reuse'],
  ['equal digests', digest(24), { ...digest(24), bytes: bytes(1) }, 'reuse'],
  ['short digests', digest(21), digest(21), 'rotate'],
  ['nothing to compare', {}, { bytes: bytes(1) }, 'rotate'],
] as const)('the file at the path of the attempt: %s', (_, existing, file, decision) => {
  expect(decideWorkUpload(existing, file)).toBe(decision);
});

test.each([
  ['the graded version', { version: 2 }, 'work/a', true],
  ['an older graded version', { version: 1 }, 'work/a', false],
  ['another path', { version: 2 }, 'work/b', false],
  ['no grade', null, 'work/a', false],
])('a new file replaces a graded one: %s', (_, grade, path, replaces) => {
  expect(storagePathConflictsWithGraded({ version: 2, storagePath: 'work/a' }, path, grade)).toBe(replaces);
});
