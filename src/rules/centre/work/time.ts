import { fields } from '../../../common/record';
import { vietnamMidnight, vietnamTime } from '../../../common/vietnam-time';

export function vnDate(ms: number): string {
  return vietnamTime(ms).date;
}

export function vnMin(ms: number): number {
  return vietnamTime(ms).minute;
}

export function dayStartMs(date: unknown): number | null {
  const midnight = vietnamMidnight(date);
  return Number.isNaN(midnight) ? null : midnight;
}

/** Store timestamps count in whole seconds here, which is enough to place a record in a period. */
export function toMs(value: unknown): number | null {
  const stamp = fields(value);
  const seconds = stamp.seconds ?? stamp._seconds;
  const ms =
    typeof stamp.toMillis === 'function'
      ? stamp.toMillis()
      : typeof seconds === 'number'
        ? seconds * 1000
        : value;
  return typeof ms === 'number' && Number.isFinite(ms) ? ms : null;
}
