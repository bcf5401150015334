import { fields } from '../../common/record';
import type { Params } from '../../runtime/phone';
import type { ScreenName } from '../../runtime/phone-screens';
import { html } from '../ui/html';
import { notifyFailure } from '../ui/notice';
import type { Shell } from './shell';

/** Every way of leaving a screen goes through here: it asks before a draft is thrown away. */
export function mayNavigate(shell: Shell, action: () => void): void {
  try {
    action();
  } catch (error) {
    if (fields(error).code === 'unsaved') {
      shell.pendingNavigation = action;
      ask(shell);
    } else {
      notifyFailure(error);
    }
  }
}

export function navigate(shell: Shell, screen: ScreenName, params: Params = {}): void {
  mayNavigate(shell, () => shell.runtime.go(screen, params));
}

const question = html`<section class="card" role="alertdialog" aria-modal="true" aria-labelledby="draft-title">
  <h2 id="draft-title">Thay đổi chưa lưu</h2>
  <p>Bỏ nháp và rời màn hình này?</p>
  <div class="actions">
    <button type="button" class="btn line" data-keep-draft>Ở lại</button>
    <button type="button" class="btn" data-discard-draft>Bỏ nháp</button>
  </div>
</section>`;

function ask(shell: Shell): void {
  closeQuestion(shell);
  const dialog = document.createElement('dialog');
  dialog.id = 'draft-dialog';
  dialog.className = 'modal-scrim';
  dialog.role = 'presentation';
  dialog.innerHTML = question.toString();
  dialog.addEventListener('cancel', () => keepDraft(shell));
  shell.app.append(dialog);
  dialog.showModal();
  dialog.querySelector<HTMLElement>('[data-keep-draft]')?.focus();
}

function closeQuestion({ app }: Shell): boolean {
  const dialog = app.querySelector<HTMLDialogElement>('#draft-dialog');
  // Closed first: that gives the focus back.
  dialog?.close();
  dialog?.remove();
  return dialog !== null;
}

/** True when the question was open. */
export function keepDraft(shell: Shell): boolean {
  shell.pendingNavigation = null;
  return closeQuestion(shell);
}

export function discardDraft(shell: Shell): void {
  const action = shell.pendingNavigation;
  keepDraft(shell);
  try {
    shell.runtime.discard();
    action?.();
  } catch (error) {
    notifyFailure(error);
  }
}
