/*
 * Checks how `group` sorts a session's files and how long `audioGapSeconds` pauses. A small set of
 * tables stands beside items built by `item`, and `outline` turns the result into lines of text,
 * so that a case reads as files in and sets out. The labels show which rule took a track: `A`
 * comes from a reviewed Test, `Track01` from the table of loose tracks, and a file's own name from
 * the series or single rules.
 */
import { expect, test } from 'vitest';
import { audioGapSeconds, group, type SetTables } from './audio-sets';
import type { CourseItem } from './items';

/**
 * The digest is made from the id, so a test can tell which row an expected digest came from.
 */
const reviewed = (id: string) => ({ id, sha256: `sha of ${id}`, label: id.toUpperCase() });
/**
 * This Test is both the session's own and among the reference Tests below, which lets a case prove
 * that it is listed once.
 */
const first = { book: 2, test: 1, tracks: ['a', 'b'].map(reviewed) };
const second = { book: 1, test: 3, tracks: ['c', 'd'].map(reviewed) };

const tables: SetTables = {
  moversTests: { 'P06:12': first },
  moversReferenceTests: [second, first],
  moversSources: {
    a: { book: 2, track: 1, label: 'Track01' },
    b: { book: 2, track: 2, label: 'Track02' },
    c: { book: 1, track: 13, label: 'Track13' },
    d: { book: 1, track: 14, label: 'Track14' },
  },
  tacticsClothes: [1, 2].map((exercise) => ({ ...reviewed(`clothes${exercise}`), exercise })),
  fishActivity: ['fish', 'fish.png', 'fish.txt'].map(reviewed),
};

/**
 * The defaults put a verified file in session 12 and cell G19 with no digest, so it fits any
 * reviewed row with its id. An id with a dot serves as the full name; others become `.mp3`.
 */
const item = (id: string, other: Partial<CourseItem> = {}): CourseItem => ({
  id,
  name: id.includes('.') ? id : `${id}.mp3`,
  cloudStatus: 'verified',
  sessionNos: [12],
  sourceCells: ['G19'],
  ...other,
});

/** Each set with its labels, then the documents. */
function outline(items: readonly (string | CourseItem)[], programId = 'P06'): string[] {
  // The session number goes in as text, as a screen may give it.
  const { sets, documents } = group(
    tables,
    items.map((one) => (typeof one === 'string' ? item(one) : one)),
    '12',
    programId,
  );
  return [
    ...sets.map(({ title, reference, unmapped, tracks }) => {
      const labels = tracks.map(({ label, image }) => (image ? `${label} with picture` : label));
      return `${title}${reference ? ' (reference)' : ''}${unmapped ? ' (loose)' : ''}: ${labels.join(', ')}`;
    }),
    ...documents.map(({ id }) => id),
  ];
}

/**
 * Another cell gives another `mappingKey`, hence another activity.
 */
const elsewhere = { sourceCells: ['G20'] };
const loose = (book: number, labels: string) => `Movers ${book} (reference) (loose): ${labels}`;

// In the first case the table's order beats the files' order, and the session's Test stands before
// the one from the lower book. In the second, `b` lies in another cell, so Test 1 fails and its
// two tracks fall into separate loose sets; `d` lacks its partner `c`, so Test 3 fails too. Loose
// sets are then sorted by book, which puts Movers 1 first.
test.each<[string, (string | CourseItem)[], string[]]>([
  [
    'the set Test comes first, and once',
    ['d', 'c', 'b', 'a', 'book.pdf'],
    ['Movers 2 · Test 1: A, B', 'Movers 1 · Test 3 (reference): C, D', 'book.pdf'],
  ],
  [
    'a Test over two cells is none',
    ['a', item('b', elsewhere), 'd'],
    [loose(1, 'Track14'), loose(2, 'Track01'), loose(2, 'Track02')],
  ],
  ['a changed track breaks its Test', [item('b', { sha256: 'other' }), 'a'], [loose(2, 'Track01, Track02')]],
  [
    'a doubled track stops only a reference Test',
    ['a', 'a', 'b', 'c', 'c', 'd'],
    ['Movers 2 · Test 1: A, B', loose(1, 'Track13, Track13, Track14')],
  ],
  [
    'unverified audio and pieces of games stay documents',
    [item('song', { cloudStatus: 'pending' }), item('beep', { sourceKinds: ['linked_game_audio'] })],
    ['song', 'beep'],
  ],
  ['numbered Parts are put in order', ['Part_2', 'part 1'], ['Bài nghe theo phần: part 1, Part 2']],
  ['Parts with a gap stay apart', ['Part 1', 'Part 3'], ['Part 1: Part 1', 'Part 3: Part 3']],
  [
    'a named series takes its pictures, within its cell',
    [
      'Furniture - chair',
      'Furniture - table',
      'furniture - CHAIR - original image.png',
      item('Furniture - bed', elsewhere),
    ],
    ['Furniture: chair with picture, table', 'Furniture - bed: Furniture - bed'],
  ],
  ['a single track loses its digest', ['song__0123456789ab'], ['song: song']],
])('%s', (_, items, expected) => {
  // Compares whole arrays, so the order of sets, tracks and documents counts.
  expect(outline(items)).toEqual(expected);
});

test('the activities of the clothes lesson form whole or not at all', () => {
  expect(outline(['clothes2', 'clothes1', 'fish', 'fish.png', 'fish.txt'], 'P14')).toEqual([
    'Quần áo · Bài tập 1: Bài tập 1',
    'Quần áo · Luyện thêm (reference): Bài tập 2',
    'Luyện phát âm · Fresh fried fish: Fresh fried fish with picture',
  ]);
  // One exercise in another cell undoes both clothes sets, and the absent `fish.txt` undoes the
  // pronunciation set. The sounds become single tracks, which take no picture, so `fish.png` stays
  // a document.
  expect(outline(['clothes1', item('clothes2', elsewhere), 'fish', 'fish.png'], 'P14')).toEqual([
    'clothes1: clothes1',
    'clothes2: clothes2',
    'fish: fish',
    'fish.png',
  ]);
});

test('a track whose digest the catalogue lacks still carries the reviewed one', () => {
  // The items carry no `sha256`, so the expected digests can come only from the table's rows.
  const [set] = group(tables, [item('a'), item('b')], 12, 'P06').sets;
  expect(set).toMatchObject({
    id: '0',
    book: 2,
    test: 1,
    tracks: [{ expectedSHA: 'sha of a' }, { expectedSHA: 'sha of b' }],
  });
});

// `all` becomes NaN, which fails the test for a positive session just as 0 and -1 do.
test.each([0, -1, 'all'])('session %s has no sets', (sessionNo) => {
  expect(group(tables, [item('song')], sessionNo, 'P06')).toEqual({ sets: [], documents: [item('song')] });
});

// The automatic pause is 0 below five seconds and 2 from exactly five on. NaN and an empty setting
// also end at 2, while a listed setting wins over the duration, as a number or as text.
test.each([
  ['auto', 3.2, 0],
  ['auto', 5, 2],
  ['auto', Number.NaN, 2],
  ['', 12, 2],
  [4, 1, 4],
  ['0', 60, 0],
])('the pause "%s" after %d seconds lasts %d', (setting, duration, seconds) => {
  expect(audioGapSeconds(setting, duration)).toBe(seconds);
});
