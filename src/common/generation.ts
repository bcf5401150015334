import { text } from './text';

/**
 * A watch raises its generation whenever it starts or stops. An answer that carries an older one comes from a
 * watch that has ended, and must change nothing.
 */
export function generation(value: unknown): number {
  return Number(value) || 0;
}

export function nextGeneration(value: unknown): number {
  return generation(value) + 1;
}

/** Whether an answer for `owner` at `then` belongs to the watch that runs now. A stopped watch has no owner. */
export function isCurrent(owner: unknown, then: unknown, ownerNow: unknown, now: unknown): boolean {
  return text(owner) !== '' && text(owner) === text(ownerNow) && then === generation(now);
}
