import { hhmm } from '../../common/clock';
import { trimmed } from '../../common/text';
import { vietnamTime } from '../../common/vietnam-time';

export { overlaps } from '../../common/clock';

/** Nothing is guessed: 7:30 and 24:00 are no times here, though staff availability reads them. */
export function toMin(time: unknown): number | null {
  const [, hours, minutes] = /^([01]\d|2[0-3]):([0-5]\d)$/.exec(trimmed(time)) ?? [];
  return hours ? Number(hours) * 60 + Number(minutes) : null;
}

export function toHhmm(minutes: unknown): string {
  return typeof minutes === 'number' && minutes >= 0 && minutes <= 1440 ? hhmm(minutes) : '';
}

export function slotLabel(startMin: unknown, endMin: unknown): string {
  const start = toHhmm(startMin);
  const end = toHhmm(endMin);
  return start && end ? `${start}–${end}` : '';
}

export function todayVn(now?: Date | number | null): string {
  return vietnamClock(now).date;
}

export function nowMinVn(now?: Date | number | null): number {
  return vietnamClock(now).minute;
}

/** The Vietnam date and minute of that instant, or of this one where none is given. */
function vietnamClock(now?: Date | number | null) {
  const instant = new Date(now ?? Number.NaN).getTime();
  return vietnamTime(Number.isNaN(instant) ? Date.now() : instant);
}
