/** Sends a browser's Back through the same guard as the phone's Back key. */
import { fields } from '../../common/record';
import type { PhoneRuntime } from '../../runtime/phone';

declare global {
  /** Of the Android host, which sends Back to `QuiloMobileBack` itself. */
  var QuiloFileTransfer: unknown;
}

const flag = 'quiloMobileBackGuard';
/** What lies over a screen and closes before it is left. */
const opened = '#draft-dialog, dialog[open], [data-inline-panel]';

/** Keeps one spare entry in the browser's history, so that Back uses up that entry instead of leaving the page. */
export function attach(runtime: PhoneRuntime, onBack: () => boolean, host: Window): void {
  if ('QuiloFileTransfer' in host) return;
  const { history, document } = host;
  // The shell restores each screen's scroll position; the browser would jump to that of the spare entry.
  history.scrollRestoration = 'manual';
  const guard = () => {
    if (fields(history.state)[flag] !== true)
      history.pushState({ ...fields(history.state), [flag]: true }, '');
  };
  runtime.subscribe(({ user }) => {
    if (user) guard();
  });
  host.addEventListener('popstate', () => {
    const { user, canBack, busy, dirty } = runtime.snapshot();
    if (!user) return;
    if (canBack || busy || dirty || document.querySelector(opened)) {
      guard();
      onBack();
    } else {
      history.back();
    }
  });
}
