/*
 * Pins what learners and parents get to see: how a served row is reduced, how its release and
 * sessions are worded, whose materials a user may list, and which rows of a class remain. Most
 * cases change one thing against a valid row, so a failure points to the rule that broke.
 */
import { expect, test } from 'vitest';
import {
  learnerListMeta,
  learnerMaterialScope,
  learnerReleaseLabel,
  learnerRowsForClass,
  opaqueMaterialRow,
  publicMaterialRow,
} from './learner-rows';

test('a server row becomes a row that tells a learner no more than it must', () => {
  // Of these sessions 0 and 501 lie outside 1 to 500, the second 3 is a duplicate and '7' is read
  // as a number, which leaves [3, 7].
  const row = { ref: 'r1', title: 'Unit 1', kind: 'slide', sessionNos: [0, 3, 3, 501, '7'], released: true };
  // The reason is dropped because the row is released, and the size 9 because it is a link. The
  // class comes from the second argument, as the row names none.
  expect(opaqueMaterialRow({ ...row, reason: 'no-session', mode: 'url', fileSize: 9 }, 'A1-01')).toEqual({
    ref: 'r1',
    id: 'r1',
    classId: 'A1-01',
    title: 'Unit 1',
    titleRedacted: false,
    kind: 'slide',
    sessionNos: [3, 7],
    sessionNo: 3,
    alsoSessionNos: [7],
    released: true,
    reason: '',
    mode: 'url',
    contentType: '',
    fileSize: 0,
    status: 'published',
    visibility: 'enrolled',
    sourceType: 'url',
    opaque: true,
  });
});

test.each([
  ['released', { released: true, sessionNos: [4] }, ''],
  ['without session', { reason: 'no-session', sessionNos: [4] }, 'Chưa gắn buổi'],
  ['without date', { reason: 'not-scheduled' }, 'Buổi chưa có lịch hợp lệ'],
  ['later', { reason: 'later', sessionNos: [4, 5] }, 'Mở sau buổi 4, 5'],
  ['unknown', undefined, 'Chưa mở'],
])('the release label of a row: %s', (_, row, label) => {
  // An undefined row still becomes a full opaque one, without reason or sessions, and so gets the
  // most general label.
  expect(learnerReleaseLabel(opaqueMaterialRow(row))).toBe(label);
});

test('the meta line', () => {
  // A personal row hides its session, a list of sessions is shown whole, a single number serves
  // when there is no list, and an empty row gives no text.
  const rows = [{ visibility: 'personal', sessionNo: 2 }, { sessionNos: [2, 5] }, { sessionNo: 2 }, {}];
  expect(rows.map(learnerListMeta)).toEqual(['Báo cáo cá nhân', 'Buổi 2, 5', 'Buổi 2', '']);
});

test.each([
  [
    { role: 'hv', uid: 'hv1' },
    { ok: true, studentUid: 'hv1' },
  ],
  [
    { role: 'ph', uid: 'ph1', selectedStudentUid: 'hv1' },
    { ok: true, studentUid: 'hv1' },
  ],
  [
    { role: 'ph', uid: 'ph1' },
    { ok: false, reason: 'child' },
  ],
  [
    { role: 'gv', uid: 'gv1' },
    { ok: false, reason: 'staff' },
  ],
  [null, { ok: false, reason: 'role' }],
])('the materials that %j may list', (user, scope) => {
  expect(learnerMaterialScope(user)).toEqual(scope);
});

test('the rows of a class are those meant for the learner', () => {
  const open = { classId: 'A', status: 'published', visibility: 'enrolled', kind: 'slide' };
  // The first row names programme P09 although P04 is asked for: an opaque row isn't held to the
  // programme. Each later row but 'mine' breaks one rule.
  const rows = [
    { ...open, id: 'opaque', opaque: true, programId: 'P09' },
    { ...open, id: 'mine', visibility: 'personal', kind: 'progressReport', studentUid: 'hv1' },
    { ...open, id: 'of another learner', visibility: 'personal', kind: 'progressReport', studentUid: 'hv2' },
    { ...open, id: 'of another programme', programId: 'P09' },
    { ...open, id: 'answers', kind: 'answerKey' },
    { ...open, id: 'template', isTemplate: true },
    { ...open, id: 'draft', status: 'draft' },
    { ...open, id: 'of another class', classId: 'B' },
  ];
  const seen = (classId: string, studentUid?: string) =>
    learnerRowsForClass(rows, classId, 'P04', studentUid).map(({ id }) => id);
  expect(seen('A', 'hv1')).toEqual(['opaque', 'mine']);
  // Without a learner no personal row may appear, not even one that has an owner.
  expect(seen('A')).toEqual(['opaque']);
  expect(seen('')).toEqual([]);
});

test('the public copy leaves out what is for staff', () => {
  const row = {
    id: 'm1',
    title: 'Unit 1',
    description: 'x',
    fileName: 'a.pdf',
    sourceNote: 'x',
    byUid: 'gv1',
  };
  expect(publicMaterialRow(row)).toEqual({ id: 'm1', title: 'Unit 1' });
  expect(publicMaterialRow(null)).toBeNull();
});
