/*
 * Lets a substitute record the log and attendance of one session. Opening the dialog keeps the
 * session in `subRec` and asks the server for its learners; without them nothing can be saved.
 * Saving reads the fields from the page, checks the session number, and asks the server again
 * whether somebody else has recorded the session meanwhile.
 */
import { Editing } from '../../../common/editing';
import { toldApart } from '../../../common/lists';
import { entryOf } from '../../../common/record';
import { text } from '../../../common/text';
import type { Row } from '../../../provider/contract';
import type { AttendanceCode, Session } from '../../../records';
import { entered, form } from '../../kit/form';
import { keyedLoad } from '../../kit/keyed-load';
import { type Notice, notice } from '../../kit/notice';
import { dropRun, save } from '../../kit/save';
import type { Dialogs, Portal } from '../../portal';

interface State {
  /** The one session of another teacher's class that a substitute writes the record of. */
  readonly subRec: {
    readonly session: Row<Session>;
    readonly notice: Notice | null;
    readonly done: boolean;
  } | null;
  readonly subRecBusy: boolean;
}

export const state: State = { subRec: null, subRecBusy: false };

export const dialogs: Dialogs<'subRecord'> = {
  subRecord: {
    title: 'Ghi buổi dạy thay',
    lead: 'Nhật ký và điểm danh tối thiểu của đúng buổi bạn được gán.',
    size: 'm',
    kicker: 'Dạy thay',
    tone: 'warn',
    closed(page) {
      // A save still under way would otherwise put its own copy of `subRec` back through `tell`,
      // after the dialog has closed.
      dropRun(page, 'subRecBusy');
      return { subRec: null };
    },
  },
};

const marks: Readonly<Record<string, AttendanceCode>> = {
  present: 'present',
  late: 'late',
  excused: 'excused',
  absent: 'absent',
};

const log = form({ no: 'oe-sub-no', taught: 'oe-sub-taught', generalNote: 'oe-sub-note' });
/**
 * Serves both the view and the reading on save, so the two cannot drift apart.
 */
const markField = (uid: string) => `oe-sub-att-${uid}`;

/**
 * The basis of comparison is empty because the dialog shows nothing that is stored: whatever the
 * server reports counts as a difference.
 */
const nothing = { log: '', marks: '' };

/** What somebody else has recorded of the session. It does not show here, and the press would take its place. */
const others = new Editing<Readonly<Record<'log' | 'marks', string>>>((name, stored) => ({
  label: name === 'log' ? 'Nhật ký buổi' : 'Điểm danh',
  stored: stored[name],
}));

const context = keyedLoad({
  ask: (data, sessionId: Session['id']) => data.callReadOp('subSessionContext', { sessionId }),
  failure: (error, page) => page.staffOpNotice(error, 'Chưa mở được buổi dạy thay.'),
  // The fields stand after the next render.
  done: (page) => page.forceUpdate(() => log.fill({ no: page.state.subRec?.session.contentSessionNo })),
});

export const methods = {
  openSubRecord(this: Portal, session: Row<Session> | null): void {
    if (!session?.id) return;
    this.setState({ subRec: { session, notice: null, done: false } });
    this.openModal('subRecord');
    others.fill(nothing);
    context(this).forget();
    context(this).want(session.id);
  },

  async doSubRecord(this: Portal): Promise<void> {
    const { subRec } = this.state;
    const learners = context(this).answer?.students;
    if (!subRec || subRec.done || !learners) return;
    const tell = (told: Notice | null, done = false) =>
      this.setState({ subRec: { ...subRec, notice: told, done } });
    const { no, taught, generalNote } = log.read();
    const sessionNo = Number.parseInt(no, 10);
    // Written as a negation so that NaN is refused too: an empty field, `0` and `-2` all stop
    // here.
    if (!(sessionNo >= 1)) {
      tell(notice('Nhập số buổi theo danh mục khóa (buổi thứ mấy của khóa).', 'danger'));
      return log.refuse('no');
    }
    // The class's own log does not show here, and an empty field is no reason to empty its note.
    const note = generalNote.trim() && { generalNote };
    const attendance = Object.fromEntries(
      learners.flatMap(({ uid }) => {
        // A learner without a known mark is left out of the record, not sent as absent.
        const mark = entryOf(marks, entered(markField(uid)));
        return mark ? [[uid, mark] as const] : [];
      }),
    );
    await save(this, {
      busy: 'subRecBusy',
      inBackground: true,
      content: { sessionId: subRec.session.id, sessionNo, taught, ...note, attendance },
      async changes(data, { sessionId }) {
        // Unlike the first reading, this one names the session number just typed.
        const now = await data.callReadOp('subSessionContext', { sessionId, sessionNo });
        // Keeps only the marks that this save would alter. A stored `late` against a chosen
        // `present` is listed; a learner left unmarked here falls back to the stored mark and is
        // not.
        const replaced = toldApart(now.students).filter(
          ({ uid, mark }) => mark && (attendance[uid] ?? mark) !== mark,
        );
        const markOf = (mark: unknown) => text(globalThis.OEProgressOps?.statusLabel(mark));
        return others.changes(nothing, {
          log: now.hasLog ? 'giáo viên khác đã ghi' : '',
          marks: replaced.map(({ uid, name, mark }) => `${name || uid} (${markOf(mark)})`).join(', '),
        });
      },
      ask: (data, record, { opId }) => {
        this.markEdited();
        tell(null);
        return data.callTrustedOp('subSessionRecord', { ...record, opId });
      },
      done: ({ attendance: written = 0 }) => {
        // `done` then keeps the same record from being sent twice, until the dialog is opened
        // anew.
        this.markClean();
        tell(
          notice(`Đã lưu nhật ký và ${written} điểm danh cho buổi dạy thay (buổi số ${sessionNo}).`),
          true,
        );
      },
      // `done` stays false, so the fields can be corrected and sent again.
      failed: (error) => {
        const fallback = 'Chưa lưu được. Kiểm khung giờ ghi của buổi hoặc báo quản trị.';
        tell(notice(this.staffOpNotice(error, fallback), 'danger'));
      },
    });
  },
};

export const shows = (page: Portal): boolean => page.state.modal === 'subRecord';

export function bindings(page: Portal) {
  const { subRec, subRecBusy: busy } = page.state;
  if (!subRec) return { substitute: null };
  const view = globalThis.OEStaffChangeView;
  const read = context(page);
  // Empty also while the learners are being read or after a failure, so `isEmpty` alone does not
  // mean a class without learners; `read` tells the cases apart.
  const learners = toldApart(read.answer?.students ?? []);
  return {
    substitute: {
      ...subRec,
      read,
      line: view?.sessionLine(subRec.session),
      window: view?.subWindowText(subRec.session),
      learners: learners.map(({ uid, name }) => ({ field: markField(uid), name: name || uid })),
      isEmpty: learners.length === 0,
      busy,
      isOff: busy || subRec.done || !read.answer,
      save: () => page.doSubRecord(),
    },
  };
}
