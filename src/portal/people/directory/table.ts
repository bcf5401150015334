/** What the lists of staff, learners, parents and accounts have in common. */
import { type Bound, onValue } from '../../kit/form';
import type { Portal } from '../../portal';

export const LOADING = 'Đang tải danh sách…';
export const BY_NAME = 'name:asc';

export const NAME_SORTS = [
  { value: BY_NAME, label: 'Tên A→Z' },
  { value: 'name:desc', label: 'Tên Z→A' },
] as const;

const STATE_WORDS: Readonly<Record<string, string>> = {
  active: 'đang hoạt động',
  inactive: 'ngừng hoạt động',
  unknown: 'chưa rõ trạng thái',
  unlinked: 'chưa có tài khoản',
  archived: 'đã lưu trữ',
};

/** The parts that are there, each once. */
export function joined(...parts: readonly (string | false | null | undefined)[]): string {
  return [...new Set(parts.filter(Boolean))].join(' · ');
}

export function filterSummary(first: string, state: string, sort: string): string {
  const parts = joined(first, STATE_WORDS[state], sort !== BY_NAME && 'sắp xếp riêng');
  return parts ? `Đang lọc: ${parts}` : 'Bộ lọc và sắp xếp';
}

export function toneOf(state: string): string {
  if (state === 'active') return 'ok';
  return state === 'inactive' || state === 'archived' ? 'warn' : '';
}

export type Layout = 'wide' | 'middle' | 'narrow';

export function layoutOf({ state: { narrow, midWidth } }: Portal): Layout {
  if (!narrow) return 'wide';
  return midWidth ? 'middle' : 'narrow';
}

export function field(value: string, take: (value: string) => void): Bound {
  return { value, change: onValue(take) };
}

export function sorted<Row extends object>(rows: readonly Row[], sort: string): Row[] {
  const [key, direction] = sort.split(':');
  return globalThis.OEPeople?.sortRows(rows, key, direction) ?? [];
}

/** One screenful of the rows that are loaded, for the part `directory-pager`. Turning its pages asks no server. */
export function pagerOf<Row>(
  rows: readonly Row[],
  wanted: number,
  per: string,
  turn: (page: number, per: string) => void,
) {
  const shown = globalThis.OEPeople?.paginate(rows, wanted, per);
  const [page, pages] = [shown?.page ?? 1, shown?.pages ?? 1];
  const turnTo = (other: number) => () => {
    if (other >= 1 && other <= pages) turn(other, per);
  };
  return {
    items: shown?.items ?? [],
    size: shown?.per ?? 0,
    range: shown?.rangeLabel ?? '',
    line: `Trang ${page}/${pages}`,
    sizes: globalThis.OEPeople?.pageSizes ?? [],
    per: field(per, (size) => turn(1, size)),
    noPrevious: page === 1,
    noNext: page === pages,
    previous: turnTo(page - 1),
    next: turnTo(page + 1),
  };
}

/** A count is an extra: a list shows without it. */
export function countOrNone(count: Promise<number | null>): Promise<number | null> {
  return count.catch(() => null);
}

export function readFailure(error: unknown): string {
  return globalThis.OEAdminOpsView?.readErrorText(error) || 'Máy chủ chưa trả danh sách.';
}
