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

/** 00:00 in Vietnam of a `YYYY-MM-DD`, else NaN. A day past the end of its month runs on into the next one. */
export function vietnamMidnight(date: unknown): number {
  const [, year, month, day] = /^(\d{4})-(\d{2})-(\d{2})$/.exec(text(date)) ?? [];
  return Date.UTC(Number(year), Number(month) - 1, Number(day)) - OFFSET_MS;
}
