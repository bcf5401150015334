import { Editing } from '../../common/editing';
import { type Change, isSame } from '../../common/edits';
import { mapped } from '../../common/record';
import { text } from '../../common/text';
import type { Portal, PortalState } from '../portal';

type Control = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement;

function asControl(found: unknown): Control | undefined {
  const isControl =
    found instanceof HTMLInputElement ||
    found instanceof HTMLSelectElement ||
    found instanceof HTMLTextAreaElement;
  return isControl ? found : undefined;
}

const control = (id: string) => asControl(document.getElementById(id));
const isBox = (found: Control): found is HTMLInputElement => found.type === 'checkbox';

/** What a field holds, as typed. A box holds `on` or nothing, as does a field that doesn't show. */
export function entered(id: string): string {
  const found = control(id);
  return !found || (isBox(found) && !found.checked) ? '' : found.value;
}

export function write(id: string, value: unknown): void {
  const found = control(id);
  if (found && isBox(found)) found.checked = Boolean(value);
  else if (found) found.value = text(value);
}

export function pickedFile(id: string): File | undefined {
  const chooser = control(id);
  return chooser instanceof HTMLInputElement ? chooser.files?.[0] : undefined;
}

/** A stored value as the field would hold it. */
function shownIn(id: string, value: unknown): string {
  const found = control(id);
  if (found && isBox(found)) return value ? 'on' : '';
  return text(value);
}

/** A select without the choice would show nothing, and the next press would store that. */
function canHold(id: string, value: unknown): boolean {
  const found = control(id);
  return !(found instanceof HTMLSelectElement) || [...found.options].some((choice) => choice.value === value);
}

/** For a person: the label without the small words beside it, and of a select the choice as it reads. */
function described(id: string, value: string) {
  const found = control(id);
  const label = found?.labels?.[0]?.firstChild?.textContent?.trim() || found?.ariaLabel || id;
  if (found && isBox(found)) return { label, stored: value ? 'có' : 'không' };
  const choices = found instanceof HTMLSelectElement ? [...found.options] : [];
  return { label, stored: choices.find((choice) => choice.value === value)?.text ?? value };
}

/**
 * Fields that are not bound, by their element ids: filled once and read when they are saved, so that no render resets
 * them and a keystroke costs nothing.
 */
export function form<Name extends string>(ids: Readonly<Record<Name, string>>) {
  type Values = Readonly<Partial<Record<Name, unknown>>>;
  const read = () => mapped(ids, entered);
  const editing = new Editing<Record<Name, string>>(
    (name, stored) => described(ids[name], stored[name]),
    (stored, seen) => {
      for (const name in stored) {
        const isTyped = !isSame(entered(ids[name]), seen[name]);
        if (!isTyped && canHold(ids[name], stored[name])) write(ids[name], stored[name]);
      }
    },
  );
  /** A field may hold a value in other words, such as a text without its last line break. */
  let given = mapped(ids, () => '');
  let held = given;
  return {
    read,

    /** Empties the fields that the values leave out. */
    fill(values?: Values): void {
      mapped(ids, (id, name) => write(id, values?.[name]));
      given = mapped(ids, (id, name) => shownIn(id, values?.[name]));
      held = read();
      editing.fill(held);
    },

    /** What the record says by now otherwise than the form; null for a new one. See `Editing`. */
    changes(
      typed: Readonly<Partial<Record<Name, string>>>,
      stored: Values | null,
      isWritten = false,
    ): readonly Change[] {
      if (!stored) return editing.changes(typed, null);
      const now = mapped(ids, (id, name) => shownIn(id, stored[name]));
      return editing.changes(
        typed,
        mapped(now, (value, name) => (value === given[name] ? held[name] : value)),
        isWritten,
      );
    },

    /** What was sent last is stored, and the form stays open. */
    saved: (): void => editing.saved(),

    /** Whether nothing was typed since this was read, as while it was being saved. */
    holds: (values: Readonly<Record<Name, string>>): boolean =>
      JSON.stringify(read()) === JSON.stringify(mapped(ids, (_, name) => values[name])),

    /** Leads to the field that a refusal is about, and marks it until it is changed. */
    refuse(name: Name): void {
      const found = control(ids[name]);
      found?.setAttribute('aria-invalid', 'true');
      found?.addEventListener('input', () => found.removeAttribute('aria-invalid'), { once: true });
      found?.focus();
    },
  };
}

/** A field whose value the page holds: the `of` of the parts `field`, `select`, `textarea`, `search` and `filter`. */
export interface Bound {
  readonly value: string;
  readonly change: (event: Event) => void;
}

type TextName = {
  [Name in keyof PortalState]-?: string extends PortalState[Name]
    ? PortalState[Name] extends string
      ? Name
      : never
    : never;
}[keyof PortalState];

/** Binds a field to a text of the state. */
export function bound(page: Portal, name: TextName): Bound {
  return { value: page.state[name], change: onValue((value) => page.setState({ [name]: value })) };
}

export function onValue(take: (value: string) => void): (event: Event) => void {
  return ({ target }) => {
    const found = asControl(target);
    if (found) take(found.value);
  };
}

export function onTick(take: (isTicked: boolean) => void): (event: Event) => void {
  return ({ target }) => {
    if (target instanceof HTMLInputElement) take(target.checked);
  };
}

/** For a select whose choice is a write. Closed, it would choose at once on an arrow or a letter; these keys open it. */
export function openBeforeChoosing(event: KeyboardEvent): void {
  const { target, key, altKey, ctrlKey, metaKey } = event;
  const wouldChoose = /^(Arrow.+|Page.+|Home|End|\S)$/.test(key) && !altKey && !ctrlKey && !metaKey;
  if (!wouldChoose || !(target instanceof HTMLSelectElement)) return;
  event.preventDefault();
  target.showPicker?.();
}
