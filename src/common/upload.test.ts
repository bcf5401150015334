import { expect, test } from 'vitest';
import { isLocalPath, storageName, UPLOAD_MAX_BYTES, uploadRefusal } from './upload';

const wrongType = (extension: string) =>
  `Định dạng .${extension} chưa nhận. Dùng PDF, Office, ảnh, nghe/nhìn hoặc TXT.`;

test.each([
  ['no file', null, 'Chưa chọn tệp.'],
  ['the largest file', { name: 'bai.pdf', size: 15_728_640 }, null],
  ['one byte more', { name: 'bai.pdf', size: 15_728_641 }, 'quá lớn'],
  ['no size', { name: 'Bai.PDF' }, null],
  ['no dot', { name: 'bao-cao', size: 1 }, null],
  ['a dot at the end', { name: 'bai.', size: 1 }, null],
  ['another type', { name: 'anh.HEIC', size: 1 }, wrongType('heic')],
  ['two endings', { name: 'a.tar.gz', size: 1 }, wrongType('gz')],
])('a chosen file: %s', (_, file, refusal) => {
  expect(uploadRefusal(file, UPLOAD_MAX_BYTES, 'quá lớn')).toBe(refusal);
});

test.each([
  ['C:\\Bai tap\\B\u00e0i 1.docx', 'B_i_1.docx'],
  ['Ba\u0300i 1.pdf', 'Ba_i_1.pdf'],
  ['\u{1f600}.png', '__.png'],
  ['thu-muc/', 'tep'],
  [undefined, 'tep'],
  ['.', 'tep'],
  ['a/..', 'tep'],
  ['...', '...'],
  ['a'.repeat(130), 'a'.repeat(120)],
])('%j is stored as %s', (name, stored) => {
  expect(storageName(name)).toBe(stored);
});

test('paths of a computer are told from names', () => {
  expect(
    ['/users/an/a.pdf', 'C:\\Users/an', 'x/02_FILES/a', 'Users guide', 'volumes 1/2'].map(isLocalPath),
  ).toEqual([true, true, true, false, false]);
});
