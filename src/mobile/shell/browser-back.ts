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

/** Back takes a spare history entry away, not the page; the guard lays it down again. */
export function attach(runtime: PhoneRuntime, onBack: () => boolean, host: Window): void {
  if ('QuiloFileTransfer' in host) return;
  const { history, document } = host;
  // The browser would scroll to where its spare entry was laid down; the shell knows the place in each screen.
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
