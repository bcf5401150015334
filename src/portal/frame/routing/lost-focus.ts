/**
 * A control may vanish while it has the focus: the last "Tải thêm", the button of a row that was just dealt with. The
 * browser then drops the focus to the page's start. Here it is put back on what stood just before that control.
 */
import type { Portal } from '../../portal';

interface Place {
  readonly control: Element;
  /** What stood before the control, nearest first, and then what stood around it. */
  readonly neighbours: readonly Element[];
}

interface Fields {
  /** The page keeps its own place under a dialog, whose opener may be gone when it closes. */
  _focusPlaces: { readonly page?: Place | undefined; readonly dialog?: Place | undefined };
}

export const fields: Fields = { _focusPlaces: {} };

/** Enough to reach back over a whole row or card that goes together with its control. */
const REACH = 80;

function placeOf(control: Element | null): Place | undefined {
  const part = control?.closest('main, #oe-modal');
  if (!control || !part) return undefined;
  const neighbours: Element[] = [];
  const walker = document.createTreeWalker(part, NodeFilter.SHOW_ELEMENT);
  walker.currentNode = control;
  while (neighbours.length < REACH && walker.previousNode()) {
    if (walker.currentNode instanceof HTMLElement) neighbours.push(walker.currentNode);
  }
  for (let around = control.parentElement; around && part.contains(around); around = around.parentElement) {
    neighbours.push(around);
  }
  return { control, neighbours };
}

function returnTo({ neighbours }: Place): void {
  const nearest = neighbours.find((element) => element.getClientRects().length > 0);
  // Never another control: a second press of Enter would set it off.
  const control = nearest?.closest('a, button, label, summary, input, select, textarea');
  const start = nearest?.closest('tr, li, .lms-row') ?? control?.parentElement ?? nearest;
  if (!(start instanceof HTMLElement)) return;
  if (!start.hasAttribute('tabindex')) {
    start.tabIndex = -1;
    start.dataset.focusStart = '';
    start.addEventListener('blur', () => start.removeAttribute('tabindex'), { once: true });
  }
  start.focus({ preventScroll: true });
}

function lostPlace(page: Portal): Place | undefined {
  const place = page._focusPlaces[page.state.modal ? 'dialog' : 'page'];
  return place && !place.control.isConnected && document.activeElement === document.body ? place : undefined;
}

export function mounted(page: Portal): () => void {
  const remember = () => {
    const layer = document.getElementById('oe-modal') ? 'dialog' : 'page';
    page._focusPlaces = { ...page._focusPlaces, [layer]: placeOf(document.activeElement) };
  };
  addEventListener('focusin', remember, true);
  // With every press too: the list may have grown since its button got the focus.
  addEventListener('click', remember, true);
  return () => {
    removeEventListener('focusin', remember, true);
    removeEventListener('click', remember, true);
  };
}

export function updated(page: Portal): void {
  if (!lostPlace(page)) return;
  // A screen or a dialog that knows a better place has until the next frame to say so.
  requestAnimationFrame(() =>
    setTimeout(() => {
      const place = lostPlace(page);
      if (place) returnTo(place);
    }),
  );
}
