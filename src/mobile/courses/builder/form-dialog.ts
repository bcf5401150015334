import { elementIn } from '../../lessons/parts/elements';
import { type Html, html } from '../../ui/html';
import { messageOf } from '../../ui/notice';
import { type Modal, writeStatus } from '../modal';

export function statusLine(hook: 'create' | 'upload' | 'attach' | 'deliver'): Html {
  return html`<p class="cb-status" role="status" data-${hook}-status></p>`;
}

export function statusOf({ dialog }: Modal): HTMLElement {
  return elementIn(dialog, '.cb-status', HTMLElement);
}

/** Runs a step with the dialog held. A failure shows in it, and it stays open for another try. */
export async function tryStep(modal: Modal, step: () => Promise<void>): Promise<void> {
  if (modal.isHeld) return;
  writeStatus(statusOf(modal), '');
  await modal.hold(step).catch((error) => writeStatus(statusOf(modal), messageOf(error), 'failure'));
}

/** The form is read before the dialog is held: disabled fields have no values. */
export function onSubmit(modal: Modal, step: (data: FormData) => Promise<void>): void {
  const form = elementIn(modal.dialog, 'form', HTMLFormElement);
  form.addEventListener('submit', (event) => {
    event.preventDefault();
    const data = new FormData(form);
    void tryStep(modal, () => step(data));
  });
}
