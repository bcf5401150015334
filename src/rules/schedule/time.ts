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
  return vietnamClock(now).toISOString().slice(0, 10);
}

export function nowMinVn(now?: Date | number | null): number {
  const clock = vietnamClock(now);
  return clock.getUTCHours() * 60 + clock.getUTCMinutes();
}

/** Vietnam has been seven hours ahead of UTC since 1975. The time-zone database would cost a slow phone 100 ms to open. */
const aheadOfUtcMs = 7 * 3_600_000;

/** A date whose UTC fields are what a clock in Vietnam shows at that instant. */
function vietnamClock(now?: Date | number | null): Date {
  const instant = new Date(now ?? Number.NaN).getTime();
  return new Date((Number.isNaN(instant) ? Date.now() : instant) + aheadOfUtcMs);
}
