import { websitePages } from '../../pages';
import type { PageKey, Portal } from '../../portal';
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
export function mounted(page: Portal): undefined {
  const rules = globalThis.OESiteHost;
  const host = rules?.kind(location.hostname);
  if (!rules || (host !== 'staff' && host !== 'public')) return;
  const named = rules.hashPage(location.hash);
  const start = host === 'staff' && (!named || named === 'home') ? 'login' : named;
  if (!start) return;
  const address = rules.crossOrigin(location.hostname, start, pageRoles());
  if (address) page.leave(address, 'replace');
  else if (isPage(page, start)) page.setState({ page: start });
  else if (host === 'staff') page.setState({ page: 'login' });
}

/** A hash may also name a place on the website's page, or nothing at all. */
function isPage(page: Portal, name: string): name is PageKey {
  return name === 'login' || page.isProtected(name) || websitePages.some((key) => key === name);
}
