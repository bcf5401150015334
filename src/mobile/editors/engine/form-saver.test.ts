/*
 * Runs the save path of `FormSaver` against a demo store, with screens painted by the fixture and
 * presses made through its `save`. Two dangers are tried: a colleague changes the record after the
 * form was painted, and a write succeeds but its answer never arrives. For the second, an
 * operation on `data` is replaced before the press, so the order is paint, sabotage, press, press
 * again. What counts in the end is mostly the stored record read from `core`, not only the
 * message.
 */
import { expect, test } from 'vitest';
import { type EditorCentre, editorsOf } from '../../../../test/fixtures/phone-editors';
import type { OperationName, Params } from '../../../runtime/phone';
import type { ScreenName } from '../../../runtime/phone-screens';
import type { EditorKind } from '../editor';

type Entries = Readonly<Record<string, string | File>>;
type Place = readonly [screen: ScreenName, params: Params];
/**
 * The collection, the id and the data of a direct write, which goes past the forms as a
 * colleague's would. `Stored[0]` is used further down for the collection alone.
 */
type Stored = Parameters<EditorCentre['core']['write']>;

const learner = { classId: 'WAY-01', studentUid: 'demo-hv-a' };
/**
 * Each call makes a new `File`. The saver compares files by identity, so two calls with one name
 * still give two different files.
 */
const pdf = (name: string) => new File(['%PDF'], name, { type: 'application/pdf' });

/**
 * An administrator's office with a record for each editor that needs an existing one. The tests
 * call it for themselves, because they write into its store.
 */
async function centre() {
  const office = await editorsOf('demo-admin');
  const { core } = office;
  core.write('grades', 'a-letter_demo-hv-a', {
    ...{ ...learner, assignmentId: 'a-letter', version: 2 },
    ...{ score: 5, comment: 'Khá', status: 'draft' },
  });
  core.write('progressReports', 'r1', {
    ...learner,
    periodKey: '2026-09',
    strengths: 'Chăm',
    suggest: 'Đọc',
  });
  core.write('certificates', 'c1', { ...learner, title: 'Giải', note: 'Cũ', status: 'draft', issuedAtMs: 0 });
  core.write('siteContent', 'w1', { title: 'Tin', kind: 'notice', body: 'Cũ', status: 'draft' });
  core.write('assignments', 'a-letter', { instructions: 'Viết 80 từ' });
  return office;
}

// `change` is the colleague's write, and `stored` must hold both it and the typed entries. Values
// appear there as the record keeps them: an `end` of '20:00' becomes `endMin` 1200, which is 20 ×
// 60.
test.each<[EditorKind, Place, change: Stored, typed: Entries, theirs: Entries, stored: object]>([
  [
    'journal',
    ['journal', { id: 's-past' }],
    ['sessionLogs', 'WAY-01_1', { homework: 'Bài 9' }],
    { taught: 'Hội thoại' },
    { taught: 'Ôn tập' },
    { taught: 'Hội thoại', homework: 'Bài 9' },
  ],
  [
    'grading',
    ['grading', { id: 'a-letter', studentUid: 'demo-hv-a' }],
    ['grades', 'a-letter_demo-hv-a', { score: 9, status: 'published' }],
    { comment: 'Tốt' },
    { comment: 'Được' },
    { score: 9, comment: 'Tốt', status: 'published' },
  ],
  [
    'classEdit',
    ['classEdit', { id: 'WAY-01' }],
    ['classes', 'WAY-01', { sched: 'T7' }],
    { capacity: '9' },
    { capacity: '8' },
    { sched: 'T7', capacity: 9 },
  ],
  [
    'sessionEdit',
    ['sessionEdit', { id: 's-next' }],
    ['sessions', 's-next', { date: '2026-10-02' }],
    { end: '20:00', reason: 'Học thêm' },
    { end: '20:30' },
    { date: '2026-10-02', endMin: 1200 },
  ],
  [
    'materialEdit',
    ['materialEdit', { id: 'm-greetings' }],
    ['materials', 'm-greetings', { title: 'Chào' }],
    { description: 'Mới' },
    { description: 'Khác' },
    { title: 'Chào', description: 'Mới' },
  ],
  [
    'assignmentEdit',
    ['assignmentEdit', { id: 'a-letter' }],
    ['assignments', 'a-letter', { title: 'Thư' }],
    { maxScore: '20' },
    { maxScore: '15' },
    { title: 'Thư', maxScore: 20 },
  ],
  [
    'reportEdit',
    ['reportEdit', { id: 'r1' }],
    ['progressReports', 'r1', { suggest: 'Nghe', status: 'published' }],
    { strengths: 'Rất chăm' },
    { strengths: 'Khá chăm' },
    { strengths: 'Rất chăm', suggest: 'Nghe', status: 'published' },
  ],
  [
    'personEdit',
    ['personEdit', { uid: 'demo-ph' }],
    ['users', 'demo-ph', { active: false }],
    { name: 'Bà Hà' },
    { name: 'Cô Hà' },
    { name: 'Bà Hà', active: false },
  ],
  [
    'certificateSave',
    ['certificateEdit', { id: 'c1' }],
    ['certificates', 'c1', { note: 'Mới' }],
    { title: 'Giải nhất' },
    { title: 'Giải nhì' },
    { title: 'Giải nhất', note: 'Mới' },
  ],
  [
    'siteContent',
    ['content', { id: 'w1' }],
    ['siteContent', 'w1', { status: 'published' }],
    { body: 'Mới' },
    { body: 'Khác' },
    { body: 'Mới', status: 'published' },
  ],
])(
  '%s stores what its screen shows: what a colleague has changed is told first',
  async (kind, place, [collection, id, change], typed, theirs, stored) => {
    const { paint, core } = await centre();
    // Both phones are painted before the colleague writes, so each of them shows an outdated
    // record.
    const [first, second] = [await paint(...place), await paint(...place)];
    core.write(collection, id, change);
    // The first phone types over the same fields with `theirs`. Once saved, it is itself the
    // colleague whose change the second phone has not seen.
    for (const [phone, entries] of [
      [first, { ...typed, ...theirs }],
      [second, typed],
    ] as const) {
      // Taken anew for each phone, as the second one starts from what the first has stored.
      const before = core.doc(collection, id);
      // The refusal comes from comparing the repainted form with the one shown, before an
      // operation is attempted, so the record must be untouched.
      await expect(phone.save(kind, entries)).rejects.toThrow('người khác đã đổi nội dung này');
      expect(core.doc(collection, id)).toEqual(before);
      // The same entries pass now, because the refusal has already put the newer values on the
      // screen.
      await phone.save(kind, entries);
      // Fields that nobody typed in took the colleague's values with the new paint. Were the old
      // ones sent, this save would undo the change.
      expect(core.doc(collection, id)).toMatchObject(change);
    }
    // The second phone pressed last and had been told, so its entries replace those of the first.
    expect(core.doc(collection, id)).toMatchObject(stored);
  },
);

/** The operation works, and its answer is lost once. Like the shared demo's server it knows a repeated write again. */
function loseAnswer(data: object, operation: OperationName): void {
  const work = Reflect.get(data, operation);
  const answers = new Map<string, unknown>();
  Reflect.set(data, operation, async (...given: unknown[]) => {
    // The arguments identify a write. A corrected text gives another key and is carried out as a
    // write of its own.
    const key = JSON.stringify(given);
    if (answers.has(key)) return answers.get(key);
    // Awaited before the error is thrown, so the record does stand when the answer gets lost. If
    // the operation itself fails, nothing is remembered and its own error passes through.
    answers.set(key, await Reflect.apply(work, data, given));
    // The size is 1 at this point only after the first write that worked. A repeat has returned
    // above, and a second distinct write makes it 2.
    if (answers.size === 1) throw new TypeError('Failed to fetch');
    return answers.get(key);
  });
}

// `corrected` is laid over `sent` for the second press. The places have no record id, so the first
// press creates the record and the second must find it.
test.each<[EditorKind, OperationName, Place, sent: Entries, corrected: Entries, Stored[0], stored: object]>([
  [
    'classEdit',
    'createClass',
    ['classEdit', {}],
    { code: 'WAY-09', programName: 'Way', programId: 'P16', capacity: '8' },
    { capacity: '9' },
    'classes',
    { code: 'WAY-09', capacity: 9 },
  ],
  [
    'materialEdit',
    'saveMaterial',
    ['materialEdit', { classId: 'WAY-01' }],
    { title: 'Phieu', file: pdf('a.pdf') },
    { title: 'Phiếu' },
    'materials',
    { title: 'Phiếu', fileName: 'a.pdf' },
  ],
  [
    'assignmentEdit',
    'saveAssignment',
    ['assignmentEdit', { classId: 'WAY-01' }],
    { title: 'Thu', instructions: 'Viết' },
    { title: 'Thư' },
    'assignments',
    { title: 'Thư', instructions: 'Viết' },
  ],
  [
    'reportEdit',
    'saveReport',
    ['reportEdit', learner],
    { strengths: 'Cham' },
    { strengths: 'Chăm' },
    'progressReports',
    { strengths: 'Chăm' },
  ],
  [
    'certificateSave',
    'certSave',
    ['certificateEdit', learner],
    { title: 'Giai' },
    { title: 'Giải nhì' },
    'certificates',
    { title: 'Giải nhì' },
  ],
  [
    'siteContent',
    'saveSiteContent',
    ['content', { new: true }],
    { title: 'Nghi', body: 'Một tuần' },
    { title: 'Nghỉ' },
    'siteContent',
    { title: 'Nghỉ', body: 'Một tuần' },
  ],
])(
  '%s: when the answer was lost, a corrected text is stored in the record that stands',
  async (kind, operation, place, sent, corrected, collection, stored) => {
    const { paint, core, data } = await centre();
    const ids = () => core.store.entries(collection).map(([id]) => id);
    const before = ids();
    const { save } = await paint(...place);
    loseAnswer(data, operation);
    await expect(save(kind, sent)).rejects.toThrow('chưa rõ đã lưu hay chưa');
    // The saver first repeats the lost press with its old values, learns the id of the record from
    // that, and then stores the correction as an edit of it.
    await save(kind, { ...sent, ...corrected });
    // Ids with a slash are records kept below another one, such as 'c1/private/meta', and do not
    // count as made by the form.
    const made = ids().filter((id) => !before.includes(id) && !id.includes('/'));
    // The array has to match in length too, so a duplicate made by the second press would fail
    // here.
    expect(made.map((id) => core.doc(collection, id))).toMatchObject([stored]);
  },
);

// After a lost `certAttach` a.pdf is already version 1, so b.pdf becomes version 2. After a lost
// `certUpload` nothing was attached yet, and b.pdf is version 1.
test('a certificate takes another file after a lost answer, and the same one only once', async () => {
  for (const [operation, second, stored] of [
    ['certAttach', 'a.pdf', { fileVersion: 1, fileName: 'a.pdf' }],
    ['certAttach', 'b.pdf', { fileVersion: 2, fileName: 'b.pdf' }],
    ['certUpload', 'b.pdf', { fileVersion: 1, fileName: 'b.pdf' }],
  ] as const) {
    const { paint, core, data } = await centre();
    const { save } = await paint('certificateEdit', { id: 'c1' });
    const first = pdf('a.pdf');
    loseAnswer(data, operation);
    await expect(save('certificateFile', { file: first })).rejects.toThrow();
    // The very same object has to be passed for the press to count as a repeat.
    await save('certificateFile', { file: second === first.name ? first : pdf(second) });
    expect(core.doc('certificates', 'c1')).toMatchObject(stored);
  }
});

test('a revocation whose answer was lost keeps its reason, and says so', async () => {
  const { paint, core, data } = await centre();
  core.write('certificates', 'c1', { status: 'published' });
  const { save } = await paint('certificateEdit', { id: 'c1' });
  loseAnswer(data, 'certRevoke');
  await expect(save('certificateRevoke', { reason: 'Nhầm' })).rejects.toThrow('chưa rõ đã lưu hay chưa');
  // A revocation happens once. The second press only confirms the first, and the note tells that
  // the new reason was not taken.
  expect(await save('certificateRevoke', { reason: 'Cấp nhầm' })).toMatch('Lý do vẫn như ở lần bấm trước.');
  expect(core.doc('certificates', 'c1/private/meta')).toMatchObject({ revokeReason: 'Nhầm' });
});

test('a make-up whose answer was lost moves to the corrected day', async () => {
  const { paint, core, data } = await centre();
  core.write('sessions', 's-next', { status: 'cancelled' });
  const { save } = await paint('sessionEdit', { id: 's-next', mode: 'makeup' });
  loseAnswer(data, 'sessionMakeup');
  const makeup = { date: '2099-01-05', reason: 'Bù bão' };
  await expect(save('sessionEdit', makeup)).rejects.toThrow('chưa rõ đã lưu hay chưa');
  // The form still shows the cancelled session, so the correction has to be directed to the
  // make-up that the lost press created.
  await save('sessionEdit', { ...makeup, date: '2099-01-06' });
  const made = core.store.entries('sessions').filter(([, session]) => session.makeupOf === 's-next');
  // Exactly one make-up may exist, whatever its id. A second one with the old date would break the
  // match.
  expect(made).toMatchObject([[expect.anything(), { date: '2099-01-06' }]]);
});

test('work handed in again after a lost answer keeps its file', async () => {
  const { paint, core, data } = await editorsOf('demo-hv-a');
  const { save } = await paint('submission', { id: 'a-letter' });
  loseAnswer(data, 'submitWork');
  const file = new File(['Hi'], 'thu.txt', { type: 'text/plain' });
  await expect(save('submission', { text: 'Der Lan', file })).rejects.toThrow('chưa rõ đã lưu hay chưa');
  // The text differs, so this is a new version, but the file is the same object as before and must
  // still be on the record afterwards.
  expect(await save('submission', { text: 'Dear Lan,', file })).toBe('Đã nộp phiên bản 4.');
  expect(core.doc('submissions', 'a-letter_demo-hv-a')).toMatchObject({
    text: 'Dear Lan,',
    fileName: 'thu.txt',
  });
});

test('another learner after a lost answer is enrolled only when the button is pressed once more', async () => {
  const { paint, core, data } = await centre();
  // Leaves room for both learners, so that a full class cannot be what keeps the second one out.
  core.write('classes', 'WAY-01', { capacity: 9 });
  core.write('users', 'hv-moi', { name: 'Mới', role: 'hv', active: true });
  const { save } = await paint('enrollment', { id: 'WAY-01' });
  loseAnswer(data, 'enrollStudent');
  await expect(save('enrollment', { uid: 'hv-chi' })).rejects.toThrow('chưa rõ đã lưu hay chưa');
  // An enrolment adds a row and cannot be edited into another. The press therefore settles hv-chi,
  // stores nothing for hv-moi and says so.
  await expect(save('enrollment', { uid: 'hv-moi' })).rejects.toThrow('Lần bấm trước đã lưu xong');
  const learners = async () => (await data.roster('WAY-01')).current.map(({ uid }) => uid);
  expect(await learners()).toContain('hv-chi');
  expect(await learners()).not.toContain('hv-moi');
  // Nothing is unsettled any more, so this press is an ordinary save.
  await save('enrollment', { uid: 'hv-moi' });
  expect(await learners()).toContain('hv-moi');
});

test('a withdrawal whose answer was lost is confirmed by the next press', async () => {
  const { paint, data } = await centre();
  const { save } = await paint('enrollment', { id: 'WAY-01' });
  loseAnswer(data, 'unenrollStudent');
  await expect(save('unenroll', { confirmed: 'yes' })).rejects.toThrow('chưa rõ đã lưu hay chưa');
  // With unchanged entries the answer to the repeated write is returned as the result of this
  // press.
  expect(await save('unenroll', { confirmed: 'yes' })).toBe('Đã kết thúc ghi danh.');
});

test('a write that was never stored is made anew, from the newest records, a few times', async () => {
  const { paint, core, data } = await centre();
  const { updateClass } = data;
  // `press` tries again only for this code; other errors go straight to the caller.
  const conflict = Object.assign(new Error('Demo vừa được thay đổi.'), { code: 'shared-conflict' });
  const answers = [new TypeError('Failed to fetch'), conflict, conflict];
  let isEdited = true;
  data.updateClass = async (input) => {
    const failure = answers.shift();
    // Runs after the `shift`, so the calls write T2, T1, T0 and T0 again. The number tells which
    // call a refusal has seen.
    if (isEdited) core.write('classes', 'WAY-01', { sched: `T${answers.length}` });
    if (failure) throw failure;
    return updateClass(input);
  };
  const { save } = await paint('classEdit', { id: 'WAY-01' });
  await expect(save('classEdit', { capacity: '8' })).rejects.toMatchObject({ code: 'unconfirmed' });
  // The repeat of the lost write meets a conflict, so it was never stored. The fresh save then
  // repaints, finds T1 and refuses before calling the operation.
  await expect(save('classEdit', { capacity: '9' })).rejects.toThrow('• sched: “T1”');
  // Here the third call conflicts and leaves T0. The automatic second try repaints and has to show
  // that change instead of writing over it.
  await expect(save('classEdit', { capacity: '9' })).rejects.toThrow('• sched: “T0”');
  await save('classEdit', { capacity: '9' });
  expect(core.doc('classes', 'WAY-01')).toMatchObject({ capacity: 9, sched: 'T0' });

  isEdited = false;
  // Three conflicts use up the three tries. Without edits in between no refusal interrupts them,
  // and the last conflict itself comes out.
  answers.push(conflict, conflict, conflict);
  const later = await paint('classEdit', { id: 'WAY-01' });
  await expect(later.save('classEdit', { capacity: '10' })).rejects.toBe(conflict);
});
