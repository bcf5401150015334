/** A batch of sessions to move, as the dialog holds it, and what follows from that. */
import { entryOf } from '../../../common/record';
import type { BulkPreview, BulkPreviewRow, BulkTarget } from '../../../provider/contract';
import type { Session } from '../../../records';
import { type Notice, notice } from '../../kit/notice';
import type { Portal } from '../../portal';
import { classCode } from '../draft';

export type Field =
  'classId' | 'from' | 'to' | 'shift' | 'start' | 'end' | 'staffMode' | 'staffUid' | 'roomMode';

export interface RowRun {
  readonly state: 'wait' | 'run' | 'ok' | 'fail' | 'skip';
  readonly replay?: boolean;
  readonly reason?: string;
}

export interface Batch {
  readonly draft: Readonly<Record<Field, string>>;
  /** Those that this batch has moved stay among them, so that moving does not outdate the preview. */
  readonly selected: readonly Session['id'][];
  readonly preview: BulkPreview | null;
  /** Of the inputs that the preview was made for. */
  readonly sig: string;
  readonly pvBusy: boolean;
  /** Rows with a warning are moved too. */
  readonly ack: boolean;
  /** These belong to the preview, whereas `moved` and the key last as long as the batch. */
  readonly runs: Readonly<Record<Session['id'], RowRun>>;
  readonly moved: Readonly<Record<Session['id'], BulkTarget>>;
  /** Where the rows that failed were to go. One that only lost its answer stands there now. */
  readonly tried: Readonly<Record<Session['id'], BulkTarget>>;
  readonly key: string;
  readonly pvErr: string;
  readonly listErr: string;
  readonly notice: Notice | null;
}

export const STALE = 'Lựa chọn hoặc tham số đã đổi sau khi xem trước — bấm Xem trước lại.';

export const bmIds = ({ selected, moved }: Batch): Session['id'][] =>
  selected.filter((id) => !entryOf(moved, id));

export function bmOpts(page: Portal, { draft }: Batch) {
  const modeOf = (chosen: string): 'keep' | 'set' => (chosen === 'set' ? 'set' : 'keep');
  const room = draft.roomMode === 'set' ? page.pkRoomFields('bm') : null;
  return {
    shiftDays: draft.shift,
    start: draft.start,
    end: draft.end,
    staffMode: modeOf(draft.staffMode),
    staffUid: draft.staffUid,
    roomMode: modeOf(draft.roomMode),
    roomId: room?.roomId ?? '',
    campusId: room?.campusId ?? '',
  };
}

export function bmSigNow(page: Portal, batch: Batch): string {
  const classId = classCode(batch.draft.classId);
  return globalThis.OEBulkMove?.inputSig(classId, batch.selected, bmOpts(page, batch)) ?? '';
}

export const isStale = (page: Portal, batch: Batch): boolean =>
  batch.preview !== null && bmSigNow(page, batch) !== batch.sig;

const isAllowed = ({ ack }: Batch, { status }: BulkPreviewRow) =>
  status === 'ok' || (status === 'warn' && ack);

/** In the server's order: a session may need the place that another has yet to leave. */
export function rowsToRun(batch: Batch) {
  return (batch.preview?.rows ?? [])
    .filter((row) => isAllowed(batch, row) && !entryOf(batch.moved, row.id))
    .flatMap(({ target, order, ...row }) => (target && order !== undefined ? { ...row, target, order } : []))
    .sort((a, b) => a.order - b.order);
}

/** The rows that a new preview finds where a failed try was to put them. It would move them a second time. */
export function arrivedIn({ tried }: Batch, { rows }: BulkPreview): Batch['moved'] {
  return Object.fromEntries(
    rows.flatMap(({ id, expect }) => {
      const target = entryOf(tried, id);
      return target && expect && globalThis.OEBulkMove?.expectDiff(expect, target) === ''
        ? [[id, target]]
        : [];
    }),
  );
}

/** Accounts for every session that was selected in this batch. */
export function bmSummary(batch: Batch): Notice {
  const moved = Object.keys(batch.moved).length;
  const left = (batch.preview?.rows ?? []).filter(({ id }) => !entryOf(batch.moved, id));
  const fates = left.map((row) => {
    if (entryOf(batch.runs, row.id)?.state === 'fail') return 'failed';
    if (isAllowed(batch, row)) return 'notRun';
    return row.status === 'warn' ? 'unconfirmed' : 'excluded';
  });
  const counts = Object.entries({
    failed: 'lỗi',
    notRun: 'chưa thực hiện',
    excluded: 'xung đột / bị loại (không dời)',
    unconfirmed: 'cần xác nhận chưa tích',
  }).flatMap(([fate, words]) => {
    const { length } = fates.filter((found) => found === fate);
    return length > 0 ? `${length} ${words}` : [];
  });
  const said = `Đã dời ${moved}/${moved + left.length} buổi đã chọn trong lô này.`;
  if (left.length === 0) return notice(`${said} Tất cả buổi đã chọn đã dời.`);
  return notice(
    `${said} Còn lại: ${counts.join(' · ')} — lô CHƯA hoàn tất; xem lý do từng dòng. Buổi đã dời giữ nguyên, không dời lần hai.`,
    'warn',
  );
}
