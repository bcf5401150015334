import type { Loose } from '../../common/record';
import { fold, text } from '../../common/text';
import type { ClassRecord, User } from '../../records';

/** One choice. Its id says whether it is an account, a people record or a class. */
export interface Item {
  readonly id: string;
  readonly label: string;
  readonly name: string;
  readonly email: string;
  readonly code: string;
}

/** Learners' accounts may carry the centre's own code for them. */
export type Account = Loose<User> & { readonly studentCode?: unknown; readonly code?: unknown };

export const NAMELESS = 'Chưa có tên';

export function uidShort(uid: unknown): string {
  const whole = text(uid);
  return whole.length <= 8 ? whole : whole.slice(0, 6);
}

export function studentCode(account: Account): string {
  return text(account.studentCode) || text(account.code);
}

export function personLabel(account: Account | null | undefined): string {
  const name = text(account?.name);
  const email = text(account?.email);
  const extra = (account && studentCode(account)) || (name && email);
  return [name || email || NAMELESS, extra].filter(Boolean).join(' · ');
}

export function classLabel(
  record: (Loose<ClassRecord> & { readonly id?: unknown }) | null | undefined,
): string {
  const program = text(record?.programName) || text(record?.programId);
  return [text(record?.code) || text(record?.id), program].filter(Boolean).join(' · ');
}

/**
 * Adds the whole uid to accounts that read the same, so that nobody picks the wrong one of two namesakes.
 * People records have their own telling mark, a phone or a code.
 */
export function disambiguateLabels<I extends Pick<Item, 'id' | 'label'>>(
  items: readonly I[] | null | undefined,
): I[] {
  const counts = new Map<string, number>();
  for (const { label } of items ?? []) counts.set(fold(label), (counts.get(fold(label)) ?? 0) + 1);
  return (items ?? []).map((item) => {
    const label = fold(item.label);
    const uid = text(item.id).replace(/^u:/, '');
    const told =
      (counts.get(label) ?? 0) < 2 || !uid || /^(p|person):/.test(uid) || label.includes(fold(uid));
    return told ? item : { ...item, label: `${item.label} · uid ${uid}` };
  });
}
