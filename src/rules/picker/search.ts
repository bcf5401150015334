import { fold, text } from '../../common/text';
import type { Item } from './labels';

/** The most rows shown: with more, people scroll instead of typing another letter. */
const MOST_ROWS = 25;

type Items<I> = readonly I[] | null | undefined;

export function searchItems<I extends Item>(items: Items<I>, query: unknown): I[] {
  const needle = fold(query);
  return (items ?? []).filter(
    ({ label, name, email, code, id }) =>
      !needle || [label, name, email, code, id].some((words) => fold(words).includes(needle)),
  );
}

export function pageOf<I extends Item>(
  items: Items<I>,
  query: unknown,
  shown?: unknown,
): {
  readonly rows: I[];
  readonly shown: number;
  readonly total: number;
  readonly hasMore: boolean;
  readonly remain: number;
} {
  const found = searchItems(items, query);
  const wanted = Math.floor(Number(shown));
  const rows = found.slice(0, wanted >= 1 ? Math.min(wanted, MOST_ROWS) : MOST_ROWS);
  const remain = found.length - rows.length;
  return { rows, shown: rows.length, total: found.length, hasMore: remain > 0, remain };
}

export function firstRowId(items: Items<Item>, query: unknown): Item['id'] {
  return pageOf(items, query).rows[0]?.id ?? '';
}

export function selectedLabel(items: Items<Pick<Item, 'id' | 'label'>>, id: unknown): string {
  return items?.find((item) => item.id === text(id))?.label ?? '';
}

/** Whether an answer belongs to the latest request; only then may it end the waiting. */
export function replyGate(request: unknown, latest: unknown): boolean {
  return Number(request) === Number(latest);
}

/** Whether to load a list's first page: once, and not beside a load that runs. */
export function shouldStartPage(missing: unknown, busy: unknown, started: unknown): boolean {
  return Boolean(missing) && !busy && !started;
}
