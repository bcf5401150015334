import { expect, test } from 'vitest';
import { byGivenName } from './words';

test('learners stand as in a Vietnamese class list: by given name, then by the whole name', () => {
  const names = [
    'Trần Minh Khôi',
    'Đỗ Bảo An',
    'Nguyễn Đức Huy',
    'Lê Anh',
    'Bùi Ân',
    'Đào An',
    'Vũ Đạt',
    'Dũng',
  ];
  const sorted = byGivenName(names.map((name) => ({ name }))).map(({ name }) => name);
  expect(sorted).toEqual([
    ...['Đào An', 'Đỗ Bảo An', 'Lê Anh', 'Bùi Ân'],
    ...['Dũng', 'Vũ Đạt', 'Nguyễn Đức Huy', 'Trần Minh Khôi'],
  ]);
});
