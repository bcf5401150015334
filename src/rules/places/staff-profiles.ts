/*
 * Validates a staff profile and answers whether a lesson falls within the person's declared
 * windows. validateStaff sends each window through readWindow, which turns clock texts into
 * minutes after midnight and weekdays into numbers from 1 to 7. availabilityOf and availLabel read
 * that stored form, and weekday maps a date to the same numbering, so a change of either scale
 * must reach the code that reads it.
 */
import { hhmm } from '../../common/clock';
import { numeric } from '../../common/number';
import { fields, type Loose, list } from '../../common/record';
import { text, trimmed } from '../../common/text';
import type { AvailabilityWindow, ProgramId, StaffProfile } from '../../records';
import { codeKey, textKey, tidy } from './keys';
import { type Checked, MAX_CODE, MAX_NAME, refused } from './places';

const MAX_AVAIL = 8;
/**
 * The blank at index 0 lets a weekday from 1 to 7 serve as the index.
 */
const DAY_NAMES = ['', 'T2', 'T3', 'T4', 'T5', 'T6', 'T7', 'CN'];

export function validateStaff(
  input: Loose<StaffProfile> | null | undefined,
  known?: readonly ProgramId[] | null,
): Checked<StaffProfile> {
  const staffCode = trimmed(input?.staffCode);
  if (!staffCode) return refused('Nhập mã nhân sự.');
  if (staffCode.length > MAX_CODE) return refused('Mã nhân sự tối đa 24 ký tự.');
  const title = tidy(input?.title);
  if (title.length > MAX_NAME) return refused('Chức danh tối đa 80 ký tự.');
  const note = trimmed(input?.note);
  if (note.length > 500) return refused('Ghi chú tối đa 500 ký tự.');
  const programs = list(input?.programs).map(trimmed).filter(Boolean);
  // Without a list of known programmes the check is skipped, whereas an empty list refuses any
  // programme. With several unknown ones the last is named.
  const unknown = known && programs.filter((id) => !known.includes(id)).at(-1);
  if (unknown) return refused(`Chương trình không có trong danh mục: ${unknown}.`);
  const windows = list(input?.availability);
  if (windows.length > MAX_AVAIL) return refused('Tối đa 8 khoảng nhận lớp.');
  const availability: AvailabilityWindow[] = [];
  for (const [index, entry] of windows.entries()) {
    const window = readWindow(entry);
    // A text from readWindow is a refusal; the count shown to people starts at 1.
    if (typeof window === 'string') return refused(`Khoảng ${index + 1}: ${window}`);
    availability.push(window);
  }
  return {
    ok: true,
    reason: '',
    value: {
      staffCode,
      codeKey: codeKey(staffCode),
      title,
      titleKey: textKey(title),
      programs: [...new Set(programs)],
      availability,
      note,
    },
  };
}

/** The window as it is stored, or what is wrong with it. */
function readWindow(entry: unknown): AvailabilityWindow | string {
  const input = fields(entry);
  const from = trimmed(input.from);
  const to = trimmed(input.to);
  if (from && !isDate(from)) return 'ngày bắt đầu chưa đúng.';
  if (to && !isDate(to)) return 'ngày kết thúc chưa đúng.';
  // Dates of this fixed width sort as text just as they do in time.
  if (from && to && to < from) return 'ngày kết thúc trước ngày bắt đầu.';
  // Numbers come before the Set, so '3' and 3 merge. The plain sort compares as text, which is
  // right for the single digits left.
  const days = [...new Set(list(input.days).map(numeric))]
    .filter((day) => Number.isInteger(day) && day >= 1 && day <= 7)
    .sort();
  if (!days.length) return 'chọn ít nhất một thứ.';
  const startMin = toMin(input.start);
  const endMin = toMin(input.end);
  // Tested against null because 0, midnight, is a valid start. The end must be later on the same
  // day, so a window cannot run past midnight.
  if (startMin === null || endMin === null || endMin <= startMin) return 'giờ bắt đầu / kết thúc chưa đúng.';
  return { from, to, days, startMin, endMin };
}

/** A bound of a window may lie past the end of its month; the timetable's own dates may not. */
function isDate(date: string): boolean {
  return /^\d{4}-(0[1-9]|1[0-2])-(0[1-9]|[12]\d|3[01])$/.test(date);
}

/** Whether the person takes classes at that time. It only warns: the centre may always ask. */
export function availabilityOf(
  profile: Loose<StaffProfile> | null | undefined,
  date: string,
  startMin: number,
  endMin: number,
): 'undeclared' | 'inside' | 'outside' {
  const windows = list(profile?.availability).map(fields);
  if (!windows.length) return 'undeclared';
  const day = weekday(date);
  // One window has to hold the date, the weekday and the whole span; two adjoining windows do not
  // add up. A blank bound leaves that side open.
  const holds = windows.some(
    (window) =>
      (!window.from || text(window.from) <= date) &&
      (!window.to || date <= text(window.to)) &&
      day !== null &&
      list(window.days).includes(day) &&
      Number(window.startMin) <= startMin &&
      endMin <= Number(window.endMin),
  );
  return holds ? 'inside' : 'outside';
}

export function availLabel(window: Loose<AvailabilityWindow> | null | undefined): string {
  if (!window) return '';
  const days = list(window.days).map((day) => DAY_NAMES[Number(day)] ?? '');
  const dates = window.from || window.to ? ` (${window.from || '…'} → ${window.to || '…'})` : '';
  return `${days.join(', ')} ${hhmm(Number(window.startMin))}–${hhmm(Number(window.endMin))}${dates}`;
}

/** 1 is Monday, 7 is Sunday. The timetable counts from 0, Sunday. */
export function weekday(date: unknown): number | null {
  // UTC on both sides keeps the machine's time zone from shifting the day.
  const midnight = /^\d{4}-\d{2}-\d{2}$/.test(text(date)) ? new Date(`${date}T00:00:00Z`) : null;
  const day = midnight?.getUTCDay() ?? Number.NaN;
  // NaN has to be caught first, since NaN || 7 would turn an unreadable date into Sunday.
  return Number.isNaN(day) ? null : day || 7;
}

/** Takes "7:30", as people type it; the timetable asks for "07:30". */
export function toMin(clock: unknown): number | null {
  const [, hours, minutes] = /^(\d{1,2}):([0-5]\d)$/.exec(trimmed(clock)) ?? [];
  return hours && minutes && Number(hours) <= 23 ? Number(hours) * 60 + Number(minutes) : null;
}
