/*
 * Checks what the learner pages show for each role: whose uid and classes are used, when data
 * counts as live, and what stands in the header. Further tests cover the lists behind those pages,
 * the marks of lesson rows and the text of a session line. Roles are passed as plain strings, and
 * gv and undefined serve as the cases that get no learner's data.
 */
import { expect, test } from 'vitest';
import {
  adminNeedsPick,
  adminViewLoading,
  adminViewReady,
  canSubmitWork,
  classesForLearnerPortal,
  distributionRowState,
  headerIdentity,
  initialsOf,
  learnerSessionLine,
  learnerUsers,
  liveLearnerPortal,
  nextReq,
  rowsForStudent,
  subjectUid,
  useSampleLearner,
  useSubjectStats,
} from './index';

/**
 * Three different values, so the result shows which one a role was given.
 */
const uids = { hvUid: 'own', phChild: 'child', viewUid: 'chosen' };

// The statistics are asked for with live learner data on and the other live flag off. That is why
// admin gets false here, while ph needs neither flag.
test.each([
  ['hv', { subject: 'own', stats: true, classes: ['A'], live: true, sample: false, submits: true }],
  ['ph', { subject: 'child', stats: true, classes: [], live: false, sample: true, submits: false }],
  ['admin', { subject: 'chosen', stats: false, classes: ['B'], live: true, sample: false, submits: false }],
  ['gv', { subject: '', stats: false, classes: [], live: false, sample: true, submits: false }],
  [undefined, { subject: '', stats: false, classes: [], live: false, sample: true, submits: false }],
])('what the learner pages show to %s', (role, expected) => {
  expect({
    subject: subjectUid(role, uids),
    stats: useSubjectStats(role, true, false, 'x'),
    classes: classesForLearnerPortal(role, ['A'], 'chosen', ['B']),
    live: liveLearnerPortal(role, true, 'chosen', ['B']),
    sample: useSampleLearner(role),
    submits: canSubmitWork(role),
  }).toEqual(expected);
});

// Null classes without an error mean loading. With an error none of the three states holds, so a
// page has to show the failure itself. An empty list is a finished load.
test.each([
  ['nobody chosen', '', null, '', [true, false, false]],
  ['loading', 'x', null, '', [false, true, false]],
  ['failed', 'x', undefined, 'Lỗi', [false, false, false]],
  ['no classes', 'x', [], '', [false, false, true]],
])("an administrator's view of a learner: %s", (_, uid, classes, error, states) => {
  const view = (role: string) => [
    adminNeedsPick(role, uid),
    adminViewLoading(role, uid, classes, error),
    adminViewReady(role, uid, classes),
  ];
  expect(view('admin')).toEqual(states);
  // The same input gives another role none of these states.
  expect(view('gv')).toEqual([false, false, false]);
});

test('initials', () => {
  // The last two words count, in capitals. A name of spaces gives the dash, while an empty or
  // missing one gives the question mark.
  expect(['Nguyễn thị ánh', ' Lan ', '  ', '', null].map(initialsOf)).toEqual(['TÁ', 'L', '—', '?', '?']);
});

test('the header', () => {
  const sample = { name: 'Học viên mẫu', code: 'MẪU' };
  const viewUser = { uid: 'hv1', name: 'Trần Lan' };
  // The sample has no initials of its own, so they are made from its name: Học viên mẫu gives VM.
  expect([
    headerIdentity({ role: 'hv', authUser: { name: 'Lê An', email: 'an@example.com' }, sample }),
    headerIdentity({ role: 'admin', viewUser, sample }),
    headerIdentity({ role: 'admin', viewUser: null, sample }),
    headerIdentity({ role: 'ph', sample }),
  ]).toEqual([
    { name: 'Lê An', code: 'an@example.com', initials: 'LA' },
    { name: 'Trần Lan', code: 'hv1', initials: 'TL' },
    { name: 'Chưa chọn học viên', code: 'Chọn hồ sơ thật để xem', initials: '—' },
    { name: 'Học viên mẫu', code: 'MẪU', initials: 'VM' },
  ]);
});

// Covers each fallback for the name: hv1 shows its email and hv3 its uid. hv1 has no active flag
// and stays; only an explicit false removes a learner.
test('learners to choose from', () => {
  const users = [
    { uid: 'hv1', role: 'hv', name: '', email: 'an@example.com' },
    { uid: 'hv2', role: 'hv', active: false },
    { uid: 'hv3', role: 'hv', active: true },
    { uid: 'gv1', role: 'gv' },
    { uid: '', role: 'hv' },
  ];
  expect(learnerUsers(users)).toEqual([
    { uid: 'hv1', name: 'an@example.com', email: 'an@example.com' },
    { uid: 'hv3', name: 'hv3', email: '' },
  ]);
});

test("only a learner's own rows", () => {
  // The row with an empty studentUid must not turn up when the uid asked for is empty too.
  const rows = [null, { studentUid: 'hv1' }, { studentUid: 'hv2' }, { studentUid: '' }];
  expect(rowsForStudent(rows, 'hv1')).toEqual([{ studentUid: 'hv1' }]);
  expect(rowsForStudent(rows, '')).toEqual([]);
});

const studying = { status: 'active' };
// With 3 lessons done, number 4 is now and number 5 is locked. The count may also arrive as text,
// as in the row with '3'. A row whose number is null stays locked even when its seq is next.
test.each([
  ['live', true, { enroll: studying, seq: 1, done: 3 }, 'idle'],
  ['not enrolled', false, { seq: 1, done: 3 }, 'lock'],
  ['finished course', false, { enroll: { status: 'done' }, seq: 9, done: 3 }, 'done'],
  ['the last one done', false, { enroll: studying, seq: 3, num: 3, done: '3' }, 'done'],
  ['the next one', false, { enroll: studying, seq: 4, num: 4, done: 3 }, 'now'],
  ['a later one', false, { enroll: studying, seq: 5, num: 5, done: 3 }, 'lock'],
  ['a row without number', false, { enroll: studying, seq: 4, num: null, done: 3 }, 'lock'],
])('the mark of a lesson row: %s', (_, live, row, state) => {
  expect(distributionRowState(live, row)).toBe(state);
});

// A line of 91 characters is dropped whole, not cut. In the Mock row neither field holds the staff
// phrase alone; it appears only once unit and line are joined.
test.each([
  ['line breaks', { unit: 'Unit 1', sb: ' Trang 4 \n 5 ' }, 'Trang 4 5'],
  ['90 characters', { sb: 'x'.repeat(90) }, 'x'.repeat(90)],
  ['91 characters', { sb: 'x'.repeat(91) }, ''],
  ['a test named in the unit', { unit: 'Speaking Test', sb: 'Trang 4' }, ''],
  ['staff words across the two', { unit: 'Mock', sb: 'test 2' }, ''],
  ['nothing', null, ''],
])('the line of a session: %s', (_, row, line) => {
  expect(learnerSessionLine(row)).toBe(line);
});

test('request numbers', () => {
  // A counter that is missing or no number starts again from 0, so the first request is 1.
  expect([undefined, 'x', 5].map(nextReq)).toEqual([1, 1, 6]);
});
