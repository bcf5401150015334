import type { Shell } from './shell';

const settled = 180;
const gap = 12;
let timer: ReturnType<typeof setTimeout> | undefined;

/** Keeps the field in use in sight once the on-screen keyboard has come up. */
export function listenToKeyboard(shell: Shell): void {
  const fit = () => {
    clearTimeout(timer);
    timer = setTimeout(fitKeyboardField, settled);
  };
  window.addEventListener('quilo-ime-change', fit);
  window.addEventListener('resize', fit);
  shell.app.addEventListener('focusin', fit);
}

function fitKeyboardField(): void {
  const field = document.activeElement;
  if (!document.documentElement.classList.contains('ime-open') || !isTextField(field)) return;
  const top = (document.querySelector('header')?.getBoundingClientRect().bottom ?? 0) + gap;
  const box = field.getBoundingClientRect();
  if (box.top < top || box.bottom > window.innerHeight - gap) window.scrollBy({ top: box.top - top });
}

function isTextField(element: Element | null): element is HTMLElement {
  if (element instanceof HTMLInputElement) return element.type !== 'file';
  return (
    element instanceof HTMLTextAreaElement || (element instanceof HTMLElement && element.isContentEditable)
  );
}
