/*
 * Runs the dialog that replaces a class's teacher, adds a co-teacher or takes one off. Opening it
 * fills `sc`, a preview asks the server for the effects, and the commit writes the payload kept
 * with that preview. Records that the server cannot match to a session can be sorted in between,
 * after which the preview is asked again. The receiver lives outside `sc`, in `classStaffUid`, so
 * the preview is compared with the dialog's current payload before it is shown or used.
 */
import { isSame } from '../../../common/edits';
import { finite } from '../../../common/number';
import { isUnsure } from '../../../common/outcome';
import { text } from '../../../common/text';
import { dotted } from '../../../common/words';
import type { DataOperations, ReassignInput } from '../../../provider/contract';
import type { ClassRecord, Session, User } from '../../../records';
import { onValue } from '../../kit/form';
import { keyedLoad } from '../../kit/keyed-load';
import { type Notice, notice } from '../../kit/notice';
import { reveal } from '../../kit/reveal';
import { save } from '../../kit/save';
import type { Dialogs, Portal } from '../../portal';
import { addDays, today } from '../words';
import { modes, NO_SESSION } from './modes';
import { mainTeacher, termRows } from './terms';

/** The receiver is the teacher picker's choice, `classStaffUid`. */
interface Change {
  readonly classId: ClassRecord['code'];
  readonly mode: ReassignInput['mode'];
  /**
   * Who leaves: the replaced teacher or, in `remove`, the co-teacher, whom `scPayload` then sends
   * as `toUid`.
   */
  readonly fromUid: User['uid'];
  readonly date: string;
  /** The session of each group of records that name none, by the group's number. Empty: they belong to none. */
  readonly choice: Readonly<Record<string, Session['id']>>;
  readonly notice: Notice | null;
  /**
   * Set once the change is stored. It keeps the commit off until an edit or a new preview resets
   * it.
   */
  readonly done: boolean;
  /** The answer to the change was lost: it may be stored. */
  readonly isUnsure: boolean;
}

interface State {
  readonly sc: Change | null;
  /**
   * Stands beside `sc` and not in it, because a write may outlive the dialog, and closing empties
   * `sc`.
   */
  readonly scBusy: boolean;
}

export const state: State = { sc: null, scBusy: false };

/**
 * Counts the openings, so that a late outcome can tell its own dialog from one opened after it.
 */
export const fields = { _scGen: 0 };

export const dialogs: Dialogs<'staffChange'> = {
  staffChange: {
    title: ({ state: { sc } }) => dotted('Đổi / thêm giáo viên', sc?.classId),
    lead: 'Chọn kiểu thay đổi và ngày hiệu lực, xem ảnh hưởng rồi mới xác nhận. Buổi đã dạy giữ người đã dạy.',
    size: 'l',
    kicker: 'Lớp & ghi danh',
    tone: 'warn',
    closed: () => ({ sc: null }),
  },
};

/**
 * Puts the preview's question once more during a commit, for comparison with the summary that was
 * shown.
 */
const impactOf = async (data: DataOperations, payload: ReassignInput) =>
  globalThis.OEStaffChangeView?.summary(
    await data.callReadOp('staffChangePreview', { kind: 'reassign', ...payload }),
  );

/**
 * The payload is handed back with the answer, because `freshPreview` needs it to tell whom the
 * effects belong to. Sessions are read only when the answer is ambiguous, since they serve just as
 * options for the unmatched groups.
 */
const preview = keyedLoad({
  async ask(data, payload: ReassignInput) {
    const answer = await data.callReadOp('staffChangePreview', { kind: 'reassign', ...payload });
    const sessions = answer.ambiguous ? await data.listSessionsRange('', '', [payload.classId]) : [];
    const view = globalThis.OEStaffChangeView;
    return {
      payload,
      summary: view?.summary(answer),
      groups: view?.ambiguityGroups(answer.unmappedDocs) ?? [],
      mapOpts: view?.mapOptions(sessions, Date.now()) ?? [],
    };
  },
  failure: (error, page) => page.staffOpNotice(error, 'Chưa xem trước được. Thử lại sau ít phút.'),
  // Choices are stored by the group numbers of one answer, so a new answer starts without any.
  // `reveal` waits for the render that puts the preview on the page.
  done(page) {
    scPatch(page, { choice: {}, done: false, isUnsure: false });
    page.forceUpdate(() => reveal('oe-sc-preview'));
  },
});

/**
 * Leaves `sc` null once the dialog is closed, so a late answer cannot bring back a half-filled
 * one.
 */
const scPatch = (page: Portal, changed: Partial<Change>) =>
  page.setState(({ sc }) => ({ sc: sc && { ...sc, ...changed } }));
const refuse = (page: Portal, reason: string) => scPatch(page, { notice: notice(reason, 'danger') });
const isBusy = (page: Portal) => page.state.scBusy || preview(page).busy;

/**
 * In `remove` the person who leaves travels as `toUid`, and the picker's choice is ignored. Only
 * `replace` sends `fromUid`; in the other modes the spread of `false` adds no key. Replacing gv1
 * by gv2 gives `fromUid` gv1 and `toUid` gv2, while removing gv3 gives `toUid` gv3 alone. Keep the
 * order of the keys fixed, as `freshPreview` compares JSON text.
 */
function scPayload(page: Portal, { classId, mode, fromUid, date }: Change): ReassignInput {
  const toUid = mode === 'remove' ? fromUid : page.state.classStaffUid;
  return { classId, mode, effectiveFrom: date, ...(mode === 'replace' && { fromUid }), toUid };
}

/** The preview, as long as it is that of what the dialog says now. */
function freshPreview(page: Portal, sc: Change) {
  // Without an answer the left side is undefined, which never equals the payload's JSON, so the
  // result is null. After an error the answer is not used either.
  const { answer, error } = preview(page);
  return !error && JSON.stringify(answer?.payload) === JSON.stringify(scPayload(page, sc)) ? answer : null;
}

/** A write goes on when the dialog is closed. Its outcome then shows on the page, never in a later dialog. */
function writing(page: Portal, fallback: string) {
  // The number is taken when the write starts. If opening 3 wrote and opening 4 is on screen when
  // the outcome arrives, the two differ and the outcome goes to `classNotice`.
  const { _scGen: opening } = page;
  const isOpen = () => opening === page._scGen && page.state.sc !== null;
  const tell = (outcome: Notice) =>
    isOpen() ? scPatch(page, { notice: outcome }) : page.setState({ classNotice: outcome });
  page.markEdited();
  const failed = (error: unknown) => tell(notice(page.staffOpNotice(error, fallback), 'danger'));
  return { isOpen, tell, options: { busy: 'scBusy', inBackground: true, failed } as const };
}

export const methods = {
  openStaffChange(this: Portal): void {
    const { classEditCode: classId } = this.state;
    if (!classId) return;
    if (this.hasDialogInput() || this.modalBusy()) {
      this.setState({
        classNotice: notice('Lưu hoặc bỏ các thay đổi khác của lớp trước khi đổi giáo viên.', 'danger'),
      });
      return;
    }
    // Raised before the new `sc` is set, so that a write from an earlier opening no longer takes
    // this dialog for its own.
    this._scGen += 1;
    preview(this).forget();
    const fromUid = mainTeacher(this.lastKnownClass(classId));
    // `classStaffUid` is shared with other dialogs, so a person chosen there must not turn up here
    // as the receiver.
    this.setState({
      ...this.resetPickStaff(),
      classStaffUid: '',
      classNotice: null,
      sc: {
        classId,
        // A class without a teacher has nobody to replace.
        mode: fromUid ? 'replace' : 'coteach',
        fromUid,
        date: addDays(today(), 1),
        choice: {},
        notice: null,
        done: false,
        isUnsure: false,
      },
    });
    this.openModal('staffChange');
  },

  runStaffPreview(this: Portal): void {
    const { sc } = this.state;
    if (!sc || isBusy(this)) return;
    const payload = scPayload(this, sc);
    // In `remove` `toUid` is the co-teacher, so this one test covers all modes and only the
    // message differs.
    if (payload.toUid) {
      scPatch(this, { notice: null });
      preview(this).forget();
      preview(this).want(payload);
    } else refuse(this, sc.mode === 'remove' ? 'Chọn đồng giảng cần gỡ.' : 'Chọn giáo viên nhận.');
  },

  async doStaffRecordReview(this: Portal): Promise<void> {
    const { sc } = this.state;
    const groups = preview(this).answer?.groups;
    if (!sc || !groups || isBusy(this)) return;
    const chosen = globalThis.OEStaffChangeView?.reviewItems(groups, sc.choice) ?? [];
    const items = chosen.map((item) => ({ ...item, v: finite(item.v) }));
    // Also reached when the view's script is absent, as the list is empty then too.
    if (items.length === 0)
      return refuse(this, 'Chọn buổi lịch (hoặc “không thuộc buổi lịch nào”) cho ít nhất một nhóm bản ghi.');
    const { isOpen, tell, options } = writing(
      this,
      'Chưa ghi được đối chiếu. Xem trước lại rồi thử lần nữa.',
    );
    await save(this, {
      ...options,
      content: { classId: sc.classId, items },
      ask: (data, review, { opId }) => data.callTrustedOp('classRecordReview', { ...review, opId }),
      // Without a `count` in the answer, the number of items sent is told. A `remaining` of 2 adds
      // that two records are still unmatched; zero or none ends the sentence.
      done: ({ count = items.length, remaining }) => {
        // Success is told only in the dialog that asked, where the preview is then renewed. A
        // failure is told on the page as well if the dialog is gone.
        if (!isOpen()) return;
        const rest = remaining ? `; còn ${remaining} bản ghi chưa nối.` : '.';
        tell(notice(`Đã ghi đối chiếu ${count} bản ghi${rest}`));
        preview(this).reload();
      },
    });
  },

  /** The server is only ever sent what it has previewed. */
  async doStaffCommit(this: Portal): Promise<void> {
    const { sc } = this.state;
    if (!sc || sc.done || !preview(this).answer?.summary?.ok || isBusy(this)) return;
    // Picking another receiver does not touch the preview, so the answer at hand may be for a
    // different payload.
    const fresh = freshPreview(this, sc);
    if (!fresh) return refuse(this, 'Lựa chọn đã đổi — bấm “Xem ảnh hưởng” lại trước khi xác nhận.');
    const { isOpen, tell, options } = writing(
      this,
      'Chưa đổi được giáo viên. Không buổi nào bị đổi dở — xem trước lại rồi thử.',
    );
    await save(this, {
      ...options,
      content: fresh.payload,
      // Compares the effects as they are now with those shown. In a first attempt, equal effects
      // give an empty list and different ones are reported, unless the last answer was lost
      // (`isUnsure`). With `isWritten` it is the other way round: different effects are expected
      // and pass, while equal ones are reported, except in `remove`.
      changes: async (data, _, isWritten) => {
        const now = await impactOf(data, fresh.payload);
        const isAsShown = isSame(now, fresh.summary);
        // After a lost answer the change itself may be what the server finds. Where that is still to come, it was undone;
        // but whoever teaches up to a later day could be taken off once more, to the same effect.
        if (isWritten ? !isAsShown || fresh.payload.mode === 'remove' : sc.isUnsure || isAsShown) return [];
        preview(this).reload();
        return [{ label: 'Ảnh hưởng', stored: text(now?.head) }];
      },
      ask: (data, change, { opId }) => data.callTrustedOp('classReassignStaff', { ...change, opId }),
      done: ({ moved = 0, due, effectiveMs }) => {
        const when = due ? 'ngay' : `từ ${globalThis.OEStaffChangeView?.vnDate(effectiveMs)}`;
        tell(
          notice(
            `Đã ghi: ${moved} buổi chuyển, có hiệu lực ${when} (giờ Việt Nam). Quyền của giáo viên tự đổi đúng mốc, không cần thao tác thêm.`,
          ),
        );
        // The edited mark belongs to the whole page, so clearing it after this dialog has closed
        // could wipe that of another form.
        if (isOpen()) {
          this.markClean();
          scPatch(this, { done: true });
        }
      },
      // Takes the place of the `failed` spread in from `options`, and therefore calls it first.
      // The flag stored next is what `changes` reads at the following attempt.
      failed: (error) => {
        options.failed(error);
        if (isOpen()) scPatch(this, { isUnsure: isUnsure(error) });
      },
      reread: () => this.afterClassWrite(),
    });
  },
};

/**
 * A group has three states in `choice`: no key means nothing chosen yet, an empty string means no
 * session, and an id means that session. A select needs a value of its own for the second, so it
 * is translated both ways. For group 4, picking `/none` stores an empty string under `4`, and the
 * blank option removes the key. Records without a number share the key `?`.
 */
function groupField(page: Portal, { choice }: Change, sessionNo: number | null) {
  const key = String(sessionNo ?? '?');
  const { [key]: chosen, ...others } = choice;
  return {
    id: `oe-sc-group-${sessionNo ?? 'none'}`,
    value: chosen === '' ? NO_SESSION : (chosen ?? ''),
    change: onValue((id) =>
      scPatch(page, { choice: id ? { ...others, [key]: id === NO_SESSION ? '' : id } : others }),
    ),
  };
}

/** A preview that runs under a notice is the one that follows the sorting of records. */
function noticeOf(page: Portal, { notice: told }: Change): Notice | null {
  // An error of the preview outranks what was told before.
  const { error, busy } = preview(page);
  if (error) return notice(error, 'danger');
  return told && busy ? notice(`${told.text} Đang xem lại ảnh hưởng…`) : told;
}

function staffChangeVals(page: Portal, sc: Change) {
  const cls = page.lastKnownClass(sc.classId);
  const terms = termRows(page, cls);
  const fresh = freshPreview(page, sc);
  const busy = isBusy(page);
  // Drops the preview at once and lifts `done`, so a changed dialog has to be previewed again
  // before it can be committed.
  const edit = (changed: Partial<Change>) => {
    preview(page).forget();
    scPatch(page, { ...changed, notice: null, done: false });
  };
  return {
    terms,
    words: modes[sc.mode],
    modes: Object.values(modes).map(({ mode, label }) => ({
      label,
      isChosen: mode === sc.mode,
      pick() {
        if (mode === sc.mode) return;
        page.markEdited();
        // `remove` lists co-teachers only, so the main teacher must not stay selected there; the
        // other modes return to that teacher.
        edit({ mode, fromUid: mode === 'remove' ? '' : mainTeacher(cls) });
      },
    })),
    from: { value: sc.fromUid, change: onValue((fromUid) => edit({ fromUid })) },
    leaving: terms
      .filter(({ state, role }) => state !== 'ended' && (sc.mode !== 'remove' || role === 'co'))
      .map(({ uid, name, roleLabel, state }) => ({
        uid,
        label: `${name} — ${roleLabel}${state === 'future' ? ' (sắp nhận)' : ''}`,
      })),
    receiver: page.teacherPicker(),
    date: { value: sc.date, change: onValue((date) => edit({ date })) },
    preview: fresh?.summary && {
      ...fresh.summary,
      tone: fresh.summary.ok ? 'ok' : 'warn',
      sessions: fresh.mapOpts,
      groups: fresh.groups.map(({ label, sessionNo }) => ({ label, ...groupField(page, sc, sessionNo) })),
    },
    noSession: NO_SESSION,
    notice: noticeOf(page, sc),
    busy,
    isSaving: page.state.scBusy,
    isCommitOff: busy || sc.done || !fresh?.summary?.ok,
    checkLabel: busy ? 'Đang kiểm…' : 'Xem ảnh hưởng',
    check: () => page.runStaffPreview(),
    review: () => page.doStaffRecordReview(),
    commit: () => page.doStaffCommit(),
  };
}

export const shows = (page: Portal): boolean => page.state.modal === 'staffChange';

export function bindings(page: Portal) {
  const { sc } = page.state;
  return { teacherChange: sc && staffChangeVals(page, sc) };
}
