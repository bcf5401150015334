/*
 * Pins down three rules of course plans: which file names count as the teachers' own, which
 * catalogue files an activity may hold, and what kind of draft an attached file becomes. The first
 * two run as tables, one row to a case; the last follows a small plan from its activities through
 * `attachedFiles` to `draftKind`.
 */
import { expect, test } from 'vitest';
import type { LibraryItem } from '../../../provider/shared-demo/protocol';
import {
  attachedFiles,
  draftKind,
  isAttachable,
  looksInternal,
  newActivity,
  newPlan,
  uploadLooksInternal,
} from './plan';

// The pattern takes "key" when no letter touches it, so "test_key2" counts and "monkey keyboard"
// does not. At most one character may part "lesson" from "plan", which lets " - " through.
test.each([
  ['Unit 3 ANSWERS.pdf', true, true],
  ['test_key2.pdf', true, true],
  ['Lesson-Plan 4.docx', true, true],
  ['lesson - plan.docx', false, false],
  ['monkey keyboard.png', false, false],
  ['Teacher notes.pdf', false, true],
  ['Đáp án.pdf', false, true],
  ['Giáo án.pdf'.normalize('NFD'), false, true],
])("%s is the teachers' own: attached %s, uploaded %s", (name, attached, uploaded) => {
  expect([looksInternal(name), uploadLooksInternal(name)]).toEqual([attached, uploaded]);
});

test.each<[string, Partial<LibraryItem>, boolean]>([
  ['a document', {}, true],
  ['one that the catalogue rules out', { authoringEligible: false }, false],
  ['one that is still being imported', { cloudStatus: 'pending' }, false],
  ['a piece of a game', { sourceKinds: ['linked_game_audio'] }, false],
  ['a transcript', { id: 'transcript-a' }, false],
  ['a web page', { name: 'Clothes.HTM' }, false],
])('attaching %s', (_, difference, expected) => {
  // The first row takes this item as it is; the others change one field, so a failing row points
  // at its own rule.
  const item = {
    id: 'a',
    name: 'a.pdf',
    bytes: 1,
    sha256: '',
    cloudStatus: 'verified',
    sessionNos: [],
    sourceCells: [],
  };
  expect(isAttachable({ ...item, ...difference })).toBe(expected);
});

test('a file of two activities is drafted once, as the first of them says', () => {
  const activities = [
    { ...newActivity('1'), audience: 'teacher' as const, assetIds: ['b.pptx'] },
    { ...newActivity('2'), assetIds: ['a.PPT', 'b.pptx', 'c.pdf'] },
  ];
  const files = [...attachedFiles({ ...newPlan('P01', 1), activities })];
  expect(files.map(([name, activity]) => [name, draftKind(activity, name)])).toEqual([
    ['b.pptx', 'lessonPlan'],
    ['a.PPT', 'slide'],
    ['c.pdf', 'worksheet'],
  ]);
});
