import { finite } from './number';
import { twoDigits } from './words';

/** Minutes as HH:MM. Hours are not wrapped: 1440 is 24:00. */
export function hhmm(minutes: number): string {
  const hours = Math.floor(minutes / 60);
  return [hours, minutes - hours * 60].map(twoDigits).join(':');
}

/** A stretch of one day. Its last minute is the one before `endMin`. */
interface Span {
  readonly startMin?: unknown;
  readonly endMin?: unknown;
}

/** What ends at 19:30 leaves room for what begins at 19:30. */
export function overlaps(a: Span | null | undefined, b: Span | null | undefined): boolean {
  return minute(a?.startMin) < minute(b?.endMin) && minute(b?.startMin) < minute(a?.endMin);
}

/** NaN when the record has none, so that no comparison holds: a missing start is not midnight. */
export function minute(value: unknown): number {
  return finite(value) ?? Number.NaN;
}
