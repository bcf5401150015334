/** The shell of the read-only window: the phone's, without its companions and with the ways to a write closed. */
import { openFile } from '../mobile/files/open-file';
import { goBack } from '../mobile/shell/back';
import { followClock } from '../mobile/shell/clock';
import { listenToFields } from '../mobile/shell/fields';
import { listenToKeyboard } from '../mobile/shell/keyboard';
import { newShell } from '../mobile/shell/shell';
import { showFailure } from '../mobile/shell/states';
import { notify } from '../mobile/ui/notice';
import { blockSubmissions } from './shell/barriers';
import { listenToClicks } from './shell/clicks';
import { followChanges, render } from './shell/paint';
import { listenToSignIn } from './shell/sign-in';

const root = document.getElementById('app');
if (root) start(root);

/**
 * Wires the window once both globals are there. If either is missing, it shows the failure screen
 * and returns before any listener is attached.
 */
function start(app: HTMLElement): void {
  const auth = globalThis.OEAuth;
  const phone = globalThis.QuiloMobileRuntime;
  if (typeof auth?.subscribe !== 'function' || !phone) {
    showFailure(app);
    return;
  }
  const runtime = phone.create(auth);
  Object.assign(window, { QuiloNavigation: runtime });
  // The sign-in object joins the shell here, since `newShell` is given just the element and the
  // runtime.
  const shell = { ...newShell(app, runtime), auth };

  listenToKeyboard(shell);
  blockSubmissions(app);
  listenToSignIn(shell);
  // The workflows are optional: without them the rest still starts. They repaint through a closure
  // over this shell, so they need no access to it.
  globalThis.QuiloMobileWorkflows?.install(app, runtime, { notify, openFile, refresh: () => render(shell) });
  followChanges(shell);
  followClock(shell, (how) => render(shell, how));
  listenToClicks(shell);
  listenToFields(shell);
  // Hands the result of `goBack` on to whoever calls the global.
  globalThis.QuiloMobileBack = () => goBack(shell);
}
