/** What a sign-in or a sign-out does to the page: who is there now, which page shows, what is cleared. */
import { isListed, rolesOf } from '../../common/centre/page-roles';
import { entryOf, type Loose } from '../../common/record';
import { text } from '../../common/text';
import type { User } from '../../records';
import { clearedScreens } from './cleared-screens';

/** The provider's state, as far as these rules look at it. */
type Snapshot =
  { readonly status?: unknown; readonly user?: Loose<Pick<User, 'uid' | 'role'>> | null } | null | undefined;

function signedUser(snapshot: Snapshot) {
  return snapshot?.status === 'signed' ? snapshot.user : null;
}

/** Who uses the page; when this changes, nothing of before may stay on it. */
export function authIdent(snapshot: Snapshot): string {
  if (!snapshot) return '';
  const user = signedUser(snapshot);
  if (user) return `signed:${text(user.uid)}:${text(user.role)}`;
  return snapshot.status === 'loading' ? 'loading' : 'unsigned';
}

export function identChanged(before: unknown, after: unknown): boolean {
  return text(before) !== text(after);
}

interface Loading {
  readonly status: 'loading';
  readonly mode: null;
  readonly user: null;
  readonly error: '';
}

/** The provider's own state wins over the page's copy, which may be one event behind. */
export function pickAuth<S extends { readonly status?: unknown }>(
  state: S | null | undefined,
  copy: S | null | undefined,
): S | Loading {
  if (state?.status) return state;
  return copy ?? { status: 'loading', mode: null, user: null, error: '' };
}

/** The page to show after someone has signed in or out. */
export function pageAfterAuth<Page extends string>(
  page: Page,
  snapshot: Snapshot,
  pageRoles: unknown,
  homes: Readonly<Record<string, Page>> | null | undefined,
): Page | 'home' | 'lms' {
  const user = signedUser(snapshot);
  const listed = isListed(pageRoles, page);
  if (!user) return listed && page !== 'login' ? 'home' : page;
  const allowed = !listed || rolesOf(pageRoles, page).includes(user.role);
  return allowed && page !== 'login' ? page : (entryOf(homes, user.role) ?? 'lms');
}

/** A fresh patch of the page's state that clears whatever the last user had open or loaded. */
export function privilegedUiPatch(): ReturnType<typeof clearedScreens> {
  return clearedScreens();
}

export function sameActor(snapshot: Snapshot, uid: unknown): boolean {
  const user = signedUser(snapshot);
  return Boolean(user) && text(user?.uid) === text(uid);
}
