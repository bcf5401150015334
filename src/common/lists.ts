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

interface Person {
  readonly name: string;
  readonly uid?: string;
  readonly key?: string;
}

const idOf = ({ uid, key = '' }: Person) => uid || key;

/** What tells a person from the namesakes in a list; nothing where the name stands alone. */
export function namesakeCode(person: Person, people: readonly Person[]): string {
  const isNamesake = (other: Person) => other.name === person.name && idOf(other) !== idOf(person);
  return person.name && people.some(isNamesake) ? ` · mã …${idOf(person).slice(-4)}` : '';
}

/** For lists where one is marked, withdrawn or written about: nobody takes a learner for their namesake. */
export function toldApart<Row extends Person>(people: readonly Row[]): readonly Row[] {
  return people.map((person) => ({ ...person, name: person.name + namesakeCode(person, people) }));
}
