import { hasTurned } from '../../common/vietnam-time';
import type { Portal } from '../portal';

/** A device that wakes up has none for some seconds. What stands is better than a failure, and is read anew once it has. */
export const hasLine = (): boolean => globalThis.navigator?.onLine !== false;

/** Whether something is to be read again by now. Lessons that it depends on may have begun or ended meanwhile. */
export type IsOutdated = (lessons?: Parameters<typeof hasTurned>[1]) => boolean;

/** Before the first read, which waits for no line: the device's own records need none. */
export const unread: IsOutdated = () => true;

/**
 * For a read that begins. What it brings is good until the day ends, the user comes to a page or back to the window, or
 * their classes become others; what came without a line, until there is one. While something is typed in a dialog all
 * stays as it is: what changes meanwhile is told at the press, which is held against what its person has seen.
 */
export function readNow(page: Portal): IsOutdated {
  const { _staleReq: begun } = page;
  const since = hasLine() ? Date.now() : 0;
  return (lessons) =>
    hasLine() && !page.hasDialogInput() && (page._staleReq !== begun || hasTurned(since, lessons));
}
