import { isListed, rolesOf } from '../../../common/centre/page-roles';
import { entryOf } from '../../../common/record';
import type { ProviderState, SignedUser } from '../../../provider/contract';
import * as standard from '../../../provider/roles';
import type { Role } from '../../../records';
import type { PageKey, Portal } from '../../portal';

/** The provider's state, or `loading` while there is no provider yet. */
export type AuthState =
  | ProviderState
  | { readonly status: 'loading'; readonly mode: null; readonly user: null; readonly error: '' };

interface State {
  readonly page: PageKey;
  readonly auth: AuthState;
  /** The developer's materials store, open without signing in. */
  readonly khoThu: boolean;
}

export const state: State = {
  page: 'home',
  auth: { status: 'loading', mode: null, user: null, error: '' },
  khoThu: false,
};

/** `wait` for the provider, `login` first, or `deny`: this page is not for this user. */
export type Gate = 'ok' | 'wait' | 'login' | 'deny';

/** Where each role starts. */
export const HOME_PAGE: Readonly<Record<Role, PageKey>> = {
  hv: 'lms',
  gv: 'gvHome',
  ph: 'phHome',
  admin: 'adminHome',
};

export const methods = {
  liveAuth(this: Portal): AuthState {
    const now = globalThis.OEAuth?.state;
    const { auth } = this.state;
    const rules = globalThis.OEAuthSession;
    if (rules) return rules.pickAuth<AuthState>(now, auth);
    return now?.status ? now : auth;
  },

  signedUser(this: Portal): SignedUser | null {
    const { status, user } = this.liveAuth();
    return status === 'signed' ? user : null;
  },

  myRole(this: Portal): Role | '' {
    return isTestStore(this) ? 'admin' : (this.signedUser()?.role ?? '');
  },

  isAdminNow(this: Portal): boolean {
    return this.signedUser()?.role === 'admin';
  },

  isProtected(page: string): boolean {
    return isListed(pageRoles(), page);
  },

  /** The gate only decides what shows; the provider checks every read and write again. */
  gate(this: Portal): Gate {
    const { page } = this.state;
    const isClosedAccount = hasClosedAccount(this);
    if (page === 'login' && isClosedAccount) return 'deny';
    if (!this.isProtected(page) || isTestStore(this)) return 'ok';
    if (this.liveAuth().status === 'loading') return 'wait';
    const user = this.signedUser();
    if (!user) return isClosedAccount ? 'deny' : 'login';
    if (isLocked(this)) return 'deny';
    return rolesOf(pageRoles(), page).includes(user.role) && !hasNoStart(this) ? 'ok' : 'deny';
  },

  homePage(this: Portal): PageKey {
    return entryOf(HOME_PAGE, this.signedUser()?.role) ?? 'lms';
  },
};

/** Signed in, yet the account has no role, is locked or could not be read. */
export function hasClosedAccount(page: Portal): boolean {
  const { status, user } = page.liveAuth();
  return ['norole', 'blocked', 'error'].includes(status) && Boolean(user);
}

/** What was read before the connection broke stays open. */
export function hasNoStart({ state: { startError, fbClasses, fbLinks } }: Portal): boolean {
  return startError !== '' && fbClasses === null && fbLinks === null;
}

/** Locked while the page is open: the provider says so only to a page that loads. */
export const isLocked = (page: Portal) => page.signedUser()?.active === false;

/** A provider that failed to load has an empty table: that must not open every page. */
export function pageRoles(): Readonly<Record<string, readonly Role[]>> {
  const own = globalThis.OEAuth?.pageRoles;
  return own && Object.keys(own).length > 0 ? own : standard.pageRoles;
}

export function isLocalHost(): boolean {
  return globalThis.OESiteHost?.kind(globalThis.location?.hostname) === 'local';
}

const isTestStore = (page: Portal) => page.state.khoThu && isLocalHost();
