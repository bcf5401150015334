/** The rows of a bulk enrolment: what the server has said of each learner, what was ticked, and what came of writing. */
import type { EnrollPreview, EnrollPreviewRow, LearnerKey } from '../../../provider/contract';
import type { ClassRecord } from '../../../records';
import { describeClash, warningKey } from './clash-lines';

export interface RowRun {
  readonly state: 'wait' | 'run' | 'ok' | 'fail' | 'skip';
  readonly already?: boolean;
  readonly reason?: string;
}

export interface BulkRow extends EnrollPreviewRow {
  readonly isPicked: boolean;
  /** Its warning is confirmed. */
  readonly isConfirmed: boolean;
  /** Its check is being continued. */
  readonly isChecking: boolean;
}

export interface Bulk {
  readonly classId: ClassRecord['code'];
  readonly sel: readonly { readonly key: LearnerKey; readonly label: string }[];
  /** It counts only while `sig` is that of the class and the learners. */
  readonly preview:
    | (Omit<EnrollPreview, 'rows'> & { readonly sig: string; readonly rows: readonly BulkRow[] })
    | null;
  /** By class and learner: the class may be changed after a run, and its outcomes are not the next one's. */
  readonly runs: Readonly<Record<string, RowRun>>;
  readonly isChecking: boolean;
  /** This dialog's own run is going, not one that an earlier dialog has left behind. */
  readonly isRunning: boolean;
  readonly err: string;
}

export const bulkSig = ({ classId, sel }: Bulk): string =>
  `${classId}|${sel
    .map(({ key }) => key)
    .sort()
    .join(',')}`;

export const runKey = (classId: string, key: LearnerKey): string => `${classId}|${key}`;

/** A row that failed, and that a later check finds in the class, had only lost its answer. */
export function runOf(bulk: Bulk, { key, status }: BulkRow): RowRun | undefined {
  const run = bulk.runs[runKey(bulk.classId, key)];
  return run?.state === 'fail' && status === 'already' ? { state: 'ok', already: true } : run;
}

/** A row with a warning begins unticked. */
export const checkedRow = (row: EnrollPreviewRow): BulkRow => ({
  ...row,
  isPicked: row.status === 'ok' && !warningKey(row),
  isConfirmed: false,
  isChecking: false,
});

/** What was confirmed holds only for the very same warning. */
export function continuedRow(row: BulkRow, answer: EnrollPreviewRow): BulkRow {
  const isSame = warningKey(row) === warningKey(answer);
  return {
    ...checkedRow({ ...answer, key: row.key, label: row.label }),
    isPicked: !warningKey(answer) || (isSame && row.isPicked),
    isConfirmed: isSame && row.isConfirmed,
  };
}

export function rowsToWrite(bulk: Bulk, onlyFailed: boolean): BulkRow[] {
  return (bulk.preview?.rows ?? []).filter((row) => {
    const state = runOf(bulk, row)?.state;
    const isAgreed = row.status === 'ok' && row.isPicked && (row.isConfirmed || !warningKey(row));
    return isAgreed && (onlyFailed ? state === 'fail' : state !== 'ok');
  });
}

export function warningText({ conflicts = [], total, complete, checkedTo }: BulkRow): string {
  const count = total || conflicts.length;
  const first = conflicts.slice(0, 3).map(describeClash).join('; ');
  const clashes = count > 0 ? `Trùng lịch ${count} buổi: ${first}${count > 3 ? '…' : ''}` : '';
  return (clashes + (complete === false ? ` Chưa kiểm đủ (đến ${checkedTo}).` : '')).trim();
}

const runLabels = {
  wait: 'Chờ ghi',
  run: 'Đang ghi…',
  ok: 'Đã ghi danh',
  fail: 'Lỗi',
  skip: 'Chưa xử lý (đã dừng)',
};

export const runText = ({ state, already, reason }: RowRun): string =>
  runLabels[state] + (already ? ' (đã có)' : '') + (reason ? ` — ${reason}` : '');

export function progressText(ok: number, failed: number, waiting: number, skipped: number): string {
  return `Đã ghi ${ok} · lỗi ${failed} · chờ ${waiting} · chưa xử lý ${skipped}`;
}
