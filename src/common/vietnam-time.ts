import { text } from './text';

/** Vietnam has been seven hours ahead of UTC since 1975. The time-zone database would cost a slow phone 100 ms to open. */
const OFFSET_MS = 7 * 3_600_000;

export const DAY_MS = 24 * 3_600_000;

/** The Vietnam date and the minutes since its midnight; an instant that is no number has neither. */
export function vietnamTime(ms: number): { readonly date: string; readonly minute: number } {
  const shifted = new Date(ms + OFFSET_MS);
  if (Number.isNaN(shifted.getTime())) return { date: '', minute: Number.NaN };
  return {
    date: shifted.toISOString().slice(0, 10),
    minute: shifted.getUTCHours() * 60 + shifted.getUTCMinutes(),
  };
}

/** A lesson's day, and the minutes of that day. */
interface Lesson {
  readonly date?: unknown;
  readonly startMin?: unknown;
  readonly endMin?: unknown;
}

/**
 * Whether another day has begun since then, or one of the lessons has begun or ended: what was asked or drawn then may be
 * untrue now, though nobody has changed a record.
 */
export function hasTurned(since: number, lessons: readonly Lesson[] = [], now = Date.now()): boolean {
  const [then, today] = [vietnamTime(since), vietnamTime(now)];
  const isPassed = (minute: unknown) => Number(minute) > then.minute && Number(minute) <= today.minute;
  return (
    then.date !== today.date ||
    lessons.some(({ date, startMin, endMin }) => date === today.date && [startMin, endMin].some(isPassed))
  );
}

/** 00:00 in Vietnam of a `YYYY-MM-DD`, else NaN. A day past the end of its month runs on into the next one. */
export function vietnamMidnight(date: unknown): number {
  const [, year, month, day] = /^(\d{4})-(\d{2})-(\d{2})$/.exec(text(date)) ?? [];
  return Date.UTC(Number(year), Number(month) - 1, Number(day)) - OFFSET_MS;
}

const weekdays = ['Chủ Nhật', 'Thứ Hai', 'Thứ Ba', 'Thứ Tư', 'Thứ Năm', 'Thứ Sáu', 'Thứ Bảy'];

/** "Thứ Ba, 29/12/2026", or without its year. Written here, for `Intl` takes a slow phone a tenth of a second to start. */
export function vietnamDayText(ms: number, year: 'with year' | 'without year' = 'with year'): string {
  const shifted = new Date(ms + OFFSET_MS);
  const day = `${weekdays[shifted.getUTCDay()]}, ${shifted.getUTCDate()}/${shifted.getUTCMonth() + 1}`;
  return year === 'with year' ? `${day}/${shifted.getUTCFullYear()}` : day;
}
