/*
 * On a local host, ties two pages to the address's hash: `mounted` applies the hash at once, then
 * follows its changes until the returned cleanup runs.
 */
import { localTestStore } from '../../../settings';
import type { Portal } from '../../portal';
import { isLocalHost } from '../identity/gate';

/** Pages that only their address opens, and only on the developer's own machine. */
export function mounted(page: Portal): (() => void) | undefined {
  if (!isLocalHost()) return;
  const follow = () => {
    if (location.hash === '#nhan-dien')
      page.setState({ page: 'brandKit', menuOpen: false, ...page.droppedDialog() });
    else if (page.state.page === 'brandKit') page.setState({ page: 'home' });
  };
  // `hashchange` doesn't fire for the hash the page was loaded with.
  follow();
  if (localTestStore && location.hash === '#kho-thu') page.setState({ page: 'adminMaterials', khoThu: true });
  addEventListener('hashchange', follow);
  return () => removeEventListener('hashchange', follow);
}
