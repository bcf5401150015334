/** The class's assignments, and the form that writes one. The server makes a draft; publishing is a step of its own. */

import { Editing } from '../../../common/editing';
import { isUnsure } from '../../../common/outcome';
import { filled } from '../../../common/record';
import { text } from '../../../common/text';
import { dotted } from '../../../common/words';
import type { DataOperations, ListedAssignment } from '../../../provider/contract';
import type { Assignment } from '../../../records';
import type { Question } from '../../frame/dialog/dialog';
import { form } from '../../kit/form';
import { reasonOf } from '../../kit/load';
import { type Notice, notice } from '../../kit/notice';
import { forgetAttempt, isRunning, save } from '../../kit/save';
import { saveRecord } from '../../kit/save-record';
import type { Dialogs, Pages, Portal } from '../../portal';
import { showsSamples } from '../class-context';
import { deviceTime } from './wording';

interface State {
  /** Empty for a new one. */
  readonly asgEditId: Assignment['id'];
  readonly asgNotice: Notice | null;
  /** Also while a grade is saved. */
  readonly asgBusy: boolean;
}

export const state: State = { asgEditId: '', asgNotice: null, asgBusy: false };

export const pages: Pages = ['gvClass'];

export const dialogs: Dialogs<'asg'> = {
  asg: {
    title: 'Giao bài',
    lead: 'Tiêu đề, hướng dẫn, hạn nộp và thang điểm. Lưu nháp trước khi phát hành.',
    size: 'm',
    kicker: 'Giảng dạy',
  },
};

const beforeNewAssignment: Question = {
  title: 'Bỏ bài đang soạn?',
  text: 'Bài giao đang soạn có thay đổi chưa lưu. Làm bài mới sẽ xóa các thay đổi này.',
  keep: 'Tiếp tục sửa',
  discard: 'Bỏ và soạn bài mới',
  // Calls `clearAsgNow` and not `clearAsg`, which would find the typed input still there and ask
  // the same question again.
  agreed: (page) => page.clearAsgNow(),
};

const assignmentForm = form({
  title: 'oe-asg-title',
  instructions: 'oe-asg-instructions',
  sessionNo: 'oe-asg-session',
  dueAt: 'oe-asg-due',
  maxScore: 'oe-asg-max',
  rubric: 'oe-asg-rubric',
  materialId: 'oe-asg-material',
});

/**
 * Serves both to fill the form and as the stored side of a comparison. Both sides thus share the
 * defaults: an assignment stored without a maximum score shows 10 and is compared as 10, so an
 * untouched field isn't taken for a change.
 */
const shownIn = (row?: ListedAssignment) => ({
  ...row,
  dueAt: deviceTime(row?.dueAtMs),
  maxScore: row?.maxScore ?? 10,
});

/** Whether the class reads what is saved. */
const standing = new Editing<Pick<Assignment, 'status'>>((_, { status }) => ({
  label: 'Trạng thái',
  stored: status === 'published' ? 'đã phát hành' : 'nháp',
}));

/** As it stands now. What a colleague has attached is a choice of the form before that is compared with it. */
async function readAssignment(
  page: Portal,
  data: DataOperations,
  classId: Portal['state']['gvClass'],
  id: Assignment['id'],
): Promise<ListedAssignment | null> {
  const fbAssignments = await data.listAssignments({ classId });
  const stored = fbAssignments.find((row) => row.id === id) ?? null;
  const attached = stored?.materialId;
  if (attached && !page.state.fbMaterials?.some((row) => row.id === attached))
    await page.loadMaterials(classId);
  // Waits until the page has drawn, because the comparison reads the form's fields and the
  // attached material must be among the choices by then. If the teacher has moved to another class
  // meanwhile, that class's list is left alone.
  await new Promise<void>((drawn) =>
    page.setState(({ gvClass }) => (gvClass === classId ? { fbAssignments } : null), drawn),
  );
  return stored;
}

/** Of a press that leaves the assignment with this status; without one it stays as it is. */
function changesOf(
  typed: ReturnType<typeof assignmentForm.read>,
  stored: ListedAssignment | null,
  status?: Assignment['status'],
) {
  // The fields and the status are compared apart. Without a status the wanted side is empty, so a
  // plain save claims nothing about publication. A stored row that has no status counts as a
  // draft.
  return [
    ...assignmentForm.changes(typed, stored && shownIn(stored)),
    ...standing.changes(status ? { status } : {}, stored && { status: stored.status ?? 'draft' }),
  ];
}

/** A number as it will be stored: 7.555 as 7.56, and the lesson 0 as none. */
function asStored(entered: ReturnType<typeof assignmentForm.read>): typeof entered {
  // A maximum score that the rules can't read is kept as typed and not replaced by an empty value.
  const rules = globalThis.OEAssignOps;
  return {
    ...entered,
    sessionNo: text(rules?.parseSessionNo(entered.sessionNo)),
    maxScore: text(rules?.parseMaxScore(entered.maxScore) ?? entered.maxScore),
  };
}

/**
 * Without a row this sets up a new assignment: empty fields, a maximum score of 10 and the status
 * draft. The status is filled along with the fields, so that later comparisons start from the same
 * row.
 */
function applyAssignmentForm(row?: ListedAssignment): void {
  assignmentForm.fill(shownIn(row));
  standing.fill({ status: row?.status ?? 'draft' });
}

/**
 * The id is set before the dialog opens, since it decides whether a save changes a row or makes a
 * new one. Filling is left to `openModal`, as the fields belong to the dialog.
 */
function openForm(page: Portal, openerId: string, row?: ListedAssignment): void {
  page.setState({ asgEditId: row?.id ?? '', asgNotice: null });
  page.openModal('asg', () => applyAssignmentForm(row), openerId);
}

/** Of the class whose page shows; a late word about another class's is dropped. */
function tellerOf(page: Portal) {
  // The class is noted when the teller is made and compared inside the state update, so the check
  // holds at the moment of writing.
  const classId = page.state.gvClass;
  return (asgNotice: Notice | null) =>
    page.setState(({ gvClass }) => (gvClass === classId ? { asgNotice } : null));
}

const savedNotice = (isPublished: boolean) =>
  isPublished
    ? 'Đã lưu. Bài đã giao nên học viên thấy ngay bản vừa sửa.'
    : 'Đã lưu nháp. Phát hành khi hướng dẫn đã đủ.';

/** Publishing saves first what was typed, so that the class reads what the teacher has in view. */
async function saveForm(page: Portal, publish: boolean): Promise<void> {
  // Id, class, typed values and the sign of typing are taken before anything is awaited, because
  // the teacher can type on or change class while the save runs.
  const { asgEditId, gvClass: classId } = page.state;
  const entered = assignmentForm.read();
  const isTyped = page.hasDialogInput();
  const tell = tellerOf(page);
  // Set by `read` and used by `done` to word the notice; it tells how the assignment stood before
  // this press.
  let wasPublished = false;
  await saveRecord(page, {
    busy: 'asgBusy',
    isPlain: true,
    prefix: 'a',
    id: asgEditId,
    typed: asStored(entered),
    form: {
      changes: (typed, stored: ListedAssignment | null) =>
        changesOf(typed, stored, publish ? 'published' : undefined),
    },
    async read(data, id) {
      const stored = await readAssignment(page, data, classId, id);
      wasPublished = stored?.status === 'published';
      return stored;
    },
    async ask(data, now, attempt) {
      tell(null);
      // A new assignment takes the attempt's `opId` as its id, so saving and publishing name the
      // same row before the page has an id for it.
      const id = attempt.id || attempt.opId;
      // Saving is skipped in one case: publishing an existing assignment with nothing typed. With
      // `publish` true, `isTyped` false and the id a1 this is false, and only the publish call
      // goes out.
      const isSaved = !publish || isTyped || !attempt.id;
      if (isSaved) await data.saveAssignment({ ...now, id, classId });
      let refusal = '';
      if (publish)
        await data.publishAssignment(id, true).catch((error: unknown) => {
          // If the form was saved and publishing was clearly refused, the refusal becomes part of
          // a result, so that `done` can say that the text is saved. If nothing was saved, or the
          // outcome is unsure, the error goes on to `failed`.
          if (!isSaved || isUnsure(error)) throw error;
          refusal = reasonOf(error, notPublished);
        });
      return { id, refusal };
    },
    done({ id, refusal }) {
      // In another class the saved id must not be set, or that class's form would go on to edit
      // this assignment.
      if (page.state.gvClass !== classId) return;
      page.setState({ asgEditId: id });
      assignmentForm.saved();
      // An assignment that was published stays so after a plain save or a refused publish. A draft
      // whose publishing was refused remains a draft.
      standing.fill({ status: wasPublished || (publish && !refusal) ? 'published' : 'draft' });
      // The dialog counts as clean only if its fields still hold what was read at the start of the
      // save. Text typed meanwhile stays unsaved input, and leaving it still asks.
      if (page.state.modal === 'asg' && assignmentForm.holds(entered)) page.markClean();
      if (!publish) tell(notice(savedNotice(wasPublished)));
      else if (refusal) tell(notice(`${wasPublished ? 'Đã lưu' : 'Đã lưu nháp'}. ${refusal}`, 'warn'));
      else tell(notice('Đã giao bài. Học viên lớp mình thấy bài này.'));
    },
    failed: (error) => tell(notice(reasonOf(error, publish ? notPublished : notSaved), 'danger')),
    reread: () => reloadWork(page, classId),
  });
}

const notPublished = 'Không phát hành được.';
const notSaved = 'Không lưu được bài. Thử lại sau ít phút, nếu vẫn lỗi báo quản trị.';

/**
 * Reloads nothing once another class is open, so its coursework isn't replaced by this one's.
 */
function reloadWork(page: Portal, classId: Portal['state']['gvClass']): void {
  if (page.state.gvClass === classId) page.loadClassWork(classId);
}

export const methods = {
  saveAsg(this: Portal): Promise<void> {
    return saveForm(this, false);
  },

  async publishAsg(this: Portal): Promise<void> {
    // `saveForm` could also make and publish in one go; this check is what keeps publishing to
    // assignments that have been saved before.
    if (this.state.asgEditId) await saveForm(this, true);
    else this.setState({ asgNotice: notice('Lưu nháp trước khi phát hành.', 'warn') });
  },

  async unpublishAsg(this: Portal): Promise<void> {
    const { asgEditId: id, gvClass: classId } = this.state;
    if (!id) return;
    const tell = tellerOf(this);
    await save(this, {
      busy: 'asgBusy',
      content: { id, status: 'draft' },
      changes: async (data) =>
        changesOf(assignmentForm.read(), await readAssignment(this, data, classId, id), 'draft'),
      // Only the status is sent. What was typed stays in the form, which is why `done` marks
      // neither the form as saved nor the dialog as clean.
      ask: (data) => {
        tell(null);
        return data.publishAssignment(id, false);
      },
      done: () => {
        standing.fill({ status: 'draft' });
        tell(notice('Đã thu về nháp. Học viên không còn thấy bài mới.'));
      },
      failed: (error) => tell(notice(reasonOf(error, 'Không thu được.'), 'danger')),
      reread: () => reloadWork(this, classId),
    });
  },

  // A running save is checked first: if the form were emptied during it, `done` would put the
  // saved id on the empty form, and the next text would be written over that assignment.
  clearAsg(this: Portal): void {
    if (isRunning(this, 'asgBusy'))
      this.setState({ modalBusyNote: 'Đang lưu — chờ xong rồi mới soạn bài mới.' });
    else if (this.hasDialogInput()) this.askDiscard(beforeNewAssignment);
    else this.clearAsgNow();
  },

  clearAsgNow(this: Portal): void {
    // A new assignment gets its id from the attempt, so the last attempt has to be forgotten
    // before another one is begun.
    forgetAttempt(this, 'asgBusy');
    // The order counts: the id is cleared, then the fields are filled with defaults, and only then
    // is the dialog marked clean, so the defaults don't count as typed input.
    this.setState({ asgEditId: '', asgNotice: null }, () => {
      applyAssignmentForm();
      this.markClean();
      document.getElementById('oe-asg-title')?.focus();
    });
  },
};

export function entered(page: Portal): void {
  page.setState({ asgNotice: null });
}

export function bindings(page: Portal) {
  const { fbAssignments, fbWorkClass, gvClass, modal, asgEditId, asgNotice, asgBusy: busy } = page.state;
  // Coursework of another class counts as not loaded. `held` is then null, which gives no rows and
  // leaves `isEmpty` false; only a loaded list of length 0 is reported as empty.
  const held = fbWorkClass === gvClass ? fbAssignments : null;
  const status = page.workStatus();
  const isGiven = held?.some(({ id, status: now }) => id === asgEditId && now === 'published');
  // The notice shows in one place at a time: in the dialog while it is open, otherwise above the
  // list of the class.
  return {
    classAssignments: {
      ...status,
      loading: status.loading && !showsSamples(page),
      notice: modal === 'asg' ? null : asgNotice,
      isEmpty: held?.length === 0,
      rows: filled(held).map((row) => rowOf(page, row)),
      add: () => openForm(page, 'oe-open-asg'),
    },
    assignmentDialog:
      modal === 'asg'
        ? {
            notice: asgNotice,
            materials: materialChoices(page),
            busy,
            cannotUnpublish: busy || !asgEditId,
            saveLabel: isGiven ? 'Lưu' : 'Lưu nháp',
            clear: () => page.clearAsg(),
            unpublish: () => page.unpublishAsg(),
            save: () => page.saveAsg(),
            publish: () => page.publishAsg(),
          }
        : null,
  };
}

function rowOf(page: Portal, row: ListedAssignment) {
  const { id, title, status, maxScore, dueAtMs, sessionNo } = row;
  return {
    id,
    title: page.matTitle({ title }),
    state: status === 'published' ? 'Đã giao' : 'Nháp',
    tone: status === 'published' ? 'ok' : 'warn',
    meta: dotted(
      maxScore && `Thang ${maxScore}`,
      globalThis.OEAssignOps?.dueLabel(dueAtMs),
      sessionNo && `Buổi ${sessionNo}`,
    ),
    // The row drawn here is what fills the form; the stored assignment is read again when it is
    // saved.
    edit: () => openForm(page, `oe-asg-edit-${id}`, row),
    grade: () => page.openAssignmentSubmissions(id, `oe-asg-grade-${id}`),
  };
}

/** The attached material stays a choice while the list lacks it, or the next save would take it off unasked. */
function materialChoices(page: Portal) {
  const { fbMaterials, fbAssignments, gvClass, asgEditId } = page.state;
  const choices = filled(fbMaterials)
    .filter(({ classId }) => classId === gvClass)
    .map((row) => ({ id: row.id, title: page.matTitle(row) }));
  // Looked up in the loaded assignments, not in the form. With m7 attached and only m1 and m2
  // listed, the choices become m1, m2 and m7, the last under a general title because its own isn't
  // at hand.
  const attached = fbAssignments?.find(({ id }) => id === asgEditId)?.materialId;
  const isListed = !attached || choices.some(({ id }) => id === attached);
  return isListed ? choices : [...choices, { id: attached, title: 'Học liệu đang gắn' }];
}
