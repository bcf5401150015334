import { isUnsure } from '../../common/outcome';
import { text, trimmed } from '../../common/text';
import { UNREADABLE_FILE } from '../../common/upload';
import type { DataOperations, SubmitAnswer } from '../../provider/contract';
import type { Submission } from '../../records';
import { bytesEqual } from '../../rules/coursework/work-files';

/** What the runner uses of the portal page. */
export interface SubmitPage {
  readonly state: {
    readonly modal: string;
    readonly subBusy: boolean;
    readonly lmsClassId: string;
  };
  /** From the press on the send button until its answer. Set before the state, which may be patched late. */
  _subLock?: boolean;
  /** Rises with each hand-in, and when the page no longer wants the answer. */
  _subReq?: number;
  liveAuth(): { readonly user?: { readonly role?: string } | null } | null | undefined;
  setState(patch: { subBusy?: boolean; subNotice?: string }, after?: () => void): void;
  closeModal(force: 'done'): void;
  loadClassWork(classId: string): unknown;
}

export type SubmitOutcome =
  | { readonly action: 'blocked' | 'deny' | 'offline' }
  | { readonly action: 'pending'; readonly assignmentId: string; readonly req: number };

/** What the learner hands in. */
type Work = Readonly<Record<'assignmentId' | 'classId' | 'text', string>>;

/** The first line whose pattern is found in the error's code or message. */
const NOTICES: readonly (readonly [RegExp, string])[] = [
  [/work-file-kept|đã được lưu/i, 'Tệp của lần nộp này đã được lưu — thử nộp lại'],
  [
    /storage\/unauthorized/i,
    'Chưa tải được tệp đính kèm. Nội dung vừa nhập vẫn được giữ. Liên hệ giáo viên hoặc quản trị để kiểm tra quyền tải tệp.',
  ],
  [/permission|denied/i, 'Lớp này không còn cho nộp bài. Liên hệ giáo viên nếu cần nộp bù.'],
  [
    /network|fetch|unavailable|timeout/i,
    'Mất kết nối nên chưa rõ bài đã nộp hay chưa. Kiểm tra mạng rồi bấm nộp lại — hệ thống không tạo bài trùng.',
  ],
];

export function learnerSubmitNotice(raw: unknown): string {
  const found = NOTICES.find(([pattern]) => pattern.test(text(raw)));
  return found ? found[1] : 'Chưa nộp được. Thử lại sau ít phút, nội dung vừa nhập vẫn được giữ.';
}

export function learnerSubmitBlocksClose(
  state: { readonly subBusy?: boolean } | null | undefined,
  force?: unknown,
  app?: { readonly _subLock?: boolean } | null,
): boolean {
  return force !== 'done' && Boolean(app?._subLock || state?.subBusy);
}

/** Sends what stands in the submit dialog. Never throws; every refusal becomes a notice in the dialog. */
export function runLearnerSubmit(app: SubmitPage | null | undefined): SubmitOutcome {
  if (!app || app._subLock || app.state.subBusy) return { action: 'blocked' };
  const role = app.liveAuth()?.user?.role;
  const isAllowed = globalThis.OELmsView?.canSubmitWork(role) ?? role === 'hv';
  if (!isAllowed) {
    app.setState({ subNotice: 'Chỉ học viên nộp bài của mình. Cổng này không nộp thay.' });
    return { action: 'deny' };
  }
  const { modal, lmsClassId: classId } = app.state;
  const assignmentId = modal.startsWith('submit:') ? modal.slice('submit:'.length) : '';
  const data = globalThis.OEAuth?.data;
  if (!data?.submitWork || !assignmentId) {
    app.setState({ subNotice: 'Chưa nối được cổng.' });
    return { action: 'offline' };
  }
  const work = { assignmentId, classId, text: textArea()?.value ?? '' };
  const file = fileInput()?.files?.[0] ?? null;
  const req = (app._subReq ?? 0) + 1;
  app._subReq = req;
  app._subLock = true;
  app.setState({ subBusy: true, subNotice: '' }, () => paintLearnerSubmit(work.text, file));
  void deliver(app, data, work, file, () => app._subReq === req);
  return { action: 'pending', assignmentId, req };
}

async function deliver(
  app: SubmitPage,
  data: DataOperations,
  work: Work,
  file: File | null,
  isCurrent: () => boolean,
): Promise<void> {
  let answer: SubmitAnswer;
  try {
    answer = await handIn(data, work, file, isCurrent);
  } catch (error) {
    app._subLock = false;
    if (isCurrent()) showFailure(app, error, work, file);
    return;
  }
  app._subLock = false;
  if (!isCurrent()) return;
  app.setState({ subBusy: false, subNotice: successNotice(answer) });
  app.closeModal('done');
  app.loadClassWork(work.classId);
}

function showFailure(app: SubmitPage, error: unknown, work: Work, file: File | null): void {
  const reason = typeof error === 'object' && error !== null ? error : {};
  const raw = text(Reflect.get(reason, 'code')) || text(Reflect.get(reason, 'message'));
  if (raw) console.warn('[nộp bài]', raw);
  // Trying again later is no help with an empty hand-in, or a file that is unreadable or of the wrong size or kind.
  const isLost = isUnsure(error);
  const notice = raw === UNREADABLE_FILE ? raw : learnerSubmitNotice(isLost ? 'unavailable' : raw);
  const subNotice = globalThis.OEAssignOps?.checkSubmission(work, file) ?? notice;
  app.setState({ subBusy: false, subNotice }, () => paintLearnerSubmit(work.text, file));
  // Whoever closes the dialog now sees in the list what became of it.
  if (isLost) app.loadClassWork(work.classId);
}

function successNotice({ reused, version }: SubmitAnswer): string {
  return reused
    ? `Đã ghi nhận bản ${text(version)}. Cùng lần nộp — không tạo bản mới.`
    : `Đã nộp bản ${text(version)}. Nộp lại sẽ ghi bản mới, không tạo bài trùng.`;
}

/**
 * After a lost answer the learner may have changed the text or the file before sending again. The provider then
 * only recognises the attempt and keeps the first content, so the change is sent once more: the attempt counts as
 * confirmed by now, and a new one begins.
 */
async function handIn(
  data: DataOperations,
  work: Work,
  file: File | null,
  isCurrent: () => boolean,
): Promise<SubmitAnswer> {
  const answer = await data.submitWork(work, file);
  if (!answer.reused || (await isStored(data, answer, work, file)) || !isCurrent()) return answer;
  return data.submitWork(work, file);
}

/** When the stored work can't be read, a second version of the same work does less harm than a lost one. */
async function isStored(
  data: DataOperations,
  answer: SubmitAnswer,
  work: Work,
  file: File | null,
): Promise<boolean> {
  try {
    const { assignmentId, classId } = work;
    const rows = await data.listSubmissions({ assignmentId, classId });
    const stored = rows.find((row) => row.id === answer.id);
    if (!stored || text(stored.text) !== trimmed(work.text)) return false;
    if (!file || !stored.storagePath) return !file && !stored.storagePath;
    return (
      stored.fileName === file.name && stored.fileSize === file.size && (await holds(data, stored, file))
    );
  } catch {
    return false;
  }
}

async function holds(data: DataOperations, stored: Partial<Submission>, file: File): Promise<boolean> {
  const { href } = await data.openSubmissionFile({ ...stored });
  try {
    const response = await fetch(href);
    return bytesEqual(await response.arrayBuffer(), await file.arrayBuffer());
  } finally {
    globalThis.OEAuth?.revokeOpenBlob(href);
  }
}

/** The dialog's inputs are not bound to the page's state: a render empties them. */
function paintLearnerSubmit(typed: string, file: File | null): void {
  const area = textArea();
  if (area && area.value !== typed) area.value = typed;
  const input = fileInput();
  if (!input || !file || isSameFile(input.files?.[0], file)) return;
  try {
    const chosen = new DataTransfer();
    chosen.items.add(file);
    input.files = chosen.files;
  } catch {
    // Some web views don't let a page choose files; the hand-in under way has its file already.
  }
}

function isSameFile(held: File | undefined, file: File): boolean {
  if (!held) return false;
  return held.name === file.name && held.size === file.size && held.lastModified === file.lastModified;
}

function textArea(): HTMLTextAreaElement | null {
  const element = document.getElementById('oe-sub-text');
  return element instanceof HTMLTextAreaElement ? element : null;
}

function fileInput(): HTMLInputElement | null {
  const element = document.getElementById('oe-sub-file');
  return element instanceof HTMLInputElement ? element : null;
}
