import { text } from '../../common/text';

const DAY_MS = 86_400_000;

/** The form alone: 2026-02-30 passes here and is refused by the writer. */
export function validDate(date: unknown): boolean {
  return /^\d{4}-\d{2}-\d{2}$/.test(text(date));
}

/** A day that does not exist rolls over: 30 February is 2 March. */
export function addDays(date: string, days: number): string {
  return validDate(date) ? dateOf(midnight(date) + days * DAY_MS) : '';
}

/** 0 is Sunday, 6 is Saturday, -1 no date. Staff availability counts from Monday instead. */
export function weekday(date: string): number {
  return validDate(date) ? new Date(midnight(date)).getUTCDay() : -1;
}

/** The Monday on or before the date. */
export function startOfWeek(date: string): string {
  return addDays(date, -((weekday(date) + 6) % 7));
}

export function startOfMonth(date: string): string {
  return validDate(date) ? `${date.slice(0, 7)}-01` : '';
}

export function endOfMonth(date: string): string {
  return addDays(firstOfMonth(date, 1), -1);
}

/** The first day of the month that lies so many months after the date's own. */
export function firstOfMonth(date: string, months: number): string {
  if (!validDate(date)) return '';
  const { year, month } = dateParts(date);
  return dateOf(Date.UTC(year, month - 1 + months, 1));
}

export function dateParts(date: string): { year: number; month: number; day: number } {
  const [year = 0, month = 0, day = 0] = date.split('-').map(Number);
  return { year, month, day };
}

const weekdayNames = ['Chủ nhật', 'Thứ hai', 'Thứ ba', 'Thứ tư', 'Thứ năm', 'Thứ sáu', 'Thứ bảy'];
const weekdayCodes = ['CN', 'T2', 'T3', 'T4', 'T5', 'T6', 'T7'];

export function dayLabel(date: string): string {
  return labelWith(weekdayNames, date);
}

export function dayShort(date: string): string {
  return labelWith(weekdayCodes, date);
}

function labelWith(names: readonly string[], date: string): string {
  return validDate(date) ? `${names[weekday(date)]} ${dayAndMonth(date)}` : '';
}

/** Day and month without leading zeros: 21/9. */
export function dayAndMonth(date: string): string {
  const { month, day } = dateParts(date);
  return `${day}/${month}`;
}

/** All arithmetic is in UTC, so that no device's time zone moves a date. */
function midnight(date: string): number {
  const { year, month, day } = dateParts(date);
  return Date.UTC(year, month - 1, day);
}

function dateOf(ms: number): string {
  const day = new Date(ms);
  return Number.isNaN(day.getTime()) ? '' : day.toISOString().slice(0, 10);
}
