/** What tells two listed rows apart. */
import { fields } from '../../common/record';
import { text } from '../../common/text';

/** Learners know a material only by its reference. */
export function materialIdentity(row: unknown): string {
  const { ref, id } = fields(row);
  return text(ref || id);
}

export function rowIdentity(row: unknown): string {
  const { id, ref } = fields(row);
  return text(id || ref);
}

/** The first of each identity stays, and so does every row without one. */
export function withoutRepeats<Row>(rows: readonly Row[], identityOf: (row: Row) => string): Row[] {
  const seen = new Set<string>();
  return rows.filter((row) => {
    const identity = identityOf(row);
    if (seen.has(identity)) return false;
    if (identity) seen.add(identity);
    return true;
  });
}
