import { fields } from '../../common/record';
import { text } from '../../common/text';
import type { Row } from '../../provider/contract';
import type { Submission } from '../../records';

/** When a piece of homework is due, in milliseconds; null without a date. Older records have a text. */
export function dueMs(assignment: unknown): number | null {
  const { dueAtMs, dueAt } = fields(assignment);
  // Through `Date`, which makes NaN of a number beyond its range; formatting that number would throw.
  return new Date(Number(dueAtMs)).getTime() || Date.parse(text(dueAt)) || null;
}

/** `versions`: all that the learner has handed in. */
export function isOverdue(due: number | null, versions: readonly Row<Submission>[] = []): boolean {
  return due !== null && due < (globalThis.OEAssignOps?.judgedAt(versions) ?? Date.now());
}

let shortTime: Intl.DateTimeFormat | undefined;

export function dueLabel(due: number): string {
  shortTime ??= new Intl.DateTimeFormat('vi-VN', {
    dateStyle: 'short',
    timeStyle: 'short',
    timeZone: 'Asia/Ho_Chi_Minh',
  });
  return shortTime.format(due);
}
