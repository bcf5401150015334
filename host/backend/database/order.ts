/** The database's one order over all values: by kind first, then within the kind. */
import { isMap, Timestamp } from '../store/values';

/**
 * The numbers matter only by their order, which `compare` uses between kinds. Null gets 0 and so
 * sorts first.
 */
export function kindOf(value: unknown): number {
  if (typeof value === 'boolean') return 1;
  if (typeof value === 'number') return 2;
  if (value instanceof Timestamp) return 3;
  if (typeof value === 'string') return 4;
  if (Array.isArray(value)) return 5;
  return isMap(value) ? 6 : 0;
}

/**
 * Negative where `a` comes first, as `sort` expects: 5 against `'a'` gives 2 - 4 = -2.
 */
export function compare(a: unknown, b: unknown): number {
  if (kindOf(a) !== kindOf(b)) return kindOf(a) - kindOf(b);
  if (a instanceof Timestamp && b instanceof Timestamp) return a.micros - b.micros;
  if (typeof a === 'string' && typeof b === 'string') return compareTexts(a, b);
  if (Array.isArray(a) && Array.isArray(b)) return compareLists(a, b);
  // Sorting the entries first makes the order in which fields were set irrelevant.
  if (isMap(a) && isMap(b))
    return compareLists(Object.entries(a).sort(compare), Object.entries(b).sort(compare));
  // Not a number stands before every number.
  if (Number.isNaN(a) || Number.isNaN(b)) return Number(Number.isNaN(b)) - Number(Number.isNaN(a));
  // Equality is asked first because infinity minus itself is not a number.
  return a === b ? 0 : Number(a) - Number(b);
}

export const isSame = (a: unknown, b: unknown) => compare(a, b) === 0;

/** By code points, as their UTF-8 bytes would sort. */
function compareTexts(a: string, b: string): number {
  // The loop below relies on this: equal texts would run past both ends and never differ.
  if (a === b) return 0;
  let index = 0;
  while (a[index] === b[index]) index += 1;
  // A text that has ended counts as -1, so `'ab'` stands before `'abc'`.
  return (a.codePointAt(index) ?? -1) - (b.codePointAt(index) ?? -1);
}

function compareLists(a: readonly unknown[], b: readonly unknown[]): number {
  for (const [index, item] of a.slice(0, b.length).entries()) {
    const order = compare(item, b[index]);
    if (order) return order;
  }
  // With the shared part equal, the shorter list comes first.
  return a.length - b.length;
}
