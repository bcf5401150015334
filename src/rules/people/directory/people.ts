import type { Loose, Rows } from '../../../common/record';
import { filled } from '../../../common/record';
import { collation, fold, text, trimmed } from '../../../common/text';
import type { User } from '../../../records';

export type Account = Loose<User> & { readonly studentCode?: unknown; readonly updatedAt?: unknown };

type ActiveState = 'active' | 'inactive' | 'unknown';

/** What every row of a person shows. */
export interface PersonRow {
  readonly uid: User['uid'] | '';
  readonly name: string;
  readonly email: string;
  readonly phone: string;
  readonly updatedAt: unknown;
  readonly activeState: string;
  readonly activeLabel: string;
}

export function tenHienThi(account: Account | null | undefined): string {
  return trimmed(account?.name) || trimmed(account?.email) || 'Chưa có tên';
}

/** An account without the field counts as locked at the server, so it is never shown as active. */
export function activeState(account: Account | null | undefined): ActiveState {
  const active = account?.active;
  if (active === undefined || active === null) return 'unknown';
  return active === true ? 'active' : 'inactive';
}

export function activeLabel(state: unknown): string {
  if (state === 'active') return 'Đang hoạt động';
  return state === 'inactive' ? 'Ngừng hoạt động' : 'Chưa rõ trạng thái';
}

export function personRow(account: Account): PersonRow {
  const state = activeState(account);
  return {
    uid: text(account.uid),
    name: text(account.name) || text(account.email) || text(account.uid),
    email: text(account.email),
    phone: text(account.phone),
    updatedAt: account.updatedAt ?? null,
    activeState: state,
    activeLabel: activeLabel(state),
  };
}

export function accountsByUid(accounts: Rows<Account>): ReadonlyMap<string, Account> {
  return new Map(filled(accounts).map((account) => [text(account.uid), account]));
}

const byLanguage = collation();

/** Rows with equal keys keep their order, so that filtering twice shows the same list. */
function sortedBy<T>(rows: readonly T[], keyOf: (row: T) => string): T[] {
  return rows
    .map((row) => ({ row, key: keyOf(row) }))
    .sort((a, b) => byLanguage(a.key, b.key))
    .map(({ row }) => row);
}

export function sortedByName<T extends { readonly name: string }>(rows: readonly T[]): T[] {
  return sortedBy(rows, (row) => fold(row.name));
}

export function sortedByCode<T extends { readonly code: string }>(rows: readonly T[]): T[] {
  return sortedBy(rows, (row) => row.code);
}
