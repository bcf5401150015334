import type { Rows } from '../../../common/record';
import { trimmed } from '../../../common/text';

/** The database takes no more values in one list condition. */
export const listLimit = 30;

/** Trimmed, each once, in the order given, without the empty ones. */
export function distinctIds(ids: Rows<string> | string): string[] {
  return [...new Set([ids ?? []].flat().map(trimmed))].filter(Boolean);
}

/** Asks about all chunks of the ids at once, and joins the answers in their order. */
export async function inChunks<T>(
  ids: readonly string[],
  ask: (chunk: readonly string[]) => Promise<readonly T[]>,
  size = listLimit,
): Promise<T[]> {
  const starts = Array.from({ length: Math.ceil(ids.length / size) }, (_, index) => index * size);
  return (await Promise.all(starts.map((start) => ask(ids.slice(start, start + size))))).flat();
}

/** The rows of several reads that run at once; one that is met again stays at its first place. */
export async function joined<T extends { readonly id: string }>(
  ...reads: readonly (Promise<Rows<T>> | Rows<T>)[]
): Promise<T[]> {
  const rows = new Map<string, T>();
  for (const found of await Promise.all(reads)) {
    for (const row of found ?? []) if (row && !rows.has(row.id)) rows.set(row.id, row);
  }
  return [...rows.values()];
}

export function pageSize(limit: unknown, { usual = 25, least = 1 } = {}): number {
  return Math.min(50, Math.max(least, Math.trunc(Number(limit)) || usual));
}

/** For the lists that stand inside a page or dialog. */
export const shortPages = { usual: 20, least: 5 };

/** Whether a search text could be a record's id. */
export const couldBeId = (typed: string, longest: number) =>
  /^[\w-]+$/.test(typed) && typed.length <= longest;
