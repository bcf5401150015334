/** A record whose fields nobody has looked at yet. */
export type Unread = Readonly<Record<string, unknown>>;

/** The fields of `T` as a form, a store or another script may hand them over: any may be missing or wrong. */
export type Loose<T> = { readonly [K in keyof T]?: unknown };

export function isRecord(value: unknown): value is Unread {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** The value's fields, none when it is no record. */
export function fields(value: unknown): Unread {
  return isRecord(value) ? value : {};
}

/** The value when it is a list, else an empty one. */
export function list(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value : [];
}

/** A list as a store or a page that is still loading hands it over: missing, or with empty entries. */
export type Rows<T> = readonly (T | null | undefined)[] | null | undefined;

/** The entries of the list that are there. */
export function filled<T>(rows: Rows<T>): readonly T[] {
  const given: readonly (T | null | undefined)[] = Array.isArray(rows) ? rows : [];
  return given.flatMap((row) => (row ? [row] : []));
}

/** The table's own entry under `key`: a word such as "constructor", which every object knows, finds none. */
export function entryOf<T>(
  table: Readonly<Record<string, T>> | null | undefined,
  key: unknown,
): T | undefined {
  const name = String(key);
  return table && Object.hasOwn(table, name) ? table[name] : undefined;
}

/** The same names with other values. */
export function mapped<Name extends string, From, To>(
  record: Readonly<Record<Name, From>>,
  change: (value: From, name: Name) => To,
): Record<Name, To>;
export function mapped(record: object, change: (value: unknown, name: string) => unknown): object {
  return Object.fromEntries(Object.entries(record).map(([name, value]) => [name, change(value, name)]));
}
