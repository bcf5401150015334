/**
 * A form value as a number: null and blank text count as 0, and whatever is not one whole decimal number
 * (a decimal comma, a trailing letter, hexadecimal) is NaN.
 */
export function numeric(value: unknown): number {
  if (typeof value === 'number') return value;
  if (value === null) return 0;
  if (typeof value !== 'string') return Number.NaN;
  const digits = value.trim();
  if (digits === '') return 0;
  return /^[+-]?(\d+(\.\d*)?|\.\d+)(e[+-]?\d+)?$/i.test(digits) ? Number(digits) : Number.NaN;
}

/** Whether the value is a number already, and a usable one; a text with digits is none. */
export function isNumber(value: unknown): value is number {
  return typeof value === 'number' && Number.isFinite(value);
}

/** The value as a finite number, null when it is missing, blank or no number. */
export function finite(value: unknown): number | null {
  const number = value === null || String(value).trim() === '' ? Number.NaN : numeric(value);
  return Number.isFinite(number) ? number : null;
}

/** The same of what somebody has typed, with a decimal comma or point. */
export const typedNumber = (typed: string): number | null => finite(typed.replace(',', '.'));

/** As Vietnamese writes it: "12.345,5". A count does without the language's tables, which take a slow phone long to load. */
export function numberText(value: number): string {
  return Number.isSafeInteger(value)
    ? String(value).replace(/\B(?=(\d{3})+$)/g, '.')
    : value.toLocaleString('vi-VN');
}
