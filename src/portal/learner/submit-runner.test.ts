/*
 * Runs the hand-in of the submit dialog against a fake page and a mocked provider, so neither a
 * browser nor a server is needed. A test fills the fake inputs, calls runLearnerSubmit and, where
 * a hand-in gets under way, waits for the lock to open again. Whatever the page is told lands in
 * one shared list, so the order of patches, closing and reloading is compared as a whole. Inputs,
 * list and page are shared variables that must be rebuilt before each test.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  learnerSubmitBlocksClose,
  learnerSubmitNotice,
  runLearnerSubmit,
  type SubmitPage,
} from './submit-runner';

/**
 * The runner accepts an element only after an instanceof check, so the fakes are classes that can
 * take the place of the global element types.
 */
class TextArea {
  value = '';
}
class Input {
  files: readonly File[] = [];
}
/**
 * A file is put back into the input through a DataTransfer, so what is added to items has to turn
 * up in files.
 */
class Transfer {
  files: File[] = [];
  items = { add: (file: File) => this.files.push(file) };
}

/**
 * The opened file is a data URL, which the runner can fetch without a network. Its content is the
 * two bytes "cu".
 */
const provider = {
  submitWork: vi.fn(),
  listSubmissions: vi.fn(),
  openSubmissionFile: vi.fn(async () => ({ href: 'data:text/plain,cu' })),
};
let area: TextArea;
let input: Input;
/** What the page was told, in order. */
let told: unknown[];
let page: SubmitPage;

beforeEach(() => {
  area = new TextArea();
  input = new Input();
  told = [];
  page = {
    state: { modal: 'submit:a1', subBusy: false, lmsClassId: 'KA01' },
    // Where no OELmsView is present, the runner itself compares this role with 'hv'.
    liveAuth: () => ({ user: { role: 'hv' } }),
    // A render empties the inputs; the state itself arrives late, so that the runner can't lean on it.
    setState: (patch, after) => {
      told.push(patch);
      // Emptied before the callback runs: text or file found in the inputs afterwards can only
      // have been put back by that callback.
      area.value = '';
      input.files = [];
      after?.();
    },
    closeModal: (force) => told.push(`close ${force}`),
    loadClassWork: (classId) => told.push(`load ${classId}`),
  };
  vi.stubGlobal('HTMLTextAreaElement', TextArea);
  vi.stubGlobal('HTMLInputElement', Input);
  vi.stubGlobal('DataTransfer', Transfer);
  vi.stubGlobal('document', { getElementById: (id: string) => (id === 'oe-sub-text' ? area : input) });
  vi.stubGlobal('OEAuth', { data: provider, revokeOpenBlob: vi.fn() });
  vi.spyOn(console, 'warn').mockImplementation(() => undefined);
});

afterEach(() => {
  vi.unstubAllGlobals();
  vi.resetAllMocks();
});

/**
 * The runner opens the lock and then patches, closes and reloads without another await, so whoever
 * sees the open lock from outside finds the list complete.
 */
const answered = () => vi.waitFor(() => expect(page._subLock).toBe(false));
const busy = { subBusy: true, subNotice: '' };
const done = (subNotice: string) => [busy, { subBusy: false, subNotice }, 'close done', 'load KA01'];

test('a hand-in: sent once, then the dialog closes and the work is loaded again', async () => {
  provider.submitWork.mockResolvedValue({ id: 'a1_hv1', version: 2 });
  area.value = ' Bài làm ';
  expect(runLearnerSubmit(page)).toEqual({ action: 'pending', assignmentId: 'a1', req: 1 });
  // State still says subBusy false here, because the fake page never merges a patch. The lock
  // alone must stop the second press.
  expect(runLearnerSubmit(page)).toEqual({ action: 'blocked' });
  expect(learnerSubmitBlocksClose(page.state, false, page)).toBe(true);
  expect(learnerSubmitBlocksClose(page.state, 'done', page)).toBe(false);
  await answered();
  // The text goes out with its outer spaces; trimming happens only when it is compared with stored
  // work.
  expect(provider.submitWork.mock.calls).toEqual([
    [{ assignmentId: 'a1', classId: 'KA01', text: ' Bài làm ' }, null],
  ]);
  expect(told).toEqual(done('Đã nộp bản 2. Nộp lại sẽ ghi bản mới, không tạo bài trùng.'));
});

test('a failed hand-in leaves text and file in the dialog', async () => {
  provider.submitWork.mockRejectedValue(Object.assign(new Error('x'), { code: 'functions/internal' }));
  const file = new File(['x'], 'bai.txt');
  area.value = 'Bài làm';
  input.files = [file];
  runLearnerSubmit(page);
  // Checked before the answer, for the render of the busy patch, and again after it, for the
  // render of the failure patch.
  expect([area.value, input.files]).toEqual(['Bài làm', [file]]);
  await answered();
  const lost = { subBusy: false, subNotice: learnerSubmitNotice('unavailable') };
  expect(told).toEqual([busy, lost, 'load KA01']);
  expect([area.value, input.files]).toEqual(['Bài làm', [file]]);
});

test('a file that can no longer be read is to be chosen again, which waiting would not mend', async () => {
  const subNotice = 'Không đọc đủ byte của tệp. Chọn lại tệp rồi thử lại.';
  provider.submitWork.mockRejectedValue(new Error(subNotice));
  runLearnerSubmit(page);
  await answered();
  // The message is shown as it stands and the class work isn't loaded again, unlike after a lost
  // answer.
  expect(told).toEqual([busy, { subBusy: false, subNotice }]);
});

test('an answer that the page no longer wants only opens the lock', async () => {
  provider.submitWork.mockResolvedValue({ id: 'a1_hv1', version: 1 });
  runLearnerSubmit(page);
  // Raising the number makes the request that is under way outdated, so its answer may neither
  // patch, close nor load.
  page._subReq = 2;
  await answered();
  expect(told).toEqual([busy]);
});

const first = { id: 'a1_hv1', version: 1, text: 'Bài làm', storagePath: '' };
/**
 * The size is that of both "cu" and "mo", so name and size can't tell these files apart and the
 * bytes have to be compared.
 */
const withFile = { ...first, storagePath: 'work/x', fileName: 'bai.txt', fileSize: 2 };
// The last column is the number of submitWork calls, which is also the version that the final
// notice names.
test.each([
  ['the same text', first, null, 1],
  ['an edited text', { ...first, text: 'Bản nháp' }, null, 2],
  ['the same file', withFile, new File(['cu'], 'bai.txt'), 1],
  ['an edited file of the same size', withFile, new File(['mo'], 'bai.txt'), 2],
  ['a file added', first, new File(['cu'], 'bai.txt'), 2],
  ['the file taken out', withFile, null, 2],
])('sending again after a lost answer: %s', async (_, stored, file, version) => {
  // An answer marked as reused makes the runner compare the stored work with the dialog. The
  // second answer is used only if they differ.
  provider.submitWork.mockResolvedValueOnce({ id: 'a1_hv1', version: 1, reused: true });
  provider.submitWork.mockResolvedValueOnce({ id: 'a1_hv1', version: 2, reused: false });
  provider.listSubmissions.mockResolvedValue([stored]);
  provider.openSubmissionFile.mockResolvedValue({ href: 'data:text/plain,cu' });
  // The space at the end is trimmed before the comparison, so it doesn't count as an edit.
  area.value = 'Bài làm ';
  input.files = file ? [file] : [];
  runLearnerSubmit(page);
  await answered();
  expect(provider.submitWork).toHaveBeenCalledTimes(version);
  expect(told).toEqual(
    done(
      version === 1
        ? 'Đã ghi nhận bản 1. Cùng lần nộp — không tạo bản mới.'
        : 'Đã nộp bản 2. Nộp lại sẽ ghi bản mới, không tạo bài trùng.',
    ),
  );
});

test('only learners hand in, and only with a provider', () => {
  const asAdmin = { ...page, liveAuth: () => ({ user: { role: 'admin' } }) };
  expect(runLearnerSubmit(asAdmin)).toEqual({ action: 'deny' });
  // The role is checked before the provider, so this case needs the learner's page to get as far
  // as 'offline'.
  vi.stubGlobal('OEAuth', undefined);
  expect(runLearnerSubmit(page)).toEqual({ action: 'offline' });
  expect(told).toEqual([
    { subNotice: 'Chỉ học viên nộp bài của mình. Cổng này không nộp thay.' },
    { subNotice: 'Chưa nối được cổng.' },
  ]);
  expect(provider.submitWork).not.toHaveBeenCalled();
});

// The first matching pattern wins: 'storage/unauthorized: permission' also fits the later
// permission pattern, yet must give the text about the attachment. Upper case matches too.
test.each([
  ['WORK-FILE-KEPT', 'Tệp của lần nộp này đã được lưu'],
  ['storage/unauthorized: permission', 'Chưa tải được tệp đính kèm.'],
  ['permission-denied', 'Lớp này không còn cho nộp bài.'],
  ['Failed to fetch', 'Mất kết nối'],
  ['stale', 'Chưa nộp được.'],
  [undefined, 'Chưa nộp được.'],
])('the notice for %s', (raw, start) => {
  expect(learnerSubmitNotice(raw)).toContain(start);
});
