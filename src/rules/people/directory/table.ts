/*
 * Turns a list of people into what a directory screen shows: filtered, searched, sorted and cut to
 * one page. The steps are separate functions that leave their input list unchanged, so a caller
 * can chain them; paging belongs last because its totals count the rows it is handed. An unusable
 * sort key, page or size falls back to a default instead of failing. Filter choices come from the
 * rows passed in, so taking them from an already filtered list narrows the choices.
 */
import { numeric } from '../../../common/number';
import { fields, filled, type Rows, type Unread } from '../../../common/record';
import { fold, text } from '../../../common/text';
import type { ClassRecord } from '../../../records';

export const PAGE_SIZES = [25, 50] as const;

type Key = string | number;

/**
 * A Map, unlike a plain object, has no inherited keys, so 'toString' finds nothing and sortRows
 * falls back to the name. Each column yields keys of one type, which keeps the < comparison
 * meaningful.
 */
const SORTS = new Map<unknown, (row: Unread) => Key>([
  ['name', (row) => fold(row.name)],
  ['code', (row) => fold(row.code)],
  ['email', (row) => fold(row.email)],
  ['classes', (row) => count(row.classCount)],
  ['children', (row) => count(row.childCount)],
  ['status', (row) => text(row.activeState) || text(row.status)],
  ['program', (row) => fold(text(row.programName) || row.programId)],
]);

/** An unknown count sorts below 0. */
function count(value: unknown): number {
  return typeof value === 'number' ? value : -1;
}

/** Rows with equal keys keep their order, whichever way the list is sorted. */
export function sortRows<T extends object>(rows: Rows<T>, key?: unknown, dir?: unknown): T[] {
  const keyOf = SORTS.get(key) ?? ((row: Unread) => fold(row.name));
  const sign = dir === 'desc' ? -1 : 1;
  // Keys are computed once per row before sorting. Ties give 0 whatever the sign; reversing an
  // ascending list instead would flip them.
  return filled(rows)
    .map((row) => ({ row, key: keyOf(fields(row)) }))
    .sort((a, b) => (a.key === b.key ? 0 : a.key < b.key ? -sign : sign))
    .map(({ row }) => row);
}

/**
 * Both from and to count from 1 and are inclusive; they are 0 for an empty list, which still has
 * one page.
 */
interface Page<T> {
  readonly items: readonly T[];
  readonly page: number;
  readonly pages: number;
  readonly per: number;
  readonly total: number;
  readonly from: number;
  readonly to: number;
  readonly hasPrev: boolean;
  readonly hasNext: boolean;
  readonly rangeLabel: string;
}

export function paginate<T>(rows: readonly T[] | null | undefined, page?: unknown, size?: unknown): Page<T> {
  const all = rows ?? [];
  const per = PAGE_SIZES.find((known) => known === numeric(size)) ?? PAGE_SIZES[0];
  const total = all.length;
  const pages = Math.max(1, Math.ceil(total / per));
  // NaN and 0 become 1, then the page is held within 1 to pages: with 51 rows at 25 each, page 9
  // becomes 3 and shows 51–51.
  const shown = Math.min(Math.max(Math.trunc(numeric(page)) || 1, 1), pages);
  const from = total ? (shown - 1) * per + 1 : 0;
  const to = Math.min(shown * per, total);
  return {
    items: all.slice((shown - 1) * per, to),
    page: shown,
    pages,
    per,
    total,
    from,
    to,
    hasPrev: shown > 1,
    hasNext: shown < pages,
    rangeLabel: total ? `${from}–${to} trong ${total}` : '0 kết quả',
  };
}

export function search<T extends object>(
  rows: Rows<T>,
  query: unknown,
  searched: readonly string[] = ['name', 'email', 'code'],
): T[] {
  const wanted = fold(query);
  return filled(rows).filter(
    (row) => !wanted || searched.some((key) => fold(fields(row)[key]).includes(wanted)),
  );
}

interface PersonFilter {
  readonly classId?: ClassRecord['code'];
  readonly active?: string;
}

interface PersonEntry {
  readonly role?: string;
  readonly activeState?: string;
  readonly archived?: boolean;
  /** The current ones. */
  readonly classes?: readonly { readonly code: ClassRecord['code'] }[];
}

export function filterStaff<T extends PersonEntry>(
  rows: Rows<T>,
  { role, active }: { readonly role?: string; readonly active?: string },
): T[] {
  return filled(rows).filter(
    (row) => (!role || row.role === role) && (!active || row.activeState === active),
  );
}

export function filterStudents<T extends PersonEntry>(rows: Rows<T>, { classId, active }: PersonFilter): T[] {
  return filled(rows).filter(
    (row) =>
      (!classId || row.classes?.some((cls) => cls.code === classId)) &&
      (!active || row.activeState === active),
  );
}

/** Archived people are shown only when asked for, and then all of them. */
export function filterDirectory<T extends PersonEntry>(rows: Rows<T>, filter: PersonFilter): T[] {
  // This returns before classId is looked at, so the class filter has no effect on archived
  // people.
  if (filter.active === 'archived') return filled(rows).filter((row) => row.archived);
  return filterStudents(
    filled(rows).filter((row) => !row.archived),
    filter,
  );
}

/** The choices of a filter come from the rows at hand, never from a fixed list. */
function distinct(values: readonly unknown[]): string[] {
  // Empty texts are dropped, and the sort goes by code unit, so 'B' precedes 'a'.
  return [...new Set(values.map(text).filter(Boolean))].sort();
}

export function roleOptions(rows: Rows<PersonEntry>): string[] {
  return distinct(filled(rows).map((row) => row.role));
}

export function classOptions(rows: Rows<PersonEntry>): string[] {
  return distinct(
    filled(rows)
      .flatMap((row) => filled(row.classes))
      .map((cls) => cls.code),
  );
}
