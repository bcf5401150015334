import { text } from '../text';

/** Whether an attendance row was taken at a make-up, by its id: class, number, `m` with the make-up's id, learner. */
export function isMakeupRecord(row: { readonly id?: unknown } | null | undefined): boolean {
  return /^[^_]+_\d+_m[A-Za-z0-9]+_[^_]+$/.test(text(row?.id));
}
