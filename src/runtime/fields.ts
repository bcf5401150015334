import { text } from '../common/text';

type Field = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement;

/** Whether the attribute is what someone enters there: the tick of a box or button, the value of other fields. */
export function hasEntry(element: Element, name: string): element is Field {
  if (element instanceof HTMLInputElement) return name === (isTick(element) ? 'checked' : 'value');
  return name === 'value' && (element instanceof HTMLSelectElement || element instanceof HTMLTextAreaElement);
}

/** The same of a template's element, whose type may not be known yet. */
export function holdsEntry(tag: string, bound: readonly string[]): boolean {
  return /^(?:input|select|textarea)$/.test(tag) && (bound.includes('value') || bound.includes('checked'));
}

const isTick = (field: Field): field is HTMLInputElement => /^(?:checkbox|radio)$/.test(field.type);

/** The events of a field by which the page's own handlers learn of an entry. */
const answered = new WeakMap<EventTarget, readonly string[]>();
/** Fields to compare at the next render even though the page's value for them is the old one. */
const unsettled = new WeakSet<EventTarget>();
let composing: EventTarget | null = null;

/**
 * Renders when a field's own handlers have run and before the next key comes, so that an entry they refused goes even
 * though they changed nothing.
 */
export function watchFields(render: () => void): void {
  const settle = ({ target, type }: Event) => {
    if (!target) return;
    const answers = answered.get(target);
    if (!answers) unsettled.delete(target);
    if (!answers?.includes(type)) return;
    unsettled.add(target);
    render();
  };
  for (const type of ['input', 'change']) addEventListener(type, settle);
  addEventListener('compositionstart', ({ target }) => {
    composing = target;
  });
  addEventListener('compositionend', ({ target }) => {
    composing = null;
    // Some browsers report the last letters only after the end.
    if (target && unsettled.has(target)) setTimeout(render);
  });
}

/**
 * An entry stays until the page has another value for it. Writing moves the caret and breaks the composing of
 * Vietnamese letters, so it happens only where something differs.
 */
export function writeEntry(field: Field, value: unknown, changed: boolean, answers: readonly string[]): void {
  if (answers.length > 0) answered.set(field, answers);
  if (changed) unsettled.add(field);
  if (field === composing) return;
  // A choice can also go with what is around it: another radio button, other options.
  const isChoice = isTick(field) || field instanceof HTMLSelectElement;
  if (!unsettled.delete(field) && !(isChoice && answers.length > 0)) return;
  if (isTick(field)) field.checked = Boolean(value);
  else if (!shows(field, text(value))) field.value = text(value);
  if (field instanceof HTMLSelectElement && field.value !== text(value)) unsettled.add(field);
}

function shows(field: Field, value: string): boolean {
  if (field.value === value) return true;
  // "5.0" on the way to "5.05" is the number 5 to the page.
  return (
    field.type === 'number' && field.value !== '' && value !== '' && Number(field.value) === Number(value)
  );
}
