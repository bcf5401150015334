import { fields } from '../../common/record';
import type { Params } from '../../runtime/phone';
import { type ScreenName, screenNamed } from '../../runtime/phone-screens';
import { screens } from '../screens';
import type { Clicks } from '../screens/screen';
import { notifyFailure } from '../ui/notice';
import { discardDraft, keepDraft, mayNavigate, navigate } from './drafts';
import { closeInline, openInline } from './inline-editor';
import { render } from './paint';
import { closeAccount, closeNotifications, openAccount, openNotifications } from './panels';
import { refuseDraft, refuseWhileEditing, type Shell } from './shell';

/** The buttons of the frame, and those that any screen may show. */
function shellClicks(shell: Shell): Clicks {
  const { runtime } = shell;
  return {
    'data-inline-editor': ({ button }) => guarded(shell, refuseDraft, () => openInline(shell, button)),
    'data-close-inline': () => mayNavigate(shell, () => closeInline(shell)),
    'data-account': () => openAccount(shell),
    'data-close-account': () => closeAccount(shell),
    'data-notifications': () => openNotifications(shell),
    'data-close-notifications': closeNotifications,
    'data-relogin-shared': () => guarded(shell, refuseDraft, () => runtime.signOut()),
    'data-refresh-shared': () => guarded(shell, refuseWhileEditing, () => refreshShared(shell)),
    'data-keep-draft': () => keepDraft(shell),
    'data-discard-draft': () => discardDraft(shell),
    'data-go': ({ button, value }) => follow(shell, button, screenNamed(value)),
    'data-back': () => mayNavigate(shell, () => runtime.back()),
    'data-signout': () => signOut(shell),
    'data-child': ({ value: uid }) => runtime.selectChild(uid),
    'data-retry': () => render(shell),
  };
}

/** Nothing on a screen that is still loading reacts, not even to the calendar's or an editor's listeners. */
export function blockWhileLoading({ app }: Shell): void {
  app.addEventListener(
    'click',
    (event) => {
      if (!(event.target instanceof Element) || !event.target.closest('main[aria-busy=true]')) return;
      event.preventDefault();
      event.stopImmediatePropagation();
    },
    true,
  );
}

/** Of the attributes that a button carries, the first known one decides: the shell's come before the screens'. */
export function listenToClicks(shell: Shell): void {
  const { app, runtime } = shell;
  const tables = [shellClicks(shell), ...Object.values(screens).map(({ clicks }) => clicks ?? {})];
  const answers = tables.flatMap((clicks) => Object.entries(clicks));
  app.addEventListener('click', async (event) => {
    const button = event.target instanceof Element ? event.target.closest('button') : null;
    const found = answers.find(([attribute]) => button?.hasAttribute(attribute));
    if (!button || !found) return;
    const [attribute, answer] = found;
    try {
      await answer({ app, runtime, button, value: button.getAttribute(attribute) ?? '' });
    } catch (error) {
      notifyFailure(error);
    }
  });
}

/** Runs the action once `check` passes, asking about a draft if need be. A failure of the action goes to the toast. */
function guarded(shell: Shell, check: typeof refuseDraft, action: () => Promise<unknown>): void {
  mayNavigate(shell, () => {
    check(shell.runtime);
    action().catch(notifyFailure);
  });
}

function follow(shell: Shell, button: HTMLButtonElement, screen: ScreenName): void {
  closeAccount(shell);
  closeNotifications();
  if (button.closest('nav, .desktop-links')) mayNavigate(shell, () => shell.runtime.openTab(screen));
  else navigate(shell, screen, paramsOf(button));
}

function paramsOf({ dataset }: HTMLButtonElement): Params {
  return fields(JSON.parse(dataset.params || '{}'));
}

function signOut(shell: Shell): void {
  closeAccount(shell);
  guarded(shell, refuseWhileEditing, () => shell.runtime.signOut());
}

async function refreshShared(shell: Shell): Promise<void> {
  const shared = globalThis.QuiloSharedDemo;
  const revision = shared?.revision;
  await shared?.refresh();
  // A new revision has been painted already.
  if (shared?.revision === revision) shell.rendering = render(shell);
}
