/*
 * Turns a stored attendance value, either a code or a Vietnamese label, into one of four codes.
 * Everything goes through `canonStatus`, which trims and lowercases before the lookup, so "Có mặt"
 * and "present" both give `present`. What it doesn't recognise becomes empty text, which the other
 * functions read as no status.
 */
import { trimmed } from '../../common/text';
import type { AttendanceCode } from '../../records';

export const STATUS = { present: 'present', absent: 'absent', excused: 'excused', late: 'late' } as const;

export const STATUS_LABEL: Readonly<Record<AttendanceCode, string>> = {
  present: 'Có mặt',
  absent: 'Vắng',
  excused: 'Có phép',
  late: 'Đi muộn',
};

/** Stored rows hold the code or, from the phone's form, the label. */
const STATUS_ALIAS: ReadonlyMap<string, AttendanceCode> = new Map([
  ['present', 'present'],
  ['absent', 'absent'],
  ['excused', 'excused'],
  ['late', 'late'],
  ['có mặt', 'present'],
  ['vắng', 'absent'],
  ['có phép', 'excused'],
  ['đi muộn', 'late'],
  ['muộn', 'late'],
]);

export function canonStatus(raw: unknown): AttendanceCode | '' {
  return STATUS_ALIAS.get(trimmed(raw).toLowerCase()) ?? '';
}

export function statusLabel(raw: unknown): string {
  const code = canonStatus(raw);
  // `&&` hands back the empty code itself for an unrecognised value, so the label is then empty
  // text too.
  return code && STATUS_LABEL[code];
}

/** Who comes late was there. */
export function isPresent(raw: unknown): boolean {
  const code = canonStatus(raw);
  return code === 'present' || code === 'late';
}

export function checkAttendanceStatus(raw: unknown): string | null {
  return canonStatus(raw) ? null : 'Chọn có mặt, vắng, có phép hoặc đi muộn.';
}
