import { hasTurned } from '../../common/vietnam-time';

/** A device that wakes up has none for some seconds. What stands is better than a failure, and is read anew once it has. */
export const hasLine = (): boolean => globalThis.navigator?.onLine !== false;

/** The time of a read that begins. Without a line it counts for nothing once there is one. */
export const readNow = (): number => (hasLine() ? Date.now() : 1);

/** Whether what was read then is to be read again by now. */
export const isOutdated = (...when: Parameters<typeof hasTurned>): boolean => hasLine() && hasTurned(...when);
