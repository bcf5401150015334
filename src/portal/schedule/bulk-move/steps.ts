/** Sessions are listed and chosen, the server previews their move, and then they are moved one after another. */
import { newId } from '../../../common/id';
import { entryOf, mapped } from '../../../common/record';
import { text } from '../../../common/text';
import type { BulkList, SessionMoveInput } from '../../../provider/contract';
import type { Session } from '../../../records';
import { begin, causeOf, load } from '../../kit/load';
import { type PagedList, pagedList } from '../../kit/paged-list';
import { reveal } from '../../kit/reveal';
import { isRunning, saveEach } from '../../kit/save';
import type { Portal } from '../../portal';
import { classCode, writeError } from '../draft';
import { slotChanges } from '../session/slot';
import {
  arrivedIn,
  type Batch,
  bmIds,
  bmOpts,
  bmSigNow,
  bmSummary,
  isStale,
  type RowRun,
  rowsToRun,
  STALE,
} from './batch';

interface State {
  readonly bm: Batch | null;
  readonly bmRunning: boolean;
}

export const state: State = { bm: null, bmRunning: false };

/**
 * The counter behind preview requests. `bmOpen` and `bmList` raise it too, so that a preview still
 * on its way does not land in a batch it was not asked for.
 */
export const fields = { _bmPvReq: 0 };

const sessions = pagedList({
  filters: { classId: '', from: '', to: '' },
  ask: (data, { classId, from, to }, after) => data.bulkMoveList(classId, from, to, after ?? ''),
  failure: (error) => `Không tải được buổi (chưa phải “không có buổi”): ${causeOf(error)}`,
  keyOf: ({ id }) => id,
});

/**
 * A function, because each batch needs its own key, from which its operation ids are made. The
 * draft is left out, so `bmNewBatch` keeps what was typed.
 */
const newBatch = () => ({
  selected: [],
  preview: null,
  sig: '',
  pvBusy: false,
  ack: false,
  runs: {},
  moved: {},
  tried: {},
  key: newId('b', 4),
  pvErr: '',
  listErr: '',
  notice: null,
});

export const methods = {
  bmOpen(this: Portal, classId = ''): void {
    const from = globalThis.OEScheduleOps?.todayVn() ?? '';
    const blank = { to: '', shift: '', start: '', end: '', staffUid: '' };
    const draft = { ...blank, classId, from, staffMode: 'keep', roomMode: 'keep' };
    this._bmPvReq += 1;
    sessions(this).forget();
    this.setState({ ...this.resetPickStaff(), bm: { draft, ...newBatch() }, schedNotice: null });
    this.pkOpen('bm');
    this.openModal('bulkMove', undefined, classId ? '' : 'oe-open-bulkmove');
  },

  // The change is worked out from the batch as it is when the update applies, not from an earlier
  // copy. With no batch it stays null, so a late answer cannot create one.
  bmPatch(this: Portal, change: (now: Batch) => Partial<Batch>, then?: () => void): void {
    this.setState(({ bm }) => ({ bm: bm && { ...bm, ...change(bm) } }), then);
  },

  bmSessions(this: Portal): PagedList<'classId' | 'from' | 'to', BulkList> {
    return sessions(this);
  },

  async bmList(this: Portal): Promise<void> {
    const { bm } = this.state;
    if (!bm || isRunning(this, 'bmRunning')) return;
    const classId = classCode(bm.draft.classId);
    if (!classId) return this.bmPatch(() => ({ listErr: 'Nhập mã lớp.' }));
    this._bmPvReq += 1;
    // A new list empties the selection and the preview, but `moved`, `tried` and the key stay, as
    // the batch goes on.
    this.bmPatch(() => ({ selected: [], preview: null, pvBusy: false, listErr: '' }));
    sessions(this).forget();
    sessions(this).filter({ classId, from: bm.draft.from, to: bm.draft.to });
    await this.ensureClasses([classId]);
  },

  async bmPreview(this: Portal): Promise<void> {
    const { bm } = this.state;
    const rules = globalThis.OEBulkMove;
    if (!bm || !rules || this.modalBusy()) return;
    // Sessions already moved are left out, so the limit applies to what is still to go: 70 chosen
    // with 15 moved is 55 and passes.
    const ids = bmIds(bm);
    const options = bmOpts(this, bm);
    const pvErr =
      (ids.length === 0 && 'Chọn ít nhất một buổi.') ||
      (ids.length > rules.MAX_ROWS && 'Tối đa 60 buổi một lô — bỏ bớt.') ||
      rules.validateOpts(options).reason;
    if (pvErr) return this.bmPatch(() => ({ pvErr }));
    // Taken before the request, from the inputs that are sent. If the shift changes from 7 to 8
    // during the wait, the answer is stored with the signature for 7 and counts as stale at once.
    const sig = bmSigNow(this, bm);
    const query = { classId: classCode(bm.draft.classId), ids, ...options };
    // A confirmation holds only for the warnings that were on show, so each new preview asks for
    // it again.
    this.bmPatch(() => ({ pvBusy: true, pvErr: '', ack: false }));
    await load(begin(this, '_bmPvReq'), (data) => data.bulkMovePreview(query), {
      done: (preview) => {
        const arrived = arrivedIn(bm, preview);
        // This preview is not stored, since it still has rows for sessions that are already in
        // place.
        if (Object.keys(arrived).length > 0) return countAsMoved(this, arrived);
        this.bmPatch(
          () => ({ preview, sig, runs: {}, notice: null, pvBusy: false }),
          () => reveal('oe-bm-totals'),
        );
      },
      failed: (cause) =>
        this.bmPatch(() => ({ pvBusy: false, pvErr: `Không xem trước được: ${causeOf(cause)}` })),
    });
  },

  /** Also the retry: whatever this batch has not moved yet is run, under the operation id that it had before. */
  async bmRun(this: Portal): Promise<void> {
    // The whole run works from this copy of the batch. Its `tried` therefore holds failures of
    // earlier runs only.
    const { bm } = this.state;
    if (!bm?.preview || this.modalBusy()) return;
    if (isStale(this, bm)) return this.bmPatch(() => ({ pvErr: STALE }));
    const rows = rowsToRun(bm);
    if (rows.length === 0) return this.bmPatch(() => ({ pvErr: 'Không còn dòng nào để dời.' }));
    const mark = (marked: readonly { id: Session['id'] }[], run: RowRun) =>
      this.bmPatch(({ runs }) => ({
        runs: { ...runs, ...Object.fromEntries(marked.map(({ id }) => [id, run])) },
      }));
    const tally = await saveEach(this, {
      busy: 'bmRunning',
      rows,
      keyOf: ({ id }) => id,
      started: (row) => {
        // All rows are set to waiting when the first one starts. This has to come before that row
        // is marked as running, or it would be set back to waiting.
        if (row === rows[0]) {
          this.bmPatch(() => ({ pvErr: '', notice: null }));
          mark(rows, { state: 'wait' });
        }
        mark([row], { state: 'run' });
      },
      ask: async (data, row, { opId }) => {
        // A try whose answer was lost is repeated only while it stands, or it would be told as done over a colleague's move.
        const stored = entryOf(bm.tried, row.id) && (await data.sessionById(row.id));
        const { date, startMin, endMin, staffUid, roomId = '', room } = row.target;
        const target = {
          id: row.id,
          classId: stored?.classId,
          date,
          startMin,
          endMin,
          staffUid,
          roomId,
          room,
        };
        // On a first try nothing is read, and the id from `moveOf` is used. After a failed try, a
        // session that stands at its target keeps that id, so the server can answer it as a
        // repeat. One that stands elsewhere gets the fresh `opId`, so that the move counts as a
        // new one.
        const hasLeft = stored && (await slotChanges(this, stored, target)).length > 0;
        return data.sessionMove({ ...moveOf(bm, row), ...(hasLeft && { opId }) });
      },
      done: (row, { idempotent }) => {
        mark([row], { state: 'ok', replay: Boolean(idempotent) });
        // From here on `bmIds` and `rowsToRun` leave the session out, which keeps a retry from
        // moving it again.
        this.bmPatch(({ moved }) => ({ moved: { ...moved, [row.id]: row.target } }));
      },
      failed: (row, error) => {
        mark([row], { state: 'fail', reason: failureOf(this, error) });
        // Recorded for a plain refusal as well as for a lost answer. Both later uses compare where
        // the session really stands, so a refusal costs no more than an extra read.
        this.bmPatch(({ tried }) => ({ tried: { ...tried, [row.id]: row.target } }));
      },
    });
    if (!tally) return;
    mark(tally.skipped, { state: 'skip' });
    this.bmPatch(
      (now) => ({ notice: bmSummary(now) }),
      () => reveal('oe-bm-notice'),
    );
    // `bm` is the copy from before the run, so this compares with all that was then left, excluded
    // rows too. With four left and three saved, the dialog still counts as edited.
    if (tally.saved.length === bmIds(bm).length) this.markClean();
    this.loadSessions('a write');
  },

  /** The list is read again: its lines still tell where the moved sessions stood before. */
  bmNewBatch(this: Portal): void {
    if (this.modalBusy()) return;
    this.bmPatch(newBatch);
    sessions(this).reload();
  },
};

/**
 * Covers the preview only; the run has its own flag, `bmRunning`.
 */
export const busy = ({ state: { bm } }: Portal): boolean => bm?.pvBusy ?? false;

/** Then previews whatever is left, since the order of the others may have depended on these. */
function countAsMoved(page: Portal, arrived: Batch['moved']): void {
  // Shown like a repeat that the server recognised, since the move was made by an earlier try.
  // `pvBusy` has to fall before the next preview, which does not start while the dialog is busy.
  // Each round adds at least one session to `moved`, so the rounds come to an end.
  const replayed = mapped(arrived, (): RowRun => ({ state: 'ok', replay: true }));
  page.bmPatch(({ moved, runs }) => ({ moved: { ...moved, ...arrived }, runs: { ...runs, ...replayed } }));
  page.bmPatch(
    (now) => ({ notice: bmSummary(now), pvBusy: false }),
    () => (page.state.bm && bmIds(page.state.bm).length > 0 ? page.bmPreview() : page.markClean()),
  );
}

/**
 * `expect` and `ack` are those of the preview, not of a fresh read. A room id takes precedence
 * over the room's text, which is then sent empty, and the campus goes along only when the batch
 * sets a room. The operation id is made from the batch key, the session and its target.
 */
function moveOf({ key, draft }: Batch, row: ReturnType<typeof rowsToRun>[number]): SessionMoveInput {
  const rules = globalThis.OEBulkMove;
  const { id, target } = row;
  return {
    sessionId: id,
    date: target.date,
    start: rules?.hhmm(target.startMin),
    end: rules?.hhmm(target.endMin),
    staffUid: text(target.staffUid),
    roomId: text(target.roomId),
    room: target.roomId ? '' : text(target.room),
    ...(target.roomId && draft.roomMode === 'set' && { campusId: target.campusId }),
    expect: row.expect,
    notPast: true,
    ackClash: row.ack,
    opId: rules?.rowOpId(key, { ...target, id }),
  };
}

/**
 * A clash means that the `ack` from the preview no longer covers the warnings, so the user is sent
 * back to preview instead of being offered the plain error.
 */
function failureOf(page: Portal, error: unknown): string {
  return page.clashOf(error)
    ? 'Cảnh báo học viên / phòng đã đổi so với lúc xem trước — xem trước lại.'
    : writeError(error);
}
