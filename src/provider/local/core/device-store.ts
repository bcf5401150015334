import { fields, isRecord, type Unread } from '../../../common/record';
import type { CollectionName, Stored } from './collections';
import type { Environment } from './environment';
import { storageFailure } from './failure';
import type { Change, Store } from './store';

type Collections = Map<string, Map<string, Unread>>;
type AnyChange = { readonly collection: string; readonly key: string; readonly record: Unread | null };

/** The centre's records in memory, written whole to the device after every change. */
export class DeviceStore implements Store {
  private collections: Collections;
  /** What the device keeps beside the records. */
  beside: Unread = {};
  /** How a commit reaches the device. The phone replaces it, to keep more along with every change. */
  persist = (): void => this.write();
  /** Called when the records have been exchanged for another tab's, or a server's. */
  onReplaced = (): void => {};

  private readonly schemaVersion: unknown;
  private readonly device: Environment['device'];
  private readonly storeKey: string;
  /** The device's text when this tab last read or wrote it. */
  private seen: string | null = null;

  constructor(shipped: Unread, device: Environment['device'], storeKey: string) {
    this.device = device;
    this.storeKey = storeKey;
    this.schemaVersion = shipped.schemaVersion;
    this.collections = collectionsOf(shipped.collections);
    this.catchUp();
  }

  get<Name extends CollectionName>(collection: Name, key: string): Stored<Name> | undefined;
  get(collection: string, key: string): Unread | undefined {
    return this.collections.get(collection)?.get(key);
  }

  entries<Name extends CollectionName>(collection: Name): [string, Stored<Name>][];
  entries(collection: string): [string, Unread][] {
    return [...(this.collections.get(collection) ?? [])];
  }

  commit(changes: readonly Change[], persist = this.persist): void {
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

  private apply(changes: readonly AnyChange[]): void {
    for (const { collection, key, record } of changes) {
      const records = this.collections.get(collection) ?? new Map<string, Unread>();
      this.collections.set(collection, records);
      if (record) records.set(key, record);
      else records.delete(key);
    }
  }

  /**
   * Every tab writes the whole text, so one that wrote from old records would undo the others' work. A text that is
   * gone, unreadable or of another version of the demo data leaves the records as they are.
   */
  catchUp(): void {
    try {
      const kept = this.device.read(this.storeKey);
      if (kept === this.seen) return;
      this.seen = kept;
      const { collections, ...beside } = fields(JSON.parse(kept ?? 'null'));
      if (beside.schemaVersion !== this.schemaVersion || !isRecord(collections)) return;
      this.beside = beside;
      this.replace(collections);
    } catch {
      // Blocked storage shows at the next write, with a message.
    }
  }

  /** Takes over another set of records. */
  replace(collections: unknown): void {
    this.collections = collectionsOf(collections);
    this.onReplaced();
  }

  text(beside?: Unread): string {
    const collections = [...this.collections].map(([name, records]) => [name, Object.fromEntries(records)]);
    const { schemaVersion } = this;
    return JSON.stringify({ schemaVersion, collections: Object.fromEntries(collections), ...beside });
  }

  write(beside: Unread = {}): void {
    const text = this.text(beside);
    try {
      this.device.write(this.storeKey, text);
    } catch (cause) {
      throw storageFailure(cause);
    }
    this.seen = text;
    this.beside = beside;
  }
}

/** What is no record is dropped: a single `null` would break every read of its collection. */
function collectionsOf(stored: unknown): Collections {
  const recordsOf = (collection: unknown) =>
    Object.entries(fields(collection)).filter((entry): entry is [string, Unread] => isRecord(entry[1]));
  return new Map(
    Object.entries(fields(stored)).map(([name, records]) => [name, new Map(recordsOf(records))]),
  );
}
