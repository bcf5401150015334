import { type ScreenName, screenNamed } from '../../runtime/phone-screens';
import { screens } from '../screens';
import type { Clicks } from '../screens/screen';
import { chosenPlace } from '../ui/lists/filter';
import { notifyFailure } from '../ui/notice';
import { answerClicks, commonClicks, paramsOf } from './answer-clicks';
import { mayNavigate, navigate } from './drafts';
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
    'data-go': ({ button, value }) => follow(shell, button, screenNamed(value)),
    'data-signout': () => signOut(shell),
    ...commonClicks(shell),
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

export function listenToClicks(shell: Shell): void {
  answerClicks(shell, [shellClicks(shell), ...Object.values(screens).map(({ clicks }) => clicks ?? {})]);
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
  else {
    const place = 'inChosenPlace' in button.dataset ? chosenPlace(button, shell.app) : {};
    navigate(shell, screen, { ...paramsOf(button), ...place });
  }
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
  if (shared?.revision === revision) shell.renderPromise = render(shell);
}
