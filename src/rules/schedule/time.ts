import { hhmm } from '../../common/clock';
import { trimmed } from '../../common/text';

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
  const { year, month, day } = vietnamTime(now);
  return `${year}-${month}-${day}`;
}

export function nowMinVn(now?: Date | number | null): number {
  const { hour, minute } = vietnamTime(now);
  return Number(hour) * 60 + Number(minute);
}

let clock: Intl.DateTimeFormat | undefined;

function vietnamTime(now?: Date | number | null): Partial<Record<Intl.DateTimeFormatPartTypes, string>> {
  // Made at the first question, so that a platform without the zone fails there and not while the page loads.
  clock ??= new Intl.DateTimeFormat('en', {
    timeZone: 'Asia/Ho_Chi_Minh',
    hourCycle: 'h23',
    year: 'numeric',
    month: '2-digit',
    day: '2-digit',
    hour: '2-digit',
    minute: '2-digit',
  });
  const instant = new Date(now ?? Number.NaN);
  const parts = clock.formatToParts(Number.isNaN(instant.getTime()) ? new Date() : instant);
  return Object.fromEntries(parts.map(({ type, value }) => [type, value]));
}
