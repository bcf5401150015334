import { fields, type Unread } from '../../../common/record';
import type { Environment } from './environment';
import { storageFailure } from './failure';

export type StoredRecord = Unread;
type Collection = Record<string, StoredRecord>;
export type Collections = Record<string, Collection>;

/** One record of a commit; null removes it. */
export interface Change {
  readonly collection: string;
  readonly key: string;
  readonly record: StoredRecord | null;
}

/** The centre's records in memory, written whole to the device after every change. */
export class Store {
  private collections: Collections;
  /** What the device keeps beside the records. */
  readonly beside: Unread;
  private readonly schemaVersion: unknown;
  private readonly device: Environment['device'];
  private readonly storeKey: string;

  constructor(shipped: StoredRecord, device: Environment['device'], storeKey: string) {
    this.device = device;
    this.storeKey = storeKey;
    this.schemaVersion = shipped.schemaVersion;
    const { collections, ...beside } = this.deviceCopy() ?? { collections: shipped.collections };
    this.collections = bare(collections);
    this.beside = beside;
  }

  /** What this device kept, unless it belongs to another edition of the demo data. */
  private deviceCopy(): Unread | undefined {
    try {
      const kept = fields(JSON.parse(this.device.read(this.storeKey) ?? 'null'));
      return kept.schemaVersion === this.schemaVersion && kept.collections ? kept : undefined;
    } catch {
      return undefined;
    }
  }

  /** The stored record itself. Whoever hands it on copies it. */
  get(collection: string, key: string): StoredRecord | undefined {
    return this.collections[collection]?.[key];
  }

  entries(collection: string): [string, StoredRecord][] {
    return Object.entries(this.collections[collection] ?? {});
  }

  /** Applies all changes and keeps them on the device, or none of them. */
  commit(changes: readonly Change[], persist: () => void): void {
    const before = changes.map(({ collection, key }) => ({
      collection,
      key,
      record: this.get(collection, key) ?? null,
    }));
    this.apply(changes);
    try {
      persist();
    } catch (error) {
      this.apply(before.reverse());
      throw error;
    }
  }

  private apply(changes: readonly Change[]): void {
    for (const { collection, key, record } of changes) {
      this.collections[collection] ??= Object.create(null) as Collection;
      const records = this.collections[collection];
      if (record) records[key] = record;
      else delete records[key];
    }
  }

  text(beside?: Unread): string {
    return JSON.stringify({ schemaVersion: this.schemaVersion, collections: this.collections, ...beside });
  }

  persist(beside?: Unread): void {
    try {
      this.device.write(this.storeKey, this.text(beside));
    } catch (cause) {
      throw storageFailure(cause);
    }
  }

  /** Takes over another set of records, as a shared centre sends them. */
  replace(collections: unknown): void {
    this.collections = bare(collections);
  }
}

/** Without a prototype, so that a record named `constructor` or `__proto__` is a record like any other. */
function bare(collections: unknown): Collections {
  const result: Collections = Object.create(null);
  if (typeof collections !== 'object' || collections === null) return result;
  for (const [name, records] of Object.entries(collections)) {
    result[name] = Object.assign(Object.create(null), records);
  }
  return result;
}

/** An independent copy of a plain JSON value. */
export function copy<T>(value: T): T {
  if (typeof value !== 'object' || value === null) return value;
  if (Array.isArray(value)) return value.map(copy) as T;
  // The spread takes over most fields in one go, and a field named __proto__ as a field like any other.
  const result: Record<string, unknown> = { ...fields(value) };
  for (const key of Object.keys(result)) {
    const member = result[key];
    if (typeof member === 'object' && member !== null) result[key] = copy(member);
  }
  return result as T;
}
