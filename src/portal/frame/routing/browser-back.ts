/**
 * The browser's Back closes what lies over the page, or leads to the place before; only from the first does it leave. So
 * each place and each layer has an entry in the browser's history.
 */
import { fields as fieldsOf } from '../../../common/record';
import type { PageKey, Patch, Portal } from '../../portal';

type Place = Patch & { readonly page: PageKey };

interface Entry {
  readonly place: Place;
  /** Who was signed in: the next user is spared the pages of the last. */
  readonly uid: string | undefined;
  /** A layer's entry outlasts the layer, since only Back takes one away. The next place or layer takes it over. */
  readonly use: 'place' | 'layer' | 'spare';
}

interface Fields {
  /** Where the browser stands. Null in the Android app, whose Back key is its own. */
  _entry: Entry | null;
  /** Still to be shown after a reload. */
  _kept: Entry | null;
  /** Whether somebody has clicked since then. Without, the next place is one that they were sent to. */
  _hasClicked: boolean;
  /** How far each page was scrolled at the last click on it. */
  _scrolled: Partial<Record<PageKey, number>>;
}

export const fields: Fields = { _entry: null, _kept: null, _hasClicked: false, _scrolled: {} };

const name = 'quiloEntry';

function placeOf(page: Portal): Place {
  const { page: now } = page.state;
  const shown = page.patchOfFeatures(({ pages, place }) =>
    pages?.includes(now) ? place?.(page.state) : undefined,
  );
  return { ...shown, page: now };
}

const isSame = (one: Place, other: Place) => JSON.stringify(one) === JSON.stringify(other);

function write(page: Portal, how: 'pushState' | 'replaceState', place: Place, use: Entry['use']): void {
  page._entry = { place, uid: page.signedUser()?.uid, use };
  page._hasClicked = false;
  history[how]({ ...fieldsOf(history.state), [name]: page._entry }, '');
}

function follow(page: Portal, left: Entry, entry: Entry): void {
  page._entry = entry;
  page._hasClicked = false;
  const { place, uid } = entry;
  const user = page.signedUser();
  const isOfAnother = user && user.uid !== uid && page.isProtected(place.page);
  const closeLayer = page.topLayer();
  if (closeLayer) closeLayer();
  else if (isOfAnother || (left.use !== 'place' && isSame(place, left.place))) history.back();
  else if (!isSame(place, placeOf(page))) {
    // On the same page the browser itself scrolls back.
    if (place.page !== page.state.page)
      page._backScroll = { page: place.page, y: page._scrolled[place.page] ?? 0 };
    page.setState({ ...page.patchOfFeatures(({ wentBack }) => wentBack?.(page)), ...place });
  }
}

/** What the tab showed before it was reloaded, or dropped by a phone. An address that names a page goes first. */
export function opening(page: Portal): Patch | undefined {
  if ('QuiloFileTransfer' in globalThis || globalThis.location?.hash) return;
  const kept: Entry | undefined = globalThis.history?.state?.[name];
  if (!kept?.uid || !page.isProtected(kept.place.page)) return;
  page._kept = kept;
  return { page: kept.place.page };
}

/** The class, and what else the page showed, once it is known that the same person is there. */
export function actorChanged(page: Portal): Patch | undefined {
  const { _kept: kept } = page;
  const user = page.signedUser();
  if (!kept || !user) return;
  page._kept = null;
  if (page.state.page !== kept.place.page) return;
  return user.uid === kept.uid ? kept.place : { page: page.homePage() };
}

export function mounted(page: Portal): (() => void) | undefined {
  if ('QuiloFileTransfer' in globalThis) return;
  write(page, 'replaceState', placeOf(page), 'place');
  const onClick = () => {
    page._hasClicked = true;
    page._scrolled[page.state.page] = scrollY;
  };
  const onPop = ({ state }: PopStateEvent) => {
    const { _entry: left } = page;
    if (!left) return;
    if (state?.[name]) follow(page, left, state[name]);
    // A link to a section of the same page has made an entry of the browser's own.
    else write(page, 'replaceState', left.place, left.use);
  };
  addEventListener('click', onClick, true);
  addEventListener('popstate', onPop);
  return () => {
    removeEventListener('click', onClick, true);
    removeEventListener('popstate', onPop);
  };
}

export function updated(page: Portal): void {
  const { _entry: entry } = page;
  // On the way to the other address this page is left as it is.
  if (!entry || page._lastPage !== page.state.page) return;
  const place = placeOf(page);
  const isCovered = page.topLayer() !== undefined;
  if (!isSame(place, entry.place)) {
    // Nobody wants to go back to the sign-in that let them in.
    const isOver = entry.use !== 'place' || (entry.place.page === 'login' && page.signedUser());
    write(page, isOver || !page._hasClicked ? 'replaceState' : 'pushState', place, 'place');
  } else if (isCovered && entry.use !== 'layer') {
    write(page, entry.use === 'spare' ? 'replaceState' : 'pushState', place, 'layer');
  } else if (!isCovered && entry.use === 'layer') {
    write(page, 'replaceState', place, 'spare');
  } else if (entry.uid !== page.signedUser()?.uid) {
    // The page has waited for the sign-in.
    write(page, 'replaceState', place, entry.use);
  }
}
