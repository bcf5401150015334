import { text } from '../../common/text';

/** Markup in which every value stands escaped. */
export class Html {
  constructor(private readonly markup: string) {}

  toString(): string {
    return this.markup;
  }
}

/** Booleans are left out on purpose: `open && …` would print "false". Write `open ? … : ''` or `String(open)`. */
export type Part = Html | string | number | null | undefined | readonly Part[];

/**
 * Markup from a template. Whatever a value holds is shown as text, in an attribute too (which needs its quotes); only
 * other markup from here goes in as it is. Nothing stands for an absent value.
 */
export function html(strings: TemplateStringsArray, ...values: readonly Part[]): Html {
  return new Html(strings.map((string, index) => string + markupOf(values[index])).join(''));
}

/** For the HTML text of another module, which has escaped its records itself. */
export function trusted(markup: string | null | undefined): Html {
  return new Html(markup ?? '');
}

function markupOf(value: Part): string {
  if (value instanceof Html) return value.toString();
  // A stored record may hold an object where its type promises a text: only a real list is taken apart.
  if (Array.isArray(value)) return value.map(markupOf).join('');
  return escaped(value);
}

const references: Readonly<Record<string, string>> = {
  '&': '&amp;',
  '<': '&lt;',
  '>': '&gt;',
  '"': '&quot;',
  "'": '&#39;',
};

export function escaped(value: unknown): string {
  return text(value).replace(/[&<>"']/g, (character) => references[character] ?? '');
}
