const REACHABLE = 'a[href], button, input, select, textarea, [tabindex]';

/**
 * Called during a render, runs the step when that render and those that it asked for are done. The next frame would be
 * too late: a slow phone takes keystrokes before it, which a form's fill would overwrite or a moved focus would mislead.
 */
export const onceDrawn = (step: () => void): void => queueMicrotask(step);

/** What Tab reaches inside a dialog or a drawer. */
function stops(box: Element): HTMLElement[] {
  return [...box.querySelectorAll<HTMLElement>(REACHABLE)].filter(
    (element) =>
      element.tabIndex >= 0 && !element.matches(':disabled') && element.getClientRects().length > 0,
  );
}

/** Leads Tab round inside the box, and into it from outside. */
export function keepTabInside(box: Element, event: KeyboardEvent): void {
  const all = stops(box);
  const [first] = all;
  const last = all.at(-1);
  const focused = document.activeElement;
  const leaves = !box.contains(focused) || focused === (event.shiftKey ? first : last);
  if (!leaves) return;
  event.preventDefault();
  (event.shiftKey ? last : first)?.focus();
}

/** The first field of a form or, where there is none, the element with the id. */
export function focusFirstField(box: Element, otherwise: string): void {
  const fields = box.querySelectorAll<HTMLElement>('input:not([type="hidden"]), select, textarea');
  const first = [...fields].find((field) => !field.matches(':disabled') && field.getClientRects().length > 0);
  (first ?? document.getElementById(otherwise))?.focus();
}

/** A refusal that is too long for its place scrolls by itself, so it takes the focus for those without a pointer. */
export function letNotesScroll(box: Element | null): void {
  for (const note of box?.querySelectorAll<HTMLElement>('.lms-note[role]') ?? []) {
    if (note.scrollHeight > note.clientHeight) note.tabIndex = 0;
    else note.removeAttribute('tabindex');
  }
}

let held: { readonly overflow: string; readonly paddingRight: string } | undefined;

/** Holds the page still while a dialog or a drawer lies over it. */
export function holdPage(still: boolean): void {
  const { style } = document.body;
  if (still && !held) {
    const { overflow, paddingRight } = style;
    held = { overflow, paddingRight };
    // Where the scrollbar takes room, its going must not push the page aside.
    const scrollbar = innerWidth - document.documentElement.clientWidth;
    Object.assign(style, { overflow: 'hidden', paddingRight: `${scrollbar}px` });
  } else if (!still && held) {
    Object.assign(style, held);
    held = undefined;
  }
}
