import { text } from '../common/text';
import { hasEntry, type Wiring, writeEntry } from './fields';
import { changeStyle, stateMark } from './style';

/** The attributes of one template element, apart from its event handlers. */
export interface Attributes {
  readonly fixed: readonly (readonly [name: string, value: string])[];
  readonly bound: readonly string[];
  readonly wiring: Wiring;
}

const written = new WeakMap<Element, readonly unknown[]>();

/** Writes what has changed since the last render and nothing else: other modules write on the same elements. */
export function writeAttributes(element: Element, attributes: Attributes, values: readonly unknown[]): void {
  const { fixed, bound, wiring } = attributes;
  const before = written.get(element);
  if (before && bound.length === 0) return;
  if (!before) for (const [name, value] of fixed) write(element, name, value);
  for (let place = 0; place < bound.length; place++) {
    const name = bound[place] ?? '';
    const value = values[place];
    const changed = !before || value !== before[place];
    if (hasEntry(element, name)) writeEntry(element, value, changed, wiring);
    else if (changed && before) rewrite(element, name, value, before[place]);
    else if (changed) write(element, name, value);
  }
  // Remembered last: if writing one value throws, the next render tries them all again.
  written.set(element, values);
}

function write(element: Element, name: string, value: unknown): void {
  if (name === 'style-hover') mark(element, 'hover', text(value));
  else if (name === 'style-focus') mark(element, 'focus', text(value));
  else {
    const written = attributeText(name, value);
    if (written === null) element.removeAttribute(name);
    else element.setAttribute(name, written);
  }
}

function rewrite(element: Element, name: string, value: unknown, before: unknown): void {
  if (name === 'style' && (element instanceof HTMLElement || element instanceof SVGElement))
    changeStyle(element.style, text(value), text(before));
  else if (name === 'class') changeClasses(element.classList, text(value), text(before));
  else write(element, name, value);
}

function changeClasses(classes: DOMTokenList, value: string, before: string): void {
  const names = (list: string) => list.split(/\s+/).filter(Boolean);
  classes.remove(...names(before));
  classes.add(...names(value));
}

function mark(element: Element, state: 'hover' | 'focus', css: string): void {
  if (css) element.setAttribute(`data-style-${state}`, stateMark(state, css));
  else element.removeAttribute(`data-style-${state}`);
}

const addresses = new Set(['href', 'src', 'action', 'formaction', 'data', 'xlink:href']);
/** Attributes that know "true" and "false" as words; elsewhere false means that the attribute is absent. */
const spelledOut = /^(?:aria-|data-|(?:draggable|spellcheck|contenteditable)$)/i;

function attributeText(name: string, value: unknown): string | null {
  // Without a value of its own, a choice would have its text for one.
  if (name === 'value' && (value === null || value === undefined)) return '';
  if (value === null || value === undefined || typeof value === 'function') return null;
  if (typeof value === 'boolean' && !spelledOut.test(name)) return value ? '' : null;
  const written = text(value);
  return addresses.has(name.toLowerCase()) && runsScript(written) ? null : written;
}

/** Browsers pass over white space and control characters in an address, so `java\nscript:` runs as well. */
function runsScript(address: string): boolean {
  return /^javascript:/i.test(address.replace(/[\p{Cc}\p{Z}]/gu, ''));
}
