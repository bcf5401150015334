/** How somebody is asked before typed text is thrown away. */
import { html } from './html';

const question = html`<section class="card" role="alertdialog" aria-modal="true" aria-labelledby="draft-title">
  <h2 id="draft-title">Thay đổi chưa lưu</h2>
  <p>Bỏ nháp và rời màn hình này?</p>
  <div class="actions">
    <button type="button" class="btn line" data-keep-draft>Ở lại</button>
    <button type="button" class="btn" data-discard-draft>Bỏ nháp</button>
  </div>
</section>`;

/** Lies over whatever is open. The returned call answers that the user stays; false when the question has gone. */
export function askToDiscard(within: HTMLElement, keep: () => void, discard: () => void): () => boolean {
  const dialog = document.createElement('dialog');
  dialog.id = 'draft-dialog';
  dialog.className = 'modal-scrim';
  dialog.role = 'presentation';
  dialog.innerHTML = question.toString();
  const answer = (action: () => void) => () => {
    if (!dialog.isConnected) return false;
    // Closed first: that gives the focus back.
    dialog.close();
    dialog.remove();
    action();
    return true;
  };
  const stay = dialog.querySelector<HTMLElement>('[data-keep-draft]');
  stay?.addEventListener('click', answer(keep));
  dialog.addEventListener('cancel', answer(keep));
  dialog.querySelector('[data-discard-draft]')?.addEventListener('click', answer(discard));
  within.append(dialog);
  dialog.showModal();
  stay?.focus();
  return answer(keep);
}

/** A reload or a closed page asks too, in the browser's own words. */
export function askBeforeUnload(isUnsaved: () => boolean, signal?: AbortSignal): void {
  const ask = (event: BeforeUnloadEvent) => {
    if (!isUnsaved()) return;
    event.preventDefault();
    // Older web views ask only when this is set.
    event.returnValue = true;
  };
  window.addEventListener('beforeunload', ask, { signal });
}
