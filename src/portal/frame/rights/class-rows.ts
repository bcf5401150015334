import { text } from '../../../common/text';
import type { ClassRecord } from '../../../records';

export function classIdOf({
  code,
  id,
}: {
  readonly code?: string;
  readonly id?: string;
}): ClassRecord['code'] {
  return text(code) || text(id);
}

/**
 * A loaded list is marked with its class, or with whose classes it spans: a parent's child (`ph:…`, `phw:…`), the learner
 * (`hvops`) or the learner that an administrator looks at (`lmsvops:…`). Such a key is no class that could be lost.
 */
export const spansClasses = (key: string): boolean => key === 'hvops' || /^(phw?|lmsvops):/.test(key);

/** Of a list that spans classes, the rows of those that are still allowed. */
export function keptRows<Row extends { readonly classId?: string }>(
  rows: readonly Row[],
  allowed: readonly string[],
): readonly Row[] {
  const keep = globalThis.OERightsWatch?.keepClassRow;
  return keep ? rows.filter((row) => keep(row, allowed, allowed.length === 0)) : rows;
}
