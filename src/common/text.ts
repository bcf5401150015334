/** The value as text; null and undefined give empty text. */
export function text(value: unknown): string {
  return value === null || value === undefined ? '' : String(value);
}

/** The value as text without white space at its ends. */
export function trimmed(value: unknown): string {
  return text(value).trim();
}

/** On one line: every run of white space is one blank, and none stands at the ends. */
export function collapsed(value: unknown): string {
  return trimmed(value).replace(/\s+/g, ' ');
}

/** Without Vietnamese marks: "Đỗ" is "Do". */
export function unmarked(value: unknown): string {
  const written = text(value);
  // A search asks this of every code and address of a list, and those have no marks.
  if (/^[ -~]*$/.test(written)) return written;
  return written
    .normalize('NFD')
    .replace(/[\u0300-\u036f]/g, '')
    .replace(/đ/g, 'd')
    .replace(/Đ/g, 'D');
}

/** Folded for search: no Vietnamese marks, lower case, trimmed. */
export function fold(value: unknown): string {
  return unmarked(value).toLowerCase().trim();
}

/** Orders texts by their characters, as dates and ids want it; names want the order of their language. */
export function compareText(a: string, b: string): number {
  if (a === b) return 0;
  return a < b ? -1 : 1;
}

/**
 * Orders texts as the language does, by default the device's. The tables behind it cost a slow phone some 50 ms, so
 * they are made when the first list is sorted, not while the page loads.
 */
export function collation(language?: string): (a: string, b: string) => number {
  let collator: Intl.Collator | undefined;
  return (a, b) => {
    collator ??= new Intl.Collator(language);
    return collator.compare(a, b);
  };
}
