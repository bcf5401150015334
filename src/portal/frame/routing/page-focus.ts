/** Keyboard focus follows what is new, so that the next Tab goes on from there and a screen reader names it. */
import type { Portal } from '../../portal';

interface Fields {
  /** The page and the screen of the last render. A screen may come later than its page, after the sign-in is checked. */
  _lastScreen: { readonly page: string; readonly main: Element | null } | null;
  /** Until somebody has used the page, focus stays where the browser starts: before the header. */
  _wasUsed: boolean;
}

export const fields: Fields = { _lastScreen: null, _wasUsed: false };

export const methods = {
  /**
   * Puts focus on the first heading of a part that has just been drawn, without scrolling. Another page gets it by
   * itself; this is for a new step or subject on the same page.
   */
  focusNew(this: Portal, part: Element | null = document.querySelector('main')): void {
    const start = part?.querySelector('h1') ?? part?.querySelector('h2, h3') ?? part;
    if (!(start instanceof HTMLElement)) return;
    if (start.tabIndex < 0) {
      start.tabIndex = -1;
      start.dataset.focusStart = '';
    }
    start.focus({ preventScroll: true });
  },
};

export function mounted(page: Portal): () => void {
  const used = () => {
    page._wasUsed = true;
  };
  page._lastScreen = { page: page.state.page, main: document.querySelector('main') };
  addEventListener('click', used, true);
  addEventListener('keydown', used, true);
  return () => {
    removeEventListener('click', used, true);
    removeEventListener('keydown', used, true);
  };
}

export function updated(page: Portal): void {
  const last = page._lastScreen;
  const main = document.querySelector('main');
  page._lastScreen = { page: page.state.page, main };
  if (!page._wasUsed) return;
  const focused = document.activeElement;
  const isNewScreen = main !== last?.main;
  // A screen that has put the focus into one of its fields knows better.
  if (isNewScreen && main?.contains(focused)) return;
  if (page.state.page !== last?.page || (isNewScreen && focused === document.body)) page.focusNew(main);
}
