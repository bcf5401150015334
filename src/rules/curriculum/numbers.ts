/*
 * Reads the number text of a catalogue row and derives labels, covered session numbers and totals
 * from it. Everything goes through `sessionSpan`, so its limits decide alike what is labelled,
 * counted and linked as a place in the timetable. Rows that it cannot place are not dropped: they
 * carry null bounds and zero sessions, and the totals count them as extras.
 */
import { finite } from '../../common/number';
import { filled, type Rows } from '../../common/record';
import { trimmed } from '../../common/text';
import type { CatalogSession } from '../../curriculum-tables';

/** How a catalogue row's number reads. Only `one` and `range` are places in the timetable. */
type SessionSpan = {
  readonly sessions: number;
  readonly label: string;
} & (
  | { readonly form: 'one' | 'range'; readonly start: number; readonly end: number }
  | { readonly form: 'none' | 'extra'; readonly start: null; readonly end: null }
);

/** Two or more sessions taught as one; a longer or backward range is a slip of the catalogue. */
const longestRange = 5;
const highestSession = 500;

export function sessionSpan(no: unknown): SessionSpan {
  const written = trimmed(no);
  if (written === '') return { form: 'none', start: null, end: null, sessions: 0, label: '' };
  if (/^\d+$/.test(written)) {
    const number = Number(written);
    // The label comes from the parsed number, so leading zeros go: `007` reads 7.
    return { form: 'one', start: number, end: number, sessions: 1, label: String(number) };
  }
  // A text that does not fit leaves both parts undefined and the numbers below NaN. Every
  // comparison with NaN is false, so the text ends as an extra.
  const [, first, second] = /^(\d+)\s*[-–—]\s*(\d+)$/.exec(written) ?? [];
  const start = Number(first);
  const end = Number(second);
  // Both ends count: 71-72 gives 72 - 71 + 1 = 2.
  const sessions = end - start + 1;
  if (start >= 1 && end <= highestSession && sessions >= 1 && sessions <= longestRange)
    return { form: 'range', start, end, sessions, label: `${start}–${end}` };
  return { form: 'extra', start: null, end: null, sessions: 0, label: written.replace(/[–—]/g, '-') };
}

export function sessionItemLabel(no: unknown): string {
  const span = sessionSpan(no);
  if (span.form === 'extra') return 'Bổ trợ';
  if (span.form === 'none') return 'Buổi học';
  return `Buổi ${span.label}`;
}

/** Every session number that the row covers. */
export function numbersOf(no: unknown): number[] {
  // Extras and blanks have a null start and yield no numbers, so nothing can be matched to them.
  // `2-4` yields 2, 3 and 4.
  const { start, sessions } = sessionSpan(no);
  return start === null ? [] : Array.from({ length: sessions }, (_, index) => start + index);
}

interface CatalogCount {
  readonly declared: number | null;
  readonly items: number;
  readonly covered: number;
  readonly extras: number;
  readonly label: string;
}

export function catalogCount(rows: Rows<CatalogSession>, declaredCount?: unknown): CatalogCount {
  const spans = filled(rows).map((row) => sessionSpan(row.no));
  const numbered = spans.filter((span) => span.start !== null);
  const items = numbered.length;
  const extras = spans.length - items;
  const covered = numbered.reduce((sum, span) => sum + span.sessions, 0);
  const given = finite(declaredCount);
  // Zero and negative counts are treated like a missing one.
  const declared = given !== null && given > 0 ? given : null;
  // The items are named only where they differ from the declared count: 3 declared over 2 items
  // reads `3 buổi · 2 mục`.
  const main = declared !== null && declared !== items ? `${declared} buổi · ${items} mục` : `${items} buổi`;
  return { declared, items, covered, extras, label: extras ? `${main} · ${extras} buổi bổ trợ` : main };
}

/** The highest session number: 0 when no row is numbered, null without rows. */
export function catalogSessionMax(rows: Rows<CatalogSession>): number | null {
  const given = filled(rows);
  return given.length === 0 ? null : Math.max(0, ...given.map((row) => sessionSpan(row.no).end ?? 0));
}
