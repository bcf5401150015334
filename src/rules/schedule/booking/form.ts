/*
 * Turns the raw texts of a session form into a value with minutes, or into the first reason to
 * refuse it. It looks at nothing but the form, so clashes and the content number are left to the
 * callers.
 */
import type { Loose } from '../../../common/record';
import { trimmed } from '../../../common/text';
import type { Session } from '../../../records';
import { validDate } from '../dates';
import { slotLabel, toMin } from '../time';

/** What the form of one session holds; the times are HH:MM. */
export interface SessionForm {
  readonly classId: string;
  readonly date: string;
  readonly start: string;
  readonly end: string;
  readonly room: string;
  readonly staffUid: string;
}

export type SessionValue = Pick<
  Session,
  'classId' | 'date' | 'startMin' | 'endMin' | 'slot' | 'room' | 'roomId' | 'staffUid'
>;

/**
 * `value` is declared on the refused side as well, so callers can destructure it without looking
 * at `ok` first.
 */
type CheckedForm =
  | { readonly ok: false; readonly reason: string; readonly value?: undefined }
  | { readonly ok: true; readonly reason: ''; readonly value: SessionValue };

/** Checks the form alone. Whether the day exists and the class may still be scheduled is for the writer. */
export function normalize(form: Loose<SessionForm> | null | undefined): CheckedForm {
  const classId = trimmed(form?.classId);
  const date = trimmed(form?.date);
  const startMin = toMin(form?.start);
  const endMin = toMin(form?.end);
  // The order decides which message an incomplete form gets: with everything empty it is the one
  // about the class.
  if (!classId) return refuse('Chọn lớp.');
  if (!date) return refuse('Chọn ngày buổi học.');
  if (!validDate(date))
    return refuse('Ngày chưa đúng. Chọn từ lịch hoặc ghi năm-tháng-ngày, ví dụ 2026-09-21.');
  if (startMin === null || endMin === null) return refuse('Chọn giờ bắt đầu và giờ kết thúc, ví dụ 18:00.');
  // Both times belong to one date, so a session can't run past midnight: 23:00 to 00:30 is refused
  // here.
  if (endMin <= startMin) return refuse('Giờ kết thúc phải sau giờ bắt đầu.');
  if (endMin - startMin < 15) return refuse('Buổi học phải dài ít nhất 15 phút.');
  if (endMin - startMin > 480) return refuse('Một buổi không dài quá 8 tiếng.');
  // No `roomId` is set, although the type allows one; `seriesItems` adds it afterwards.
  const value = {
    classId,
    date,
    startMin,
    endMin,
    slot: slotLabel(startMin, endMin),
    room: trimmed(form?.room),
    staffUid: trimmed(form?.staffUid),
  };
  return { ok: true, reason: '', value };
}

function refuse(reason: string): CheckedForm {
  return { ok: false, reason };
}
