/*
 * Gives a page four counters at 0, and loads materials after a render if an administrator starts
 * on adminMaterials.
 */
import type { SignedUser } from '../../provider/contract';
import type { Portal } from '../portal';

export const fields = { _matReq: 0, _matCountReq: 0, _waitMatReq: 0, _matMetaReq: 0 };

export function started(page: Portal, { role }: SignedUser): void {
  if (role === 'admin' && page.state.page === 'adminMaterials')
    page.forceUpdate(() => page.loadMaterials(''));
}
