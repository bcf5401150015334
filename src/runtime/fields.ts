import { text } from '../common/text';
import type { Renders } from './logic';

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

/** How a field is joined to the page. */
export interface Wiring {
  /** The events by which the page's own handlers learn of an entry. */
  readonly answers: readonly string[];
  /** The names of the view that its attributes and handlers come from. */
  readonly sources: readonly string[];
}

const wired = new WeakMap<EventTarget, Wiring>();
/** Fields to compare at the next render even though the page's value for them is the old one. */
const unsettled = new WeakSet<EventTarget>();
let composing: EventTarget | null = null;

/**
 * Renders when a field's own handlers have run and before the next key comes, so that an entry they refused goes even
 * though they changed nothing.
 */
export function watchFields(renders: Renders): void {
  const settle = (event: Event) => {
    const { target, type } = event;
    if (!target) return;
    const wiring = wired.get(target);
    if (!wiring) unsettled.delete(target);
    if (!wiring?.answers.includes(type)) return;
    unsettled.add(target);
    if (event instanceof InputEvent) renders.afterLetter(wiring.sources);
    else renders.now();
  };
  for (const type of ['input', 'change']) addEventListener(type, settle);
  addEventListener('compositionstart', ({ target }) => {
    composing = target;
  });
  addEventListener('compositionend', ({ target }) => {
    composing = null;
    // Some browsers report the last letters only after the end.
    setTimeout(() => {
      if (target && unsettled.has(target) && !renders.due)
        renders.afterLetter(wired.get(target)?.sources ?? []);
    });
  });
}

/**
 * An entry stays until the page has another value for it. Writing moves the caret and breaks the composing of
 * Vietnamese letters, so it happens only where something differs.
 */
export function writeEntry(field: Field, value: unknown, changed: boolean, wiring: Wiring): void {
  const isAnswered = wiring.answers.length > 0;
  if (isAnswered) wired.set(field, wiring);
  if (changed) unsettled.add(field);
  if (field === composing) return;
  // A choice can also go with what is around it: another radio button, other options.
  const isChoice = isTick(field) || field instanceof HTMLSelectElement;
  if (!unsettled.delete(field) && !(isChoice && isAnswered)) return;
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
