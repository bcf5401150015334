/*
 * Checks how the directory list is paged, sorted and searched, with plain numbers and four small
 * rows as data. The rows mix marked and unmarked names, and some lack a class count, so ties and
 * gaps are exercised as well.
 */
import { expect, test } from 'vitest';
import { classOptions, paginate, search, sortRows } from './table';

const numbers = (length: number) => Array.from({ length }, (_, index) => index + 1);
const page = (rows: number, at: unknown, size?: unknown) => {
  const { items, ...rest } = paginate(numbers(rows), at, size);
  return { ...rest, first: items[0], shown: items.length };
};

test('pages', () => {
  expect(page(0, 3)).toEqual({
    ...{ page: 1, pages: 1, per: 25, total: 0, from: 0, to: 0, hasPrev: false, hasNext: false },
    rangeLabel: '0 kết quả',
    first: undefined,
    shown: 0,
  });
  // Page 9 is clamped to the last of ceil(51 / 50) = 2 pages, which holds row 51 alone.
  expect(page(51, 9, 50)).toEqual({
    ...{ page: 2, pages: 2, per: 50, total: 51, from: 51, to: 51, hasPrev: true, hasNext: false },
    rangeLabel: '51–51 trong 51',
    first: 51,
    shown: 1,
  });
  expect(page(51, 'x', 30)).toMatchObject({ page: 1, per: 25, hasNext: true, rangeLabel: '1–25 trong 51' });
  expect(page(51, -2, '50')).toMatchObject({ page: 1, per: 50 });
});

const rows = [
  { id: 1, name: 'Đức', classCount: 2, email: 'x@example.com' },
  { id: 2, name: 'an' },
  { id: 3, name: 'Án', classCount: 0 },
  { id: 4, name: 'Bình', classCount: 12 },
];
// 'an' and 'Án' fold to one key, so 2 stays before 3 in both directions. By classes, row 2 has no
// count and sorts below the 0 of row 3.
test.each([
  ['name', 'asc', [2, 3, 4, 1]],
  ['name', 'desc', [1, 4, 2, 3]],
  ['classes', 'desc', [4, 1, 3, 2]],
  ['toString', undefined, [2, 3, 4, 1]],
])('sorted by %s %s', (key, dir, ids) => {
  expect(sortRows(rows, key, dir).map((row) => row.id)).toEqual(ids);
});

test('search folds marks and looks only at the given fields', () => {
  const found = (query: string, fields?: string[]) => search(rows, query, fields).map((row) => row.id);
  // A blank query folds to nothing and keeps all rows.
  expect([found(' ĐỨC'), found('example'), found('example', ['name']), found('  ')]).toEqual([
    [1],
    [1],
    [],
    [1, 2, 3, 4],
  ]);
});

test('the classes to filter by are those of the rows', () => {
  const learners = [
    { classes: [{ code: 'KB' }, { code: 'KA' }] },
    {},
    { classes: [{ code: 'KB' }, { code: '' }] },
  ];
  expect(classOptions(learners)).toEqual(['KA', 'KB']);
});
