/*
 * Checks how a lesson's recordings are divided into sets, for learners and for staff, and how
 * those sets are then grouped for display. The tables describe one lesson with two words, a Test
 * of two tracks and several exercises. `row` builds a class material that matches its reviewed
 * `track`, so a case breaks the match by overriding one field and then shows which set takes the
 * track instead.
 */
import { afterEach, expect, test, vi } from 'vitest';
import type { LessonTables, SeriesTrack } from '../../courses/tables';
import { audioDisplayGroups } from './display';
import { audioSets, staffAudioSets } from './listening';
import type { LessonMaterial } from './material';

const track = (id: string): SeriesTrack => ({
  sourceId: id,
  label: id.toUpperCase(),
  fileName: `${id}.mp3`,
  fileSize: 10,
  sha256: `digest of ${id}`,
});
/**
 * Lesson 12 of P14 is the one for which the code knows clothes and pronunciation exercises.
 * Another number would send those rows to the remaining recordings.
 */
const lesson = { programId: 'P14', sessionNo: 12 };
const movers = 'movers-P14-12-1-2';

/**
 * Both Test tracks also belong to book 1, so a track that its Test refuses has a picker to fall
 * back on. The words stand as pen, cup, which differs from their order by name.
 */
const tables: LessonTables = {
  practiceSources: [],
  vocabularySeries: [
    {
      ...lesson,
      key: 'vocabulary-P14-12',
      title: 'Words',
      tracks: ['pen', 'cup'].map((id) => ({ ...track(id), ipa: { uk: id, us: id } })),
    },
  ],
  moversSeries: [{ ...lesson, key: movers, title: 'Movers 1 · Test 2', tracks: ['t1', 't2'].map(track) }],
  moversBooks: { t1: 1, t2: 1 },
  clothesSources: ['c1', 'c2', 'c3'],
  pricesSource: 'prices',
  pronunciationSource: 'fish',
};

/**
 * Without a digest, a row is accepted into a Test by name and size alone. Without a content type,
 * it counts as audio through its ".mp3" name.
 */
function row(id: string, more: Partial<LessonMaterial> = {}): LessonMaterial {
  const { sourceId, fileName, fileSize } = track(id);
  return {
    id,
    title: id,
    classId: 'K',
    ...lesson,
    sourceId,
    fileName,
    fileSize,
    storagePath: id,
    status: 'published',
    ...more,
  };
}

// The transcript lookup is a global that is read for each set, so a stub left behind would rename
// tracks in later tests.
afterEach(() => vi.unstubAllGlobals());

test.each([
  ['loose tracks, by the numbers in their names', [row('n10'), row('n2')], { 'lesson-audio': 'n2, n10' }],
  ['words in the order of their series', [row('cup'), row('pen')], { 'vocabulary-P14-12': 'PEN, CUP' }],
  [
    'neither of two copies as the word',
    [row('cup'), row('pen'), row('pen', { id: 'copy' })],
    { 'vocabulary-P14-12': 'CUP', 'lesson-audio': 'pen, pen' },
  ],
  ['a whole Test', [row('t2'), row('t1')], { [movers]: 'T1, T2' }],
  [
    'a track of another size outside its Test',
    [row('t1'), row('t2', { fileSize: 11 })],
    { [movers]: 'T1 (stops)', 'movers-source-1': 't2 (stops)' },
  ],
  [
    'a track of another digest outside its Test',
    [row('t1', { sha256: 'x' })],
    { 'movers-source-1': 't1 (stops)' },
  ],
  [
    'exercises apart, and no prices outside their lesson',
    [row('c3'), row('fish'), row('prices')],
    { 'clothes-extra': 'Quần áo · Bài tập 3', pronunciation: 'Fresh fried fish', 'lesson-audio': 'prices' },
  ],
  [
    'nothing that is not for the whole class',
    [row('a', { status: 'draft' }), row('b', { visibility: 'personal' }), row('c', { kind: 'answerKey' })],
    {},
  ],
])('a lesson plays %s', (_, materials, expected) => {
  // The title shows who claimed a track: a reviewed set uses the label "T1", while a picker or the
  // remaining set keeps the material's own "t1".
  const sets = audioSets(tables, materials, 'K', 12).map(({ key, rows, continuous }) => [
    key,
    rows.map(({ title }) => title).join(', ') + (continuous === false ? ' (stops)' : ''),
  ]);
  // Comparing entries as a list checks the order of the sets as well as their content.
  expect(sets).toEqual(Object.entries(expected));
});

test('staff see what a set lacks, and its drafts with their transcripts', () => {
  const guide = { materialId: 'script', title: 'Part 1', audioSHA: 'reviewed' };
  vi.stubGlobal('QuiloCourseMedia', {
    classAudioTranscriptGuide: ({ id }: LessonMaterial) => (id === 't1' ? guide : null),
  });
  const draft = { status: 'draft' } as const;
  // One of two words is present, so that set is incomplete. The Test has both tracks, and its two
  // drafts are t1 and the text file, which is no track but is found through the guide.
  const materials = [
    row('pen'),
    row('t1', draft),
    row('t2'),
    row('script', { ...draft, fileName: 'script.txt' }),
  ];
  // A class taught for single sessions only yields nothing, even with the same materials.
  expect(staffAudioSets(tables, materials, [{ id: 'K', sessionOnly: true }])).toEqual([]);
  expect(staffAudioSets(tables, materials, [{ id: 'K' }])).toMatchObject([
    { key: 'vocabulary-P14-12', expectedCount: 2, complete: false, draftCount: 0 },
    {
      key: movers,
      complete: true,
      draftCount: 2,
      rows: [{ title: 'Part 1', expectedSHA: 'reviewed' }, { expectedSHA: 'digest of t2' }],
      transcriptRows: [{ id: 'script' }],
    },
  ]);
});

test('the books of a lesson rise in the places that they took, each with its Tests in order', () => {
  const set = (key: string, title = key) => ({ key, title, description: '', rows: [] });
  const testOf = (book: number, no: number) =>
    set(`movers-P06-9-${book}-${no}`, `Movers ${book} · Test ${no}`);
  const sets = [
    testOf(5, 3),
    set('words'),
    testOf(1, 2),
    testOf(1, 1),
    testOf(2, 1),
    testOf(2, 1),
    set('rest'),
  ];
  // Books 5, 1 and 2 first appear at places 1, 3 and 5, and those places are refilled as 1, 2 and
  // 5, while "words" stays second. The repeated Test of book 2 is not merged but shown by itself.
  expect(
    audioDisplayGroups(sets).map((group) => [group.key, ...group.sets.map(({ title }) => title)]),
  ).toEqual([
    ['P06-9-1', 'Movers 1 · Test 1', 'Movers 1 · Test 2'],
    [undefined, 'words'],
    ['P06-9-2', 'Movers 2 · Test 1'],
    ['P06-9-5', 'Movers 5 · Test 3'],
    [undefined, 'Movers 2 · Test 1'],
    [undefined, 'rest'],
  ]);
});
