import { fields, type Unread } from '../../../common/record';
import type { RowPage } from '../../contract';

const USUAL_LIMIT = 50;
const HIGHEST_LIMIT = 100;

/** What a search finds, and the record whose id was searched for: so a form looks up what it edits. */
export function foundOrNamed<Row extends { readonly id: string }>(
  find: (filters: Unread) => readonly Row[],
  asked: unknown,
): readonly Row[] {
  const { q, ...filters } = fields(asked);
  const found = find({ ...filters, q });
  if (!q || found.some(({ id }) => id === q)) return found;
  return [...found, ...find(filters).filter(({ id }) => id === q)];
}

/** One page of a list by position; `after` and `cursor` both name where it begins. */
export function page<T>(items: readonly T[], options: unknown): RowPage<T> {
  const { limit: asked, after, cursor, q } = fields(options);
  const limit = Math.min(Math.max(Number(asked) || USUAL_LIMIT, 1), HIGHEST_LIMIT);
  const offset = Math.max(Number(after || cursor) || 0, 0);
  const end = offset + limit;
  const hasMore = items.length > end;
  const next = hasMore ? end : null;
  return {
    rows: items.slice(offset, end),
    hasMore,
    done: !hasMore,
    cursor: next,
    after: next,
    next,
    total: items.length,
    search: Boolean(q),
  };
}
