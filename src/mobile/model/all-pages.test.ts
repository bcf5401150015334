/*
 * Feeds `allPages` with scripted pages and checks both the rows it gathers and the positions it
 * asks for. The helper `read` hands the pages out in order and notes each request, so a run shows
 * where reading stopped and which cursor went into the next request. The cases cover the three
 * signs that more pages follow, continuations that lead nowhere, and a list that never ends.
 */
import { expect, test } from 'vitest';
import { allPages } from './all-pages';

type Page = { rows: number[]; [sign: string]: unknown };

/** Like the cloud's cursors: all read the same as text, and none can be written as JSON. */
function snapshot(id?: string) {
  const cursor = { id, self: {} };
  cursor.self = cursor;
  return cursor;
}
const [a, b, nameless] = [snapshot('a'), snapshot('b'), snapshot()];

function read(pages: readonly Page[]) {
  const asked: unknown[] = [];
  // `push` returns the new length, so the first request gets page 0. Past the script comes an
  // empty page without a sign, which ends the reading.
  const rows = allPages(async (position) => pages[asked.push(position) - 1] ?? { rows: [] });
  return { rows, asked };
}

test.each<[string, Page[], unknown[]]>([
  [
    'hasMore',
    [
      { rows: [1], hasMore: true, cursor: a },
      { rows: [2], hasMore: true, cursor: b },
      { rows: [3], hasMore: false, cursor: b },
    ],
    [a, b],
  ],
  [
    'done, ending in an empty page',
    [
      { rows: [1, 2, 3], done: false, cursor: nameless },
      { rows: [], done: true, cursor: null },
    ],
    [nameless],
  ],
  [
    'next',
    [
      { rows: [1], next: [9, 'x'] },
      { rows: [2], next: [9, 'y'] },
      { rows: [3], next: null },
    ],
    [
      [9, 'x'],
      [9, 'y'],
    ],
  ],
  ['none of the three', [{ rows: [1, 2, 3], cursor: a }, { rows: [4] }], []],
])('reads to the end of pages that say %s', async (_, pages, cursors) => {
  const { rows, asked } = read(pages);
  expect(await rows).toEqual([1, 2, 3]);
  // The first request has a limit alone; later ones carry the same cursor under both names.
  expect(asked).toEqual([
    { limit: 100 },
    ...cursors.map((cursor) => ({ limit: 100, after: cursor, cursor })),
  ]);
});

test.each<[string, unknown[]]>([
  ['is missing', [null]],
  ['names the same record again', [a, b, snapshot('a')]],
  ['is the same object again', [nameless, nameless]],
])('a list whose continuation %s does not pass for a whole one', async (_, cursors) => {
  const { rows } = read(cursors.map((cursor) => ({ rows: [1], hasMore: true, cursor })));
  await expect(rows).rejects.toThrow('Danh sách phân trang không hợp lệ');
});

test('a list without an end is given up', async () => {
  // The cursors run 1, 2, 3 and so on without a repeat, so only the cap on the number of reads can
  // end this.
  const endless = allPages(async ({ cursor = 0 }) => ({
    rows: [],
    hasMore: true,
    cursor: Number(cursor) + 1,
  }));
  await expect(endless).rejects.toThrow('Danh sách quá lớn.');
});
