import { finite } from '../../common/number';
import { filled, type Loose, type Rows } from '../../common/record';
import { collation, text } from '../../common/text';
import type { Session } from '../../records';

/** One language for every machine, so that the server and all pages list sessions alike. */
const byId = collation('en');

export function sortSessions<T extends Loose<Session>>(rows: Rows<T>): T[] {
  return [...filled(rows)].sort((a, b) => byTime(a, b) || byId(text(a.id), text(b.id)));
}

/** By date, then by start. */
export function byTime(a: Loose<Session>, b: Loose<Session>): number {
  const [dateA, dateB] = [text(a.date), text(b.date)];
  if (dateA !== dateB) return dateA < dateB ? -1 : 1;
  return (finite(a.startMin) ?? 0) - (finite(b.startMin) ?? 0);
}
