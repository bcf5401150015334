/*
 * Opens and closes two panels, account and notifications, so that opening one first closes the
 * other. The account dialog is driven directly and its button's aria-expanded follows along, while
 * notifications go through a global that may be absent. Both close functions tell whether
 * something was open, and the listeners for outside clicks and Escape reuse them, so those ways
 * out leave the same state as a direct call.
 */
import type { Shell } from './shell';

const accountIn = (shell: Shell) => shell.app.querySelector<HTMLDialogElement>('#account-panel');

export function openAccount(shell: Shell): void {
  closeNotifications();
  const panel = accountIn(shell);
  if (panel && !panel.open) panel.showModal();
  markAccount(shell, true);
}

/** True when it was open. */
export function closeAccount(shell: Shell): boolean {
  const panel = accountIn(shell);
  if (!panel?.open) return false;
  panel.close();
  markAccount(shell, false);
  return true;
}

function markAccount({ app }: Shell, open: boolean): void {
  app.querySelector('[data-account]')?.setAttribute('aria-expanded', String(open));
}

export function openNotifications(shell: Shell): void {
  closeAccount(shell);
  globalThis.QuiloNotifications?.open();
}

/** True when it was open. */
export function closeNotifications(): boolean {
  return globalThis.QuiloNotifications?.close() ?? false;
}

/** A click beside an open panel, or Escape, closes it as its button does. */
export function listenToPanels(shell: Shell): void {
  const closes: Readonly<Record<string, () => boolean>> = {
    'quilo-notifications': closeNotifications,
    'account-panel': () => closeAccount(shell),
  };
  const closeOf = (target: EventTarget | null) =>
    target instanceof HTMLDialogElement && Object.hasOwn(closes, target.id) ? closes[target.id] : undefined;

  shell.app.addEventListener('click', (event) => {
    const close = closeOf(event.target);
    // A click on the backdrop has the dialog itself as its target, but so has one on the dialog's
    // own padding. Only the coordinates tell them apart.
    if (close && event.target instanceof Element && isOutside(event, event.target)) close();
  });
  // A cancel event does not bubble, so app hears it only in the capture phase.
  shell.app.addEventListener(
    'cancel',
    (event) => {
      const close = closeOf(event.target);
      if (!close) return;
      // Leaves the closing to close(), which for the account panel also resets aria-expanded.
      event.preventDefault();
      close();
    },
    true,
  );
}

function isOutside({ clientX, clientY }: MouseEvent, element: Element): boolean {
  const { left, right, top, bottom } = element.getBoundingClientRect();
  return clientX < left || clientX > right || clientY < top || clientY > bottom;
}
