import { websitePages } from '../../pages';
import type { PageKey, Patch, Portal } from '../../portal';
import { pageRoles } from '../identity/gate';

/**
 * The website with the learners' and parents' portal, and the staff's portal, stand at two addresses with sign-ins of
 * their own. Each sends on what belongs to the other.
 */
export const methods = {
  /** The URL at the other address when the page, or this user, belongs there; else empty. */
  otherOrigin(this: Portal, page: string): string {
    // A preview stays at the staff's address, as only there the administrator is signed in to read the draft.
    if (this.state.sitePreview) return '';
    const role = this.signedUser()?.role;
    return globalThis.OESiteHost?.crossOrigin(location.hostname, page, pageRoles(), role) ?? '';
  },

  /** The staff's address has no website, so there the way home leads to the sign-in. */
  pageHere(page: PageKey): PageKey {
    const rules = globalThis.OESiteHost;
    const isWebsite = rules?.kind(location.hostname) === 'staff' && rules.marketingPage(page, pageRoles());
    return isWebsite ? 'login' : page;
  },
};

/** The page that the address names. */
export function opening(page: Portal): Patch | undefined {
  const start = namedStart();
  if (!start || addressOf(start)) return;
  if (isPage(page, start)) return { page: start };
  return globalThis.OESiteHost?.kind(location.hostname) === 'staff' ? { page: 'login' } : undefined;
}

/** It may belong to the other address. */
export function mounted(page: Portal): undefined {
  const start = namedStart();
  const address = start && addressOf(start);
  if (address) page.leave(address, 'replace');
}

function namedStart(): string {
  const rules = globalThis.OESiteHost;
  const host = rules?.kind(globalThis.location?.hostname);
  if (!rules || (host !== 'staff' && host !== 'public')) return '';
  const named = rules.hashPage(location.hash);
  return host === 'staff' && (!named || named === 'home') ? 'login' : named;
}

const addressOf = (start: string) =>
  globalThis.OESiteHost?.crossOrigin(location.hostname, start, pageRoles());

/** A hash may also name a place on the website's page, or nothing at all. */
function isPage(page: Portal, name: string): name is PageKey {
  return name === 'login' || page.isProtected(name) || websitePages.some((key) => key === name);
}
