/*
 * Turns the typed options of a bulk move into a checked change, and applies that change to single
 * sessions. Validation yields either a reason or a Move, in which null means "keep"; the target is
 * then built from a session and that Move, falling back to the session's own values. The signature
 * is taken from the raw options instead, so it needs no valid input. Nothing here holds state or
 * writes to its arguments.
 */
import { hhmm } from '../../../common/clock';
import { type Loose, list } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import type { Session } from '../../../records';

/** The largest shift in days, either way. */
export const MAX_SHIFT = 366;

/** The change that the dialog asks for, as typed. */
export interface MoveOptions {
  readonly shiftDays: string | number;
  readonly start: string;
  readonly end: string;
  readonly staffMode: 'keep' | 'set';
  readonly staffUid: string;
  readonly roomMode: 'keep' | 'set';
  readonly roomId: string;
}

/** Null stands for what each session keeps. */
export interface Move {
  readonly shiftDays: number;
  readonly startMin: number | null;
  readonly endMin: number | null;
  readonly staffUid: string | null;
  readonly roomId: string | null;
}

type CheckedOptions =
  | { readonly ok: false; readonly reason: string; readonly value?: undefined }
  | { readonly ok: true; readonly reason: ''; readonly value: Move };

/**
 * The checks run in a fixed order and the first failure is returned, so a caller sees one reason
 * at a time.
 */
export function validateOpts(options: Loose<MoveOptions>): CheckedOptions {
  const shift = trimmed(options.shiftDays);
  const start = trimmed(options.start);
  const end = trimmed(options.end);
  const startMin = toMin(start);
  const endMin = toMin(end);
  // Null means keep, while an empty string means "set" without a choice, which is refused further
  // down. Merging the two would let an unfinished choice pass as no change.
  const staffUid = options.staffMode === 'set' ? text(options.staffUid) : null;
  const roomId = options.roomMode === 'set' ? text(options.roomId) : null;
  if (!/^[+-]?\d+$/.test(shift))
    return refuse('Nhập số ngày dịch (số nguyên, có thể âm; 0 nếu chỉ đổi giờ / GV / phòng).');
  // Adding 0 turns a typed "-0" into a plain 0.
  const shiftDays = Number(shift) + 0;
  if (Math.abs(shiftDays) > MAX_SHIFT) return refuse('Dịch tối đa 366 ngày.');
  if (Boolean(start) !== Boolean(end))
    return refuse('Đổi giờ thì nhập đủ giờ bắt đầu và kết thúc (bỏ trống cả hai để giữ giờ từng buổi).');
  // Both times are filled in or both blank by now, so testing start covers end too. toMin gives
  // null for blank and for unreadable text alike; the typed start tells them apart. Equal times
  // are refused, and so is a session running past midnight.
  if (start && (startMin === null || endMin === null || endMin <= startMin))
    return refuse('Giờ mới chưa đúng: giờ kết thúc phải sau giờ bắt đầu.');
  if (staffUid === '') return refuse('Chọn giáo viên mới hoặc để “Giữ GV từng buổi”.');
  if (roomId === '') return refuse('Chọn phòng mới hoặc để “Giữ phòng từng buổi”.');
  // A time typed equal to the present one still counts as a change, since no session is known
  // here.
  if (shiftDays === 0 && !start && staffUid === null && roomId === null)
    return refuse('Chưa có thay đổi nào (ngày / giờ / GV / phòng).');
  return { ok: true, reason: '', value: { shiftDays, startMin, endMin, staffUid, roomId } };
}

function refuse(reason: string): CheckedOptions {
  return { ok: false, reason };
}

/** Unlike the form of a single session, this one takes 9:00 for 09:00. */
export function toMin(time: unknown): number | null {
  // Without a match both parts are undefined, Number makes them NaN, and the comparisons below
  // fail, so the result is null.
  const [, hours, minutes] = /^(\d{1,2}):(\d{2})$/.exec(trimmed(time)) ?? [];
  const inDay = Number(hours) <= 23 && Number(minutes) <= 59;
  return inDay ? Number(hours) * 60 + Number(minutes) : null;
}

export function addDays(date: unknown, days = 0): string {
  // Midnight UTC, read back in UTC, keeps the device's time zone from moving the date.
  const day = new Date(`${text(date)}T00:00:00Z`);
  // Days past the end of a month roll over: 31 December plus 1 asks for day 32 and gives 1
  // January.
  day.setUTCDate(day.getUTCDate() + days);
  // The check must come first, because toISOString throws on an invalid date.
  return Number.isNaN(day.getTime()) ? '' : day.toISOString().slice(0, 10);
}

/** Where one session would stand after the move. */
export interface Target {
  readonly id: Session['id'];
  readonly classId: Session['classId'];
  readonly date: string;
  readonly startMin: number;
  readonly endMin: number;
  readonly staffUid: string;
  readonly roomId: string;
  /** Empty with a new catalogue room: the server fills in its name. */
  readonly room: string;
  readonly status: 'scheduled';
  readonly slot: string;
}

export function targetOf(session: Session, move: Move): Target {
  // With ?? a new start of 0, which is midnight, is still taken; || would fall back to the old
  // time.
  const startMin = move.startMin ?? session.startMin;
  const endMin = move.endMin ?? session.endMin;
  return {
    id: session.id,
    classId: session.classId,
    date: addDays(session.date, move.shiftDays),
    startMin,
    endMin,
    staffUid: move.staffUid ?? text(session.staffUid),
    roomId: move.roomId ?? text(session.roomId),
    room: move.roomId === null ? text(session.room) : '',
    status: 'scheduled',
    slot: `${hhmm(startMin)}–${hhmm(endMin)}`,
  };
}

/** Changes with the class, the selection and every option, so that a preview of other inputs is noticed. */
export function inputSig(classId: unknown, ids: readonly string[], options: Loose<MoveOptions>): string {
  // Sorted ids make the order of selection irrelevant. A teacher or room counts only in 'set'
  // mode, so a leftover choice under 'keep' does not make a preview look stale.
  return [
    text(classId),
    list(ids).map(text).sort().join(','),
    trimmed(options.shiftDays),
    text(options.start),
    text(options.end),
    options.staffMode === 'set' ? `s:${text(options.staffUid)}` : 'keep',
    options.roomMode === 'set' ? `r:${text(options.roomId)}` : 'keep',
  ].join('|');
}
