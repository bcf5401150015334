/** Every paint replaces the page's elements, and the browser drops the focus with them. This puts it back. */

/** Finds a control again after a paint: what it is, and which one among its likes. */
export interface FocusMark {
  readonly kind: string;
  readonly index: number;
  /** A button of the screen itself, not of the frame around it. */
  readonly isScreenButton: boolean;
}

export function markFocus(app: HTMLElement): FocusMark | undefined {
  const { activeElement } = document;
  const control = (activeElement?.matches('body, :disabled') && savingButton(app)) || activeElement;
  if (!(control instanceof HTMLElement) || !app.contains(control)) return undefined;
  const kind = kindOf(control);
  return {
    kind,
    index: controlsOf(app, kind).indexOf(control),
    isScreenButton: control.matches('main button'),
  };
}

/** A form that is being saved is disabled, and loses the focus. In a list it closes, and what had opened it stays. */
function savingButton(app: HTMLElement): Element | null | undefined {
  const form = app.querySelector('form[aria-busy=true]');
  const card = form?.closest('[data-inline-panel]')?.parentElement;
  return card ? card.querySelector('[data-inline-editor]') : form?.querySelector('button[type=submit]');
}

/** Without a mark, or when its control is gone, the focus goes to the screen's title. */
export function restoreFocus(app: HTMLElement, mark?: FocusMark): void {
  if (mark) controlsOf(app, mark.kind)[mark.index]?.focus({ preventScroll: true });
  // A dialog outside the app, such as the viewer, keeps the focus that it has.
  if (document.activeElement === document.body) focusHeading(app.querySelector('h1'));
}

function focusHeading(heading: HTMLElement | null): void {
  if (!heading) return;
  heading.tabIndex = -1;
  heading.focus({ preventScroll: true });
}

function kindOf(control: HTMLElement): string {
  return JSON.stringify([control.localName, control.getAttribute('name'), control.dataset]);
}

function controlsOf(app: HTMLElement, kind: string): readonly HTMLElement[] {
  const controls = app.querySelectorAll<HTMLElement>('a, button, input, select, summary, textarea');
  return [...controls].filter((control) => kindOf(control) === kind);
}
