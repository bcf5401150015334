type Field = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement;

export function isField(element: Element): element is Field {
  return (
    element instanceof HTMLInputElement ||
    element instanceof HTMLSelectElement ||
    element instanceof HTMLTextAreaElement
  );
}

const handled = new WeakSet<EventTarget>();
/** Fields to compare at the next render even though the page's value for them is the old one. */
const unsettled = new WeakSet<EventTarget>();
let composing: EventTarget | null = null;

/** Renders after a field's own handler has run, so that an entry it refused goes even when it changed nothing. */
export function watchFields(root: Element, render: () => void): void {
  const settle = ({ target }: Event) => {
    if (!target) return;
    if (handled.has(target)) unsettled.add(target);
    if (unsettled.has(target)) render();
  };
  const compose = (event: Event) => {
    composing = event.type === 'compositionstart' ? event.target : null;
    if (!composing) settle(event);
  };
  for (const type of ['input', 'change']) root.addEventListener(type, settle, true);
  for (const type of ['compositionstart', 'compositionend']) root.addEventListener(type, compose, true);
}

/**
 * What someone types stays until the page has another value for the field. Writing moves the caret and breaks the
 * composing of Vietnamese letters, so it happens only where something differs.
 */
export function writeValue(field: Field, value: string, before: unknown, hasHandler: boolean): void {
  if (hasHandler) handled.add(field);
  if (value !== before) unsettled.add(field);
  if (field === composing) return;
  // A list of options loses its choice when the options change.
  const compare = unsettled.delete(field) || field instanceof HTMLSelectElement;
  if (compare && !shows(field, value)) field.value = value;
}

function shows(field: Field, value: string): boolean {
  if (field.value === value) return true;
  // "5.0" on the way to "5.05" is the number 5 to the page.
  return (
    field.type === 'number' && field.value !== '' && value !== '' && Number(field.value) === Number(value)
  );
}
