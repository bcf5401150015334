/** The entry of a list that has exactly one: of two candidates nobody knows which was meant. */
export function onlyOne<T>(found: readonly T[]): T | undefined {
  return found.length === 1 ? found[0] : undefined;
}

/** The rows under their keys, in the order of first appearance. Old web views have no `Map.groupBy`. */
export function groupedBy<T, Key>(rows: readonly T[], keyOf: (row: T) => Key): Map<Key, [T, ...T[]]> {
  const groups = new Map<Key, [T, ...T[]]>();
  for (const row of rows) {
    const key = keyOf(row);
    const group = groups.get(key);
    if (group) group.push(row);
    else groups.set(key, [row]);
  }
  return groups;
}
