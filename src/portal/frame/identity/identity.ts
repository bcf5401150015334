import { isRecord } from '../../../common/record';
import type { ProviderState } from '../../../provider/contract';
import type { PageKey, Portal } from '../../portal';
import { HOME_PAGE } from './gate';

interface Fields {
  /** Who used the page at the provider's last word, and at its last one that was no `loading`. */
  _authIdentKey: string;
  _settledIdentKey: string;
  /** The user, role and mode for whom the portal's data was last started. */
  _portalKey: string;
  _siteLoaded: boolean;
}

export const fields: Fields = {
  _authIdentKey: '',
  // So the first visitor who is not signed in changes nothing: the page in the address asks for the sign-in itself.
  _settledIdentKey: 'unsigned',
  _portalKey: '',
  _siteLoaded: false,
};

export const methods = {
  /** Follows every word of the provider, which may say the same thing more than once. */
  onAuth(this: Portal, snapshot: ProviderState): void {
    const ident = identOf(snapshot);
    const isOther = ident !== this._authIdentKey;
    this._authIdentKey = ident;
    const page = pageAfter(this, snapshot, ident);
    const address = snapshot.status === 'signed' && this.otherOrigin(page);
    if (address) {
      leaveSignedOut(this, address);
      return;
    }
    const cleared = isOther ? this.dropPrivilegedLoads() : {};
    const shown = page === this.state.page ? {} : { page };
    this.setState({ ...cleared, auth: snapshot, authBusy: false, ...shown }, () => start(this, snapshot));
  },
};

/** Each address has sign-ins of its own, so none stays behind where this user has nothing to do. */
async function leaveSignedOut(page: Portal, address: string): Promise<void> {
  try {
    await globalThis.OEAuth?.signOut?.();
  } catch (error) {
    console.warn('Signing out:', error);
  }
  page.leave(address, 'replace');
}

function identOf(snapshot: ProviderState): string {
  const { status, user } = snapshot;
  const ownWords = status === 'signed' ? `signed:${user?.uid}:${user?.role}` : status;
  return globalThis.OEAuthSession?.authIdent(snapshot) ?? ownWords;
}

/**
 * While the provider is loading, and when it only repeats itself or refuses a password, the page stays: else the way to
 * a page that needs a sign-in would be lost.
 */
function pageAfter(portal: Portal, snapshot: ProviderState, ident: string): PageKey {
  const { page } = portal.state;
  if (portal.state.khoThu) return page;
  if (snapshot.status === 'loading' || ident === portal._settledIdentKey) return page;
  portal._settledIdentKey = ident;
  const roles = globalThis.OEAuth?.pageRoles;
  // Without the rules there is still no sign-in page for who has just signed in.
  const ownWords = page === 'login' && portal.signedUser() ? portal.homePage() : page;
  const next = globalThis.OEAuthSession?.pageAfterAuth(page, snapshot, roles, HOME_PAGE) ?? ownWords;
  return portal.pageHere(next);
}

function start(page: Portal, snapshot: ProviderState): void {
  const { status, user, mode } = snapshot;
  if (!page._siteLoaded && (mode === 'firebase' || mode === 'emulator')) {
    page._siteLoaded = true;
    page.loadSiteContent();
  }
  const key = status === 'signed' && user ? `${user.uid}:${user.role}:${mode}` : '';
  if (key === page._portalKey) return;
  page._portalKey = key;
  if (key) page.loadPortalData(snapshot);
}

export function mounted(page: Portal): () => void {
  const onAuth = (event: Event) => {
    const told: unknown = event instanceof CustomEvent ? event.detail : null;
    const snapshot = isState(told) ? told : globalThis.OEAuth?.state;
    if (snapshot) page.onAuth(snapshot);
  };
  addEventListener('oe-auth', onAuth);
  // The provider may have spoken before this page listened. By the next render the page named in the address is set.
  page.forceUpdate(() => globalThis.OEAuth?.state && page.onAuth(globalThis.OEAuth.state));
  return () => removeEventListener('oe-auth', onAuth);
}

function isState(value: unknown): value is ProviderState {
  return isRecord(value) && typeof value.status === 'string';
}

type Members = Fields & typeof methods;
declare module '../../portal' {
  interface PortalMembers extends Members {}
}
