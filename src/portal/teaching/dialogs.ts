/*
 * Describes the dialogs for teaching and for a learner's hand-in, in one table keyed by kind, next
 * to the state and fields that they lean on. Where the words depend on what is open, the entry
 * holds a function that is given the page and reads its state, or the labels left in `_planCtx`
 * and `_stdCtx`. The assignment's title comes from matching the id in `modal` with the loaded
 * assignments.
 */
import { text, trimmed } from '../../common/text';
import type { Question } from '../frame/dialog/dialog';
import { dialogId, opens } from '../frame/dialog/kinds';
import type { Dialogs, Patch, Portal, PortalState } from '../portal';

interface State {
  readonly stdPickPid: string;
  /** A learner's work is being sent. */
  readonly subBusy: boolean;
  readonly subNotice: string;
}

export const state: State = { stdPickPid: '', subBusy: false, subNotice: '' };

interface Fields {
  /** The session whose own plan, or whose course's standard, is open. */
  _planCtx: { readonly label: string } | null;
  /**
   * Read for the lead of `stdEdit`, while `_planCtx` serves both `sessPlan` and `sessLinks`. These
   * are fields and not state, so setting one draws nothing by itself.
   */
  _stdCtx: { readonly label: string } | null;
  /** Set with the press on the send button, before `subBusy` shows in the state. */
  _subLock: boolean;
  _subReq: number;
}

export const fields: Fields = { _planCtx: null, _stdCtx: null, _subLock: false, _subReq: 0 };

/**
 * Empty without a class, so that a caller can put its own words there with `||`, as `submit:`
 * does.
 */
const ofClass = (id: string) => (id ? `Lớp ${id}` : '');

/**
 * The list may not be loaded yet, or may lack the id. Both callers therefore cope with an empty
 * title.
 */
function assignmentTitle({ modal, fbAssignments }: PortalState): string {
  return trimmed(fbAssignments?.find(({ id }) => id === dialogId(modal))?.title);
}

export const dialogs: Dialogs<
  'asg' | 'grade:' | 'report' | 'submit:' | 'submission:' | 'sessPlan' | 'sessLinks' | 'stdPick' | 'stdEdit'
> = {
  asg: {
    title: 'Giao bài',
    lead: 'Tiêu đề, hướng dẫn, hạn nộp và thang điểm. Lưu nháp trước khi phát hành.',
    size: 'm',
    kicker: 'Giảng dạy',
  },
  'grade:': {
    // `filter` drops an empty title together with its dot: "Bài nộp · Essay", or just "Bài nộp".
    title: ({ state }) => ['Bài nộp', assignmentTitle(state)].filter(Boolean).join(' · '),
    lead: ({ state: { gvClass } }) => ofClass(gvClass),
    size: 'l',
    kicker: 'Giảng dạy',
  },
  report: {
    title: 'Nhận xét tiến độ',
    lead: 'Học viên và phụ huynh chỉ thấy bản đã công bố.',
    size: 'm',
    kicker: 'Giảng dạy',
  },
  'submit:': {
    title: ({ state }) => assignmentTitle(state) || 'Nộp bài',
    lead: ({ state: { lmsClassId } }) => ofClass(lmsClassId) || 'Bài của lớp đang xem',
    size: 'm',
    kicker: 'Bài tập',
    // The rule for a hand-in under way lives in a global script. Where that isn't loaded, the
    // answer is false and the dialog isn't held open.
    staysOpen: (page) => globalThis.OEAssignOps?.learnerSubmitBlocksClose(page.state, false, page) ?? false,
  },
  'submission:': {
    title: 'Bài đã nộp',
    lead: 'Bản nộp gần nhất được lưu trên hệ thống.',
    size: 'm',
    kicker: 'Bài tập',
    tone: 'info',
  },
  sessPlan: {
    title: 'Sửa nội dung đào tạo',
    lead: ({ _planCtx }) => text(_planCtx?.label),
    size: 'm',
    kicker: 'Học liệu',
  },
  sessLinks: {
    title: 'Nguồn riêng GV của buổi',
    lead: ({ _planCtx }) => text(_planCtx?.label),
    size: 'm',
    kicker: 'Học liệu',
  },
  stdPick: {
    title: 'Nội dung chuẩn của khóa',
    // Without a chosen programme there is no name to show, so the lead stays empty.
    lead: (page) => (page.state.stdPickPid ? `${page.progName(page.state.stdPickPid)} — chọn buổi` : ''),
    size: 'm',
    kicker: 'Học liệu',
    tone: 'info',
  },
  stdEdit: {
    title: 'Sửa nội dung chuẩn của khóa',
    lead: ({ _stdCtx }) => text(_stdCtx?.label),
    size: 'l',
    kicker: 'Học liệu',
  },
};

/** For `askDiscard`, before the assignment form is emptied for a new one. */
export const beforeNewAssignment: Question = {
  name: 'clearAsg',
  title: 'Bỏ bài đang soạn?',
  text: 'Bài giao đang soạn có thay đổi chưa lưu. Làm bài mới sẽ xóa các thay đổi này.',
  keep: 'Tiếp tục sửa',
  discard: 'Bỏ và soạn bài mới',
  // Clears the form at once, since the question has already been answered by then.
  agreed: (page) => page.clearAsgNow(),
};

export const methods = {
  /** What closes a learner's hand-in dialogs, which belong to one class, for a caller that opens another. */
  dongHopNop(this: Portal): Patch {
    // The patch is for the caller to put into its own state change. With any other dialog open it
    // is empty, so that dialog stays as it is.
    return opens('submit:', 'submission:')(this) ? this.droppedDialog() : {};
  },
};
