import { text, trimmed } from './text';

/** 2027-04-21 as 21/04/2027. */
export const dayFirst = (date: unknown): string => text(date).split('-').reverse().join('/');

/** One line of those parts that are there. */
export const dotted = (...parts: readonly unknown[]): string => parts.filter(Boolean).join(' · ');

export const twoDigits = (number: number | string): string => String(number).padStart(2, '0');

/** The first letters of the last two words, which in a Vietnamese name are the given names. */
export function initials(name: unknown): string {
  const words = trimmed(name).split(/\s+/).slice(-2);
  return words
    .map(([first]) => first)
    .join('')
    .toUpperCase();
}
