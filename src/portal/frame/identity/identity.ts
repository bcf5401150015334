import { isRecord } from '../../../common/record';
import type { ProviderState } from '../../../provider/contract';
import { areScriptsDue, scriptsHaveRun } from '../../kit/scripts';
import type { PageKey, Portal } from '../../portal';
import { HOME_PAGE } from './gate';

interface Fields {
  /** Who was signed in at the provider's last event. */
  _authIdentKey: string;
  /** The same, leaving out events that only say `loading`. */
  _settledIdentKey: string;
  /** The user, role and mode for whom the portal's data was last started. */
  _portalKey: string;
  _siteLoaded: boolean;
}

export const fields: Fields = {
  _authIdentKey: '',
  // Begins as "nobody", so that a visitor who follows a link to a protected page is asked to sign in there, not sent home.
  _settledIdentKey: 'unsigned',
  _portalKey: '',
  _siteLoaded: false,
};

const sessionOver = 'Phiên đăng nhập đã hết. Đăng nhập lại giúp mình nhé.';

export const methods = {
  /** Handles each change of the provider's state. The same session may be reported more than once. */
  onAuth(this: Portal, snapshot: ProviderState): void {
    const ident = identOf(snapshot);
    const isOther = ident !== this._authIdentKey;
    const said = snapshot.status === 'anon' && hasEndedByItself(this) ? { quyenNotice: sessionOver } : {};
    this._authIdentKey = ident;
    const page = pageAfter(this, snapshot, ident);
    const address = snapshot.status === 'signed' && this.otherOrigin(page);
    if (address) {
      leaveSignedOut(this, address);
      return;
    }
    const cleared = isOther ? this.dropPrivilegedLoads() : {};
    const shown = page === this.state.page ? {} : { page };
    if (snapshot.status === 'signed') this._isSigningOut = false;
    this.setState(
      { ...cleared, auth: snapshot, ...(isOther && { authBusy: false }), ...shown, ...said },
      () => start(this, snapshot),
    );
  },
};

/** Whoever comes back in the morning would find the public website without a word. A closed account has its own notice. */
const hasEndedByItself = ({ _authIdentKey, _isSigningOut, _isClosed }: Portal) =>
  _authIdentKey.startsWith('signed:') && !_isSigningOut && !_isClosed;

/** This user belongs to the other address. Sign-ins are kept per address, so the one made here is ended first. */
async function leaveSignedOut(page: Portal, address: string): Promise<void> {
  page._isSigningOut = true;
  try {
    await globalThis.OEAuth?.signOut?.();
  } catch (error) {
    console.warn('Signing out:', error);
  }
  page.leave(address, 'replace');
}

function identOf(snapshot: ProviderState): string {
  const { status, user } = snapshot;
  const withoutRules = status === 'signed' ? `signed:${user?.uid}:${user?.role}` : status;
  return globalThis.OEAuthSession?.authIdent(snapshot) ?? withoutRules;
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
  // Even when the rules' script is missing, a user who has just signed in must leave the sign-in page.
  const withoutRules = page === 'login' && portal.signedUser() ? portal.homePage() : page;
  const next = globalThis.OEAuthSession?.pageAfterAuth(page, snapshot, roles, HOME_PAGE) ?? withoutRules;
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
  // The provider's first event may have been missed.
  const replay = () => globalThis.OEAuth?.state && page.onAuth(globalThis.OEAuth.state);
  if (areScriptsDue()) scriptsHaveRun().then(replay);
  else replay();
  return () => removeEventListener('oe-auth', onAuth);
}

function isState(value: unknown): value is ProviderState {
  return isRecord(value) && typeof value.status === 'string';
}
