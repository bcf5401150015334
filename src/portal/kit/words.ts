import { text } from '../../common/text';

/** 2027-04-21 as 21/04/2027. */
export const dayFirst = (date: string | undefined): string => text(date).split('-').reverse().join('/');

/** One line of those parts that are there. */
export const dotted = (...parts: readonly unknown[]): string => parts.filter(Boolean).join(' · ');
