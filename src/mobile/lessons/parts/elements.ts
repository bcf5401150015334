import type { Html } from '../../ui/html';

/** An element that the caller's own markup holds. */
export function elementIn<T extends Element>(root: Element, selector: string, kind: new () => T): T {
  const found = root.querySelector(selector);
  if (!(found instanceof kind)) throw new Error(`The dialog has no ${selector}`);
  return found;
}

/** Finds the elements that a dialog's markup names with `data-part`. */
export function partsOf(root: Element) {
  const of = <T extends Element>(name: string, kind: new () => T): T =>
    elementIn(root, `[data-part="${name}"]`, kind);
  return {
    of,
    block: (name: string) => of(name, HTMLElement),
    button: (name: string) => of(name, HTMLButtonElement),
    buttonsIn: (name: string) => [...of(name, HTMLElement).querySelectorAll('button')],
  };
}

export function fill(element: Element, markup: Html): void {
  element.innerHTML = markup.toString();
}

export function elementOf(markup: Html): HTMLElement {
  const holder = document.createElement('div');
  fill(holder, markup);
  return elementIn(holder, '*', HTMLElement);
}

/** A line that shows only while it has something to say. */
export function sayOrHide(line: HTMLElement, words: string | undefined): void {
  line.textContent = words ?? '';
  line.hidden = !words;
}

export function setDisabled(controls: readonly { disabled: boolean }[], disabled: boolean): void {
  for (const control of controls) control.disabled = disabled;
}

/** Marks one of the buttons as the current one; -1 marks none. */
export function markCurrent(buttons: readonly HTMLElement[], current: number, as: 'true' | 'step'): void {
  for (const [index, button] of buttons.entries()) {
    if (index === current) button.setAttribute('aria-current', as);
    else button.removeAttribute('aria-current');
  }
}

/** Calls back once the width has changed by 2 px or more and has then rested for 120 ms. */
export function watchWidth(element: HTMLElement, signal: AbortSignal, changed: () => void): void {
  if (signal.aborted || typeof ResizeObserver !== 'function') return;
  let lastWidth = element.clientWidth;
  let timer: ReturnType<typeof setTimeout> | undefined;
  const observer = new ResizeObserver(() => {
    if (Math.abs(element.clientWidth - lastWidth) < 2) return;
    lastWidth = element.clientWidth;
    clearTimeout(timer);
    timer = setTimeout(changed, 120);
  });
  observer.observe(element);
  signal.addEventListener('abort', () => {
    clearTimeout(timer);
    observer.disconnect();
  });
}
