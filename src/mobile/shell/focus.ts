/** Every paint replaces the page's elements, and the browser drops the focus with them. This puts it back. */

/** Finds a control again after a paint: what it is, and which one among its likes. */
export interface FocusMark {
  readonly kind: string;
  readonly index: number;
  /** A button of the screen itself, not of the frame around it. */
  readonly isScreenButton: boolean;
}

export function markFocus(app: HTMLElement): FocusMark | undefined {
  const control = document.activeElement;
  if (!(control instanceof HTMLElement) || !app.contains(control)) return undefined;
  const kind = kindOf(control);
  return {
    kind,
    index: controlsOf(app, kind).indexOf(control),
    isScreenButton: control.matches('main button'),
  };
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
