import { isMakeupRecord } from '../../common/centre/makeup-record';
import { finite } from '../../common/number';
import type { Loose, Rows } from '../../common/record';
import { text } from '../../common/text';
import type { Attendance } from '../../records';
import { rowsForChild } from './children';

/** An excused absence has no label: parents are not shown it. */
const LABELS: ReadonlyMap<unknown, string> = new Map([
  ['present', 'Có mặt'],
  ['late', 'Đi muộn'],
  ['absent', 'Vắng'],
]);

const OFF_TAG = ' · buổi đã nghỉ (không tính)';

const NOT_COUNTED_TAGS: ReadonlyMap<string, string> = new Map([
  ['off', OFF_TAG],
  ['pending', ' · buổi đã nghỉ — chờ học bù (không tính)'],
  ['mkCancelled', ' · buổi bù đã hủy (không tính)'],
  ['unknown', ' · chưa xác định trạng thái buổi (không tính)'],
]);

/** Knows codes only: rows with a Vietnamese label go through `canonStatus` first. */
export function attendStatusLabel(status: unknown): string {
  return LABELS.get(status) ?? '';
}

interface ChildAttendanceRow {
  readonly classId: string;
  readonly makeup: boolean;
  readonly superseded: boolean;
  readonly counted: boolean;
  readonly session: string;
  readonly status: string;
  readonly label: string;
}

/**
 * The child's attendance line by line. `states` is what the progress rules make of each record; without it a make-up
 * record replaces the other records of its session.
 */
export function attendRowsForChild(
  attendance: Rows<Loose<Attendance>>,
  childUid: unknown,
  states?: Readonly<Record<string, string>> | null,
): ChildAttendanceRow[] {
  const rows = rowsForChild(attendance, childUid);
  const madeUp = new Set(rows.filter(isMakeupRecord).map(sessionOf));
  return rows
    .filter((row) => attendStatusLabel(row.status))
    .map((row) => {
      const makeup = isMakeupRecord(row);
      const state = states?.[text(row.id)] ?? 'count';
      const superseded = states ? state !== 'count' : !makeup && madeUp.has(sessionOf(row));
      const notCounted = states ? (NOT_COUNTED_TAGS.get(state) ?? ' (không tính)') : OFF_TAG;
      const tag = superseded ? notCounted : makeup ? ' · học bù' : '';
      return {
        classId: text(row.classId),
        makeup,
        superseded,
        counted: !superseded,
        session: sessionName(row) + tag,
        status: text(row.status),
        label: attendStatusLabel(row.status),
      };
    });
}

function sessionOf(row: Loose<Attendance>): string {
  return `${text(row.classId)}#${finite(row.sessionNo)}`;
}

function sessionName(row: Loose<Attendance>): string {
  return text(row.sessionNo) ? `Buổi ${text(row.sessionNo)}` : text(row.sessionId) || 'Buổi';
}
