/**
 * The browser's Back leaves the portal, and some phones ask nobody before they drop what was typed. So an open dialog, and
 * input on the page, lie in an entry of their own above the page's: Back then closes, or asks first.
 */
import { fields as fieldsOf } from '../../../common/record';
import type { Portal } from '../../portal';

const name = 'quiloEntry';

const stateWith = (entry: 'page' | 'input') => ({ ...fieldsOf(history.state), [name]: entry });

// The Android app has a Back key of its own.
const isHosted = () => 'QuiloFileTransfer' in globalThis;

export function mounted(page: Portal): () => void {
  const onPop = ({ state }: PopStateEvent) => {
    // A link to a section of the page makes an entry of the browser's own.
    if (state?.[name] !== 'page') return;
    if (page.state.modal) page.closeModal();
    else page.mayLeave(() => history.back());
  };
  addEventListener('popstate', onPop);
  return () => removeEventListener('popstate', onPop);
}

export function updated(page: Portal): void {
  if (isHosted() || !(page.state.modal || page.hasPageInput())) return;
  if (history.state?.[name] === 'input') return;
  history.replaceState(stateWith('page'), '');
  history.pushState(stateWith('input'), '');
}
