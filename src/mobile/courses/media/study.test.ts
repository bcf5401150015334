/*
 * Exercises the lookups that tie study guides, workbook pages and word recordings to exact files.
 * The cases start from a fixture that is accepted and change one thing at a time, so a refusal can
 * be traced to a single rule. Small in-memory tables stand in for the media tables, and digests
 * are compared as plain strings without any file being hashed.
 */
import { expect, test } from 'vitest';
import type { CourseItem, CourseMaterial } from './items';
import * as study from './study';

/**
 * Both consist of 64 hexadecimal digits, so they also satisfy the pattern that reads a digest out
 * of a source note.
 */
const [sha, otherSha] = ['a'.repeat(64), 'b'.repeat(64)];
const guideOf = (documentId: string, expectedSHA: string) => ({
  documentId,
  expectedSHA,
  notice: '',
  steps: [{ label: 'Look', page: 2 }],
});
const guide = guideOf('deck', sha);
/**
 * Two sources share session 4, so a lookup by session alone is ambiguous as soon as the catalogue
 * holds both documents.
 */
const tables: study.StudyTables = {
  studyGuides: [guide, guideOf('sheet', otherSha)],
  reviewedStudySources: [
    { sessionNo: 4, assetId: 'deck', sha256: sha },
    { sessionNo: 4, assetId: 'sheet', sha256: otherSha },
  ],
};

/**
 * There is no digest by default, and such an item still binds to its source; only a differing
 * digest rules it out.
 */
const item = (id: string, other: Partial<CourseItem> = {}): CourseItem => ({
  id,
  cloudStatus: 'verified',
  sessionNos: [4],
  ...other,
});

// An upper-case digest or a trailing newline is enough to miss. The steps must be a different
// array element, or a caller could alter the shared table through its result.
test('a guide is found by its exact digest, and is the caller’s own', () => {
  expect([sha.toUpperCase(), `${sha}\n`].map((near) => study.documentGuide(tables, near))).toEqual([
    null,
    null,
  ]);
  const found = study.documentGuide(tables, sha);
  expect(found).toEqual(guide);
  expect(found?.steps[0]).not.toBe(guide.steps[0]);
});

// With both documents listed, two guides qualify and neither is returned. The downloaded digest
// settles it: it matches only the source of "deck", which leaves one guide.
test.each<[string, CourseItem[], string | undefined, boolean]>([
  ['one source', [item('deck')], undefined, true],
  ['two sources', [item('deck'), item('sheet')], undefined, false],
  ['two sources, of which one was downloaded', [item('deck'), item('sheet')], sha, true],
  ['a source listed twice', [item('deck'), item('deck')], undefined, false],
  ['a source of another session', [item('deck', { sessionNos: [5] })], undefined, false],
  ['a source listed with another digest', [item('deck', { sha256: otherSha })], undefined, false],
  ['a download with another digest', [item('deck')], otherSha, false],
])('a session with %s', (_, items, downloaded, isGuided) => {
  expect(study.studySteps(tables, items, 'P01', '4', downloaded)).toEqual(isGuided ? guide : null);
});

const material: CourseMaterial = {
  programId: 'P01',
  sessionNo: 4,
  status: 'published',
  published: true,
  visibility: 'enrolled',
  cloudStored: true,
  storagePath: 'x',
  sourceType: 'upload',
  contentType: 'application/pdf',
  kind: 'slide',
  sourceId: 'deck',
  sha256: sha,
};

// Each refusal overrides one field of the accepted material. In the third case the extra 0 makes a
// run of 65 hexadecimal digits, which must not be read as a digest of 64.
test.each<[CourseMaterial, boolean]>([
  [{}, true],
  [{ sha256: '', sourceNote: `SHA-256 ${sha}; checked` }, true],
  [{ sha256: '', sourceNote: `SHA-256 ${sha}0` }, false],
  [{ sha256: otherSha }, false],
  [{ programId: 'P02' }, false],
  [{ sessionNo: 5 }, false],
  [{ published: false }, false],
  [{ archived: true }, false],
  [{ visibility: 'teacher' }, false],
  [{ sourceType: 'url' }, false],
  [{ kind: 'answerKey' }, false],
  [{ cloudStored: false }, false],
])('a class material with %o has its guide: %s', (other, isGuided) => {
  expect(study.materialStudyGuide(tables, { ...material, ...other }, 4)).toEqual(isGuided ? guide : null);
});

// The first sound differs from the second only in its source kind, so that alone decides whether
// the session counts as having audio.
test("a game's sounds are no audio for phonics pages", () => {
  const pages = item('lesson-excerpt-book-4', { name: 'Oxford-Phonics-World-1_Letter-A_pages-1-4.pdf' });
  const sound = item('sound', { name: 'a.mp3' });
  expect(study.missingPhonicsAudio([pages, { ...sound, sourceKinds: ['linked_game_audio'] }], 4)).toBe(true);
  expect(study.missingPhonicsAudio([pages, sound], 4)).toBe(false);
});

// A second source row is refused even when it is identical, and so is the same wording on row 71
// instead of 70.
test('a practice session points back only while its row is the reviewed one', () => {
  const row = { row: 70, content: { C: 'Practice', D: 'Thực hành đọc và viết các Sightwords bài trước' } };
  const labelOf = (...sourceRows: (typeof row)[]) =>
    study.practiceReference('P01', { no: 63, sourceRows })?.label;
  expect([labelOf(row), labelOf(row, row), labelOf({ ...row, row: 71 })]).toEqual([
    'Mở phần you/we · Buổi 62',
    undefined,
    undefined,
  ]);
});

// The Test spans pages 23 to 41 inclusive: 41 is resumed, while 42 falls back to 23. In the last
// case the saved page matches the download, but the download is no longer the book in the table,
// so nothing opens.
test.each([
  ['inside the Test', sha, { sha256: sha, page: 41 }, 41],
  ['outside the Test', sha, { sha256: sha, page: 42 }, 23],
  ['of another edition', sha, { sha256: otherSha, page: 30 }, 23],
  ['of a workbook that has changed', otherSha, { sha256: otherSha, page: 30 }, undefined],
])('a saved page %s', (_, downloaded, saved, page) => {
  const moversBookPages = {
    'P06:22': { id: 'book', sha256: sha, test: 2, start: 23, end: 41, audioPages: [] },
  };
  expect(study.lessonDocument({ moversBookPages }, item('book'), 'P06', 22, downloaded, saved)?.page).toBe(
    page,
  );
});

// "key" twice has the right count of two but only one distinct id; "clock" is not among the
// sheet's tracks; a single word fails on the count.
test.each([
  [['key', 'watch'], true],
  [['key', 'key'], false],
  [['key', 'clock'], false],
  [['key'], false],
])('the words %j go with the worksheet: %s', (ids, fit) => {
  const cell = { sessionNos: [10], sourceCells: ['G17'] };
  const tracks = ['key', 'watch'].map((id) => ({ id, sha256: sha }));
  const vocabularyWorksheet = {
    programId: 'P14',
    sessionNo: 10,
    documentId: 'sheet',
    documentSHA: sha,
    title: 'Things',
    tracks,
  };
  const set = {
    id: '3',
    title: 'Things',
    tracks: ids.map((id) => ({ asset: item(id, cell), label: id, image: null })),
  };
  const audio = study.worksheetAudio({ vocabularyWorksheet }, item('sheet', cell), 'P14', 10, sha, [set]);
  expect(audio?.setId).toBe(fit ? '3' : undefined);
});
