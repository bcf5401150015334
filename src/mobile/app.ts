/** The phone app's shell: starts over the provider and turns every change of state into a screen. */

import { openFile } from './files/open-file';
import { goBack } from './shell/back';
import { blockWhileLoading, listenToClicks } from './shell/clicks';
import { followClock } from './shell/clock';
import { losesNothing, navigate } from './shell/drafts';
import { listenToFields } from './shell/fields';
import { listenToKeyboard } from './shell/keyboard';
import { onChange, render } from './shell/paint';
import { listenToPanels } from './shell/panels';
import { newShell, type Shell } from './shell/shell';
import { showFailure } from './shell/states';
import { listenToPager } from './shell/unfilled-rows';
import { listenToSignIn } from './sign-in/sign-in';
import { askBeforeUnload } from './ui/discard';
import { listenToTabKeys } from './ui/lists/tabs';
import { notify } from './ui/notice';

declare global {
  /** For the host's Back key: true when the app has used the press. */
  var QuiloMobileBack: (() => boolean) | undefined;
}

const root = document.getElementById('app');
if (root) start(root);

function start(app: HTMLElement): void {
  const auth = globalThis.OEAuth;
  const phone = globalThis.QuiloMobileRuntime;
  if (typeof auth?.subscribe !== 'function' || !phone) {
    showFailure(app);
    return;
  }
  const runtime = phone.create(auth);
  Object.assign(window, { QuiloNavigation: runtime });
  const shell = newShell(app, runtime);

  askBeforeUnload(() => runtime.isBusy() || (runtime.hasUnsavedChanges() && !losesNothing(shell)));
  listenToKeyboard(shell);
  const back = () => goBack(shell);
  globalThis.QuiloMobileBack = back;
  globalThis.QuiloBrowserBack?.attach(runtime, back, window);
  listenToSignIn(app, runtime);
  installCompanions(shell);
  runtime.subscribe((snapshot) => onChange(shell, snapshot));

  blockWhileLoading(shell);
  followClock(shell, (how) => render(shell, how));
  listenToClicks(shell);
  listenToPanels(shell);
  listenToTabKeys(app);
  listenToFields(shell);
  listenToPager(shell);
}

/** Before the shell's own listeners, so that theirs hear an event first. */
function installCompanions(shell: Shell): void {
  const { app, runtime } = shell;
  globalThis.QuiloNotifications?.install(app, (screen, params) => navigate(shell, screen, params));
  globalThis.QuiloUsability?.install(app);
  globalThis.QuiloCalendar?.install(app);
  globalThis.QuiloMobileWorkflows?.install(app, runtime, {
    notify,
    openFile,
    // With shared records the save has started the paint already.
    refresh: () => (globalThis.QuiloSharedDemo ? shell.renderPromise : render(shell)),
  });
}
