import { fields } from '../../../common/record';
import type { CollectionName, Stored } from './collections';

/** One record of a commit; null removes it. */
export type Change<Name extends CollectionName = CollectionName> = Name extends unknown
  ? { readonly collection: Name; readonly key: string; readonly record: Stored<Name> | null }
  : never;

/** Makes a `Change` where the collection's name is a variable, for which the compiler refuses an object literal. */
export function change<Name extends CollectionName>(
  collection: Name,
  key: string,
  record: Stored<Name> | null,
): Change;
export function change(collection: CollectionName, key: string, record: object | null): object {
  return { collection, key, record };
}

/** Where a core keeps its records: on the device, or in a server's own documents. */
export interface Store {
  /** The stored record itself. Whoever hands it on copies it. */
  get<Name extends CollectionName>(collection: Name, key: string): Stored<Name> | undefined;
  entries<Name extends CollectionName>(collection: Name): [string, Stored<Name>][];
  /** Keeps all changes, or throws and keeps none. Each record takes the place of the stored one. */
  commit(changes: readonly Change[]): void;
  /** For a store that others write to as well: takes over what they have written since it last looked. */
  catchUp?(): void;
}

/** An independent copy of a plain JSON value. */
export function copy<T>(value: T): T;
export function copy(value: unknown): unknown {
  if (typeof value !== 'object' || value === null) return value;
  if (Array.isArray(value)) return value.map(copy);
  // The spread takes over most fields in one go, and a field named __proto__ as a field like any other.
  const result: Record<string, unknown> = { ...fields(value) };
  for (const key of Object.keys(result)) {
    const member = result[key];
    if (typeof member === 'object' && member !== null) result[key] = copy(member);
  }
  return result;
}
