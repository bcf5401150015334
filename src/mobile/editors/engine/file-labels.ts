import { own } from '../../ui/own';
import { noFile } from '../parts/form';

/** The browser's own words for a picker follow the device's language, so ours stand in their place. */
export function listenToFilePickers(app: HTMLElement): void {
  app.addEventListener('change', ({ target }) => {
    if (target instanceof HTMLInputElement && target.type === 'file') relabel(target);
  });
  afterReset(app, (form) => {
    for (const picker of form.querySelectorAll<HTMLInputElement>('input[type=file]')) relabel(picker);
  });
}

function relabel(picker: HTMLInputElement): void {
  const slot = picker.parentElement?.querySelector('[data-file-name]');
  if (slot) slot.innerHTML = own(picker.files?.[0]?.name, noFile).toString();
}

/** The `reset` event comes before the fields have their first values again. */
export function afterReset(app: HTMLElement, listener: (form: HTMLFormElement) => void): void {
  app.addEventListener('reset', ({ target }) => {
    if (target instanceof HTMLFormElement) requestAnimationFrame(() => listener(target));
  });
}
