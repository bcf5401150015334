import type { PageKey, Portal } from '../../portal';

interface Fields {
  /** The page that was entered last. One that the address names is entered like any other. */
  _lastPage: PageKey;
  /** How far a page was scrolled when one of its links was followed, for the way back. */
  _backScroll: { readonly page: PageKey; readonly y: number } | null;
}

export const fields: Fields = { _lastPage: 'home', _backScroll: null };

export const methods = {
  /** The handler of every link to a page. To arrive in a dialog there, call it and then `openModal`. */
  goPage(this: Portal, page: PageKey): (event?: Event) => void {
    return (event) => {
      event?.preventDefault();
      const address = this.otherOrigin(page);
      if (address) {
        this.leave(address);
        return;
      }
      this.askFeatures(({ linkFollowed }) => linkFollowed?.(this, page));
      this.setState({ page, menuOpen: false, staffNavOpen: false, ...this.droppedDialog() });
    };
  },
};

/** A page opens at its top and without the dialog of the one before, whatever was typed there. */
export function updated(page: Portal): void {
  const now = page.state.page;
  if (now === page._lastPage) return;
  const address = page.otherOrigin(now);
  if (address) {
    // The browser's way back brings this page to life as it was left, and it would leave again.
    page.setState({ page: page._lastPage });
    page.leave(address);
    return;
  }
  // Whoever comes from the website or the sign-in sees what has just been read for them.
  if (page.isProtected(page._lastPage)) page._staleReq += 1;
  page._lastPage = now;
  const isForThisPage = page._isOpening && page.gate() === 'ok';
  if (page.state.modal && !isForThisPage) page.setState(page.droppedDialog());
  const back = page._backScroll;
  // With both at 0 the browser need not lay the page out first.
  scrollTo({ left: 0, top: back?.page === now ? back.y : 0, behavior: 'instant' });
  if (back?.page === now) page._backScroll = null;
  const header = document.querySelector<HTMLElement>('[data-nav]');
  if (header) Object.assign(header.style, { transform: '', translate: '' });
  page.enterPage();
  page.startRightsWatch();
}

export function bindings(page: Portal) {
  return { goHome: page.goPage('home') };
}
