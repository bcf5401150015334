/**
 * The browser's Back closes the open dialog, or leads to the page before; only from the first page does it leave. So each
 * page and each dialog has an entry in the browser's history, all at the same address.
 */
import { fields as fieldsOf } from '../../../common/record';
import type { PageKey, Portal } from '../../portal';

interface Entry {
  readonly page: PageKey;
  /** A dialog's entry outlasts the dialog, since only Back takes one away. The next page or dialog takes it over. */
  readonly use: 'page' | 'dialog' | 'spare';
}

interface Fields {
  /** Where the browser stands. Null in the Android app, whose Back key is its own. */
  _entry: Entry | null;
}

export const fields: Fields = { _entry: null };

const name = 'quiloEntry';

function write(page: Portal, how: 'pushState' | 'replaceState', entry: Entry): void {
  page._entry = entry;
  history[how]({ ...fieldsOf(history.state), [name]: entry }, '');
}

export function mounted(page: Portal): (() => void) | undefined {
  if ('QuiloFileTransfer' in globalThis) return;
  write(page, 'replaceState', { page: page.state.page, use: 'page' });
  const follow = ({ state }: PopStateEvent) => {
    const left = page._entry;
    const entry: Entry | null = state?.[name] ?? null;
    // A link to a place on the same page has made an entry of the browser's own.
    if (left && !entry) return write(page, 'replaceState', left);
    page._entry = entry;
    if (page.state.modal) page.closeModal();
    else if (left?.use === 'spare' && entry?.page === left.page) history.back();
    else if (entry && entry.page !== page.state.page)
      page.setState({ page: entry.page, menuOpen: false, staffNavOpen: false });
  };
  addEventListener('popstate', follow);
  return () => removeEventListener('popstate', follow);
}

export function updated(page: Portal): void {
  const { _entry: entry } = page;
  const { page: now, modal } = page.state;
  if (!entry) return;
  const use = modal ? 'dialog' : 'page';
  if (entry.page !== now) {
    // Nobody wants to go back to the sign-in that let them in.
    const isOver = entry.use !== 'page' || entry.page === 'login';
    write(page, isOver ? 'replaceState' : 'pushState', { page: now, use: 'page' });
  } else if (use === 'dialog' && entry.use !== 'dialog') {
    write(page, entry.use === 'spare' ? 'replaceState' : 'pushState', { page: now, use });
  } else if (use === 'page' && entry.use === 'dialog') {
    write(page, 'replaceState', { page: now, use: 'spare' });
  }
}
