/** The learner's side of the assignments: their rows, handing in, and a look at what was handed in. */

import { filled } from '../../../common/record';
import { dotted } from '../../../common/words';
import type { ListedAssignment } from '../../../provider/contract';
import type { Assignment, User } from '../../../records';
import { dialogId, opens } from '../../frame/dialog/kinds';
import { notice } from '../../kit/notice';
import type { Dialogs, Pages, Patch, Portal } from '../../portal';
import { assignmentInDialog, timeOf, titleInDialog } from './wording';

/**
 * Shared by the rows and the hand-in dialog. `subNotice` appears over the rows while no dialog is
 * open and inside the hand-in dialog once that is open, so whatever sets or clears it affects both
 * places.
 */
export const state = { subBusy: false, subNotice: '' };

/** The lock is set with the press on the send button, before `subBusy` shows in the state. */
export const fields = { _subLock: false, _subReq: 0 };

export const pages: Pages = ['lmsLevel'];

/**
 * The two prefixes carry different ids: `submit:` is followed by an assignment's id, `submission:`
 * by the id of the handed-in work. The functions that fill the dialogs look up their record
 * accordingly.
 */
export const dialogs: Dialogs<'submit:' | 'submission:'> = {
  'submit:': {
    title: (page) => titleInDialog(page) || 'Nộp bài',
    lead: ({ state: { lmsClassId } }) => (lmsClassId ? `Lớp ${lmsClassId}` : 'Bài của lớp đang xem'),
    size: 'm',
    kicker: 'Bài tập',
    // Without the assignment rules nothing holds the dialog open.
    staysOpen: (page) => globalThis.OEAssignOps?.learnerSubmitBlocksClose(page.state, false, page) ?? false,
    // Raising `_subReq` means that a number noted while the dialog was open no longer matches
    // after it closes. The returned patch ends the busy look as well.
    closed(page) {
      page._subReq += 1;
      return { subBusy: false };
    },
  },
  'submission:': {
    title: 'Bài đã nộp',
    lead: 'Bản nộp gần nhất được lưu trên hệ thống.',
    size: 'm',
    kicker: 'Bài tập',
    tone: 'info',
  },
};

export const busy = (page: Portal): boolean => page.state.subBusy;

export const methods = {
  /** What closes a learner's hand-in dialogs, which belong to one class, for a caller that opens another. */
  dongHopNop(this: Portal): Patch {
    // Returns a patch and leaves it to the caller to put it in the state. The dialog's part is
    // added only when one of the two is open, while the notice is cleared either way.
    return { ...(opens('submit:', 'submission:')(this) && this.droppedDialog()), subNotice: '' };
  },

  /** For the part `learner-assignments`. */
  learnerAssignments(this: Portal) {
    const { fbAssignments, lmsClassId, lmsProgramId, lmsViewUid, phChild, subNotice, modal } = this.state;
    // The rows may be about someone other than the signed-in user, so the subject is worked out
    // once here and used for each row.
    const subject = globalThis.OELmsView?.subjectUid(this.myRole(), {
      hvUid: this.signedUser()?.uid,
      phChild,
      viewUid: lmsViewUid,
    });
    // The class's own programme comes first; the one in the state serves when the class is unknown
    // or names none.
    const programId = this.classOf(lmsClassId)?.programId || lmsProgramId;
    // An administrator's list holds the drafts too, which the learner doesn't see.
    const rows = filled(
      globalThis.OEAssignOps?.rowsForClassView(fbAssignments, lmsClassId, programId),
    ).filter(({ status }) => status !== 'draft');
    // The tone follows the wording: a notice that starts with “Đã” is shown as a success and any
    // other as a warning, so a new success message must start that way. `isEmpty` waits until the
    // assignments have loaded, so a list still on its way doesn't look empty.
    return {
      ...this.workStatus(),
      notice: subNotice && !modal ? notice(subNotice, subNotice.startsWith('Đã') ? 'ok' : 'warn') : null,
      hasNoClass: lmsClassId === '',
      isEmpty: lmsClassId !== '' && fbAssignments !== null && rows.length === 0,
      rows: rows.map((row) => rowOf(this, row, subject)),
    };
  },
};

function rowOf(page: Portal, row: ListedAssignment, subject: User['uid'] | undefined) {
  const { id, maxScore, classId = '' } = row;
  const rules = globalThis.OEAssignOps;
  // Both ids must match, since the lists can hold records of other assignments or learners.
  const isTheirs = (record: { assignmentId?: string; studentUid?: string }) =>
    record.assignmentId === id && record.studentUid === subject;
  const work = page.state.fbSubmissions?.find(isTheirs);
  // A grade that isn't published is treated as no grade, so a draft doesn't reach the row. The
  // same happens when the rules are absent.
  const grade = page.state.fbGrades?.find((record) => isTheirs(record) && rules?.gradeIsPublished(record));
  const title = page.matTitle({ title: row.title });
  const isLearner = page.myRole() === 'hv';
  const opening = page.openChrome('class', id);
  return {
    id,
    title,
    meta: dotted(
      page.dueLabelFor(row, subject),
      maxScore && `Thang ${maxScore}`,
      rules?.submissionStateLabel(work),
    ),
    result: rules?.publishedGradeLabel(grade, work, maxScore),
    isLearner,
    view:
      isLearner && work
        ? () => page.openModal(`submission:${work.id}`, undefined, `oe-sub-view-${id}`)
        : null,
    handInLabel: work ? 'Nộp lại' : 'Nộp bài',
    // Only what is still to be done stands out.
    handInLook: work ? 'lms-btn-line' : 'lms-btn-navy',
    handIn: () => openHandIn(page, id),
    // The offline provider lists the stored record, which names the material itself.
    open: row.hasMaterial || row.materialId ? page.openAssignmentMaterial(classId, id, title) : null,
    ...opening,
    openLabel: opening.openBusy ? 'Đang mở…' : 'Xem đề',
  };
}

/**
 * Offered to each role by the row, so the role is checked here. A press for the dialog that is
 * already open changes nothing.
 */
function openHandIn(page: Portal, id: Assignment['id']): void {
  if (page.state.modal === `submit:${id}`) return;
  if (page.myRole() !== 'hv') {
    page.setState({ subNotice: 'Quản trị chỉ xem hồ sơ. Không nộp bài thay học viên.' });
  } else if (page.hasDialogInput()) {
    // This press goes to closing the dialog that holds the input. The hand-in dialog isn't opened
    // by it and needs another press.
    page.closeModal();
  } else {
    // Cleared first, because the dialog would otherwise open with the message left from the rows.
    page.setState({ subNotice: '' });
    page.openModal(`submit:${id}`, undefined, `oe-sub-open-${id}`);
  }
}

export function entered(page: Portal): void {
  page.setState({ subNotice: '' });
}

export function bindings(page: Portal) {
  return {
    handIn: opens('submit:')(page) ? handInOf(page) : null,
    handedIn: opens('submission:')(page) ? handedInOf(page) : null,
  };
}

function handInOf(page: Portal) {
  const { modal, fbSubmissions, subBusy, subNotice } = page.state;
  // Undefined while the submissions haven't loaded, in which case the button reads as for a first
  // hand-in.
  const isAgain = fbSubmissions?.some(({ assignmentId }) => assignmentId === dialogId(modal));
  return {
    brief: assignmentInDialog(page.state)?.instructions || 'Viết bài hoặc đính kèm tệp, rồi bấm nộp.',
    notice: subNotice ? notice(subNotice, 'warn') : null,
    busy: subBusy,
    label: subBusy ? 'Đang gửi…' : isAgain ? 'Nộp lại' : 'Nộp bài',
    submitPicked: () => globalThis.OEAssignOps?.runLearnerSubmit(page),
  };
}

function handedInOf(page: Portal) {
  const { modal, fbSubmissions, lmsClassId } = page.state;
  const user = page.signedUser();
  // Looked up again on each call, and only for a learner's own work in the class being viewed. If
  // the class changes under the open dialog, the work is no longer found and the fallback below is
  // shown.
  const work = fbSubmissions?.find(
    ({ id, studentUid, classId }) =>
      id === dialogId(modal) && user?.role === 'hv' && studentUid === user.uid && classId === lmsClassId,
  );
  if (!work) return { meta: '', text: 'Bài nộp không còn trong lớp đang xem.', file: null };
  const file = page.workFile(work, work, 'Không tải được tệp bài nộp. Kiểm tra kết nối và thử lại.');
  // `name` and `label` come after the spread so that they replace those from `workFile`. Work
  // without text is described as having only a file.
  return {
    meta: dotted(`Bản ${work.version}`, timeOf(work)),
    text: work.text || 'Bài nộp chỉ có tệp đính kèm.',
    file: file && {
      ...file,
      name: work.fileName || 'Bài nộp',
      label: file.isLoading ? 'Đang tải tệp…' : 'Lấy tệp đã nộp',
    },
  };
}
