import { isNumber } from './number';
import { fields } from './record';

/** Milliseconds of a stored time: a number, or a time stamp of the cloud store, whole or as plain data. */
export function stampMs(value: unknown): number | null {
  if (typeof value === 'number') return isNumber(value) ? value : null;
  const stamp = fields(value);
  if (typeof stamp.toMillis === 'function') return Number(stamp.toMillis());
  const seconds = stamp.seconds ?? stamp._seconds;
  const nanoseconds = stamp.nanoseconds ?? stamp._nanoseconds;
  if (typeof seconds !== 'number') return null;
  return seconds * 1000 + Math.floor((typeof nanoseconds === 'number' ? nanoseconds : 0) / 1_000_000);
}
