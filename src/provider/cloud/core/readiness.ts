import type { Cloud } from './cloud';
import { failure, notConnected, unavailable } from './errors';
import type { Room } from './operations';

export const usualWaitMs = 12_000;
/** A sign-in that is just beginning passes through `anon`. */
const graceMs = 600;

export function readiness(cloud: Cloud) {
  return {
    ready: () => cloud.state.isBound,

    async whenReady(timeoutMs) {
      if (cloud.isLive) return;
      let grace: ReturnType<typeof setTimeout> | undefined;
      let timeout: typeof grace;
      let unsubscribe = () => {};
      try {
        await new Promise<void>((resolve, reject) => {
          timeout = setTimeout(() => reject(unavailable()), timeoutMs ?? usualWaitMs);
          unsubscribe = cloud.state.subscribe(({ status, mode, error }) => {
            if (cloud.isLive) resolve();
            if (status === 'error' && mode === 'offline')
              reject(failure('unavailable', error || notConnected));
            if (status === 'anon' && mode) {
              grace ??= setTimeout(() => reject(failure('unauthenticated', 'Chưa đăng nhập')), graceMs);
            } else {
              clearTimeout(grace);
              grace = undefined;
            }
          });
        });
      } finally {
        unsubscribe();
        clearTimeout(timeout);
        clearTimeout(grace);
      }
    },
  } satisfies Room;
}
