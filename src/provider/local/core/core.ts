import type { Unread } from '../../../common/record';
import type { DataOperations, ProviderState } from '../../contract';
import type { CollectionName, Stored, StoredRow } from './collections';
import type { Environment } from './environment';
import { Failure, refusal } from './failure';
import { figuresFor } from './figures';
import { Rights } from './rights';
import { type Change, change, copy, type Store } from './store';

/** The operations, typed so that a call by a variable name keeps that operation's arguments and answer. */
type Operations = {
  [N in keyof DataOperations]?: (...args: Parameters<DataOperations[N]>) => ReturnType<DataOperations[N]>;
};

export interface Settings {
  /** Under this key the device remembers who is signed in. Editions on one origin use different ones. */
  readonly accountKey: string;
}

/**
 * What all operations of an offline provider share: the state, the store, the rights and the finished table of
 * operations, through which they call each other. An edition (portal or phone) that replaces `scope` or
 * `readFile` replaces it for every operation.
 */
export class Core<Kept extends Store = Store> {
  readonly environment: Environment;
  readonly settings: Settings;
  /** The demo data file, for its accounts and packaged files. */
  readonly shipped: Unread;
  readonly store: Kept;
  readonly rights: Rights;
  readonly operations: Partial<DataOperations> = {};

  state: ProviderState = { ...anonymous };
  fileEpoch = 0;
  /** The storage path behind each address that was handed out. */
  readonly openFiles = new Map<string, string>();
  private listeners: ((state: ProviderState) => void)[] = [];

  /** The rows that the signed user may see. */
  scope: <Name extends CollectionName>(collection: Name, filters?: Unread) => StoredRow<Name>[];
  /** The bytes that the device keeps under a storage path. */
  readFile: (path: string, signal?: AbortSignal) => Promise<Blob | undefined>;

  constructor(store: Kept, shipped: Unread, environment: Environment, settings: Settings) {
    this.shipped = shipped;
    this.environment = environment;
    this.settings = settings;
    this.store = store;
    this.rights = new Rights(this);
    this.scope = (collection, filters) => this.rights.scope(collection, filters);
    this.readFile = (path) => environment.files.read(path);
  }

  /** How operations call each other: an edition may have put its own in the table. */
  call<N extends keyof DataOperations>(
    name: N,
    ...args: Parameters<DataOperations[N]>
  ): ReturnType<DataOperations[N]> {
    const operations: Operations = this.operations;
    const operation = operations[name];
    if (!operation) throw refusal();
    return operation(...args);
  }

  subscribe(listener: (state: ProviderState) => void): () => void {
    this.listeners = [...this.listeners, listener];
    listener(this.state);
    return () => {
      this.listeners = this.listeners.filter((other) => other !== listener);
    };
  }

  emit(): void {
    for (const listener of this.listeners) listener(this.state);
    this.environment.announce(this.state);
  }

  /** Closes every opened file and makes reads and writes that are still under way stale. */
  dropOpenFiles(): void {
    this.fileEpoch += 1;
    this.closeOpenFiles();
  }

  /** All of them, or those that are no longer to be read. */
  closeOpenFiles(mayRead: (path: string) => boolean = () => false): void {
    for (const [url, path] of this.openFiles) {
      if (mayRead(path)) continue;
      this.environment.urls.revoke(url);
      this.openFiles.delete(url);
    }
  }

  /**
   * For an operation that waits. The returned check fails as `stale` when the user has changed or the open files were
   * dropped since, and brings in what another tab wrote meanwhile.
   */
  guard(message: string): () => void {
    const { uid, role } = this.state.user ?? {};
    const epoch = this.fileEpoch;
    return () => {
      this.store.catchUp?.();
      const now = this.state.user;
      if (now?.uid !== uid || now?.role !== role || this.fileEpoch !== epoch) {
        throw new Failure('stale', message);
      }
    };
  }

  /** An independent copy of one record with its key, or null. */
  doc<Name extends CollectionName>(collection: Name, key: string): StoredRow<Name> | null {
    const record = this.store.get(collection, key);
    return record
      ? withKey(collection, key, { ...copy(record), ...figuresFor(collection, this)(key, record) })
      : null;
  }

  /** Copies of the collection's records that pass the test, with their keys and the fields derived from older forms. */
  rows<Name extends CollectionName>(
    collection: Name,
    test?: (row: Stored<Name>, id: string) => boolean,
  ): StoredRow<Name>[] {
    const figuresOf = figuresFor(collection, this);
    return this.store
      .entries(collection)
      .filter(([id, record]) => !test || test(record, id))
      .map(([id, record]) =>
        withKey(collection, id, {
          ...copy(record),
          ...derived(collection, record),
          ...figuresOf(id, record),
        }),
      );
  }

  /** Lays the patch over the stored record and keeps it. */
  write<Name extends CollectionName>(collection: Name, key: string, patch: Stored<Name>): StoredRow<Name> {
    this.commit([change(collection, key, patch)]);
    return this.doc(collection, key) ?? withKey(collection, key, patch);
  }

  /** Lays several patches over their records (`replace`: takes their place) and keeps all of them or none. */
  commit(changes: readonly (Change & { readonly replace?: boolean })[]): void {
    this.store.catchUp?.();
    const updatedAtMs = this.environment.now();
    const merged = changes.map(({ collection, key, record, replace }) => {
      const stored = replace ? undefined : this.store.get(collection, key);
      return change(collection, key, record && { ...stored, ...copy(record), updatedAtMs });
    });
    this.store.commit(merged);
  }

  /** A new record id. */
  id(prefix: string): string {
    const { now, random } = this.environment;
    const tail = Array.from({ length: 5 }, () => Math.floor(random() * 36).toString(36)).join('');
    return `${prefix || 'demo'}-${now().toString(36)}-${tail}`;
  }
}

export const anonymous: ProviderState = {
  status: 'anon',
  mode: 'emulator',
  user: null,
  error: '',
  backendHint: 'android-demo',
};

/** Here a stored record becomes the contract's row. Its values are taken on trust, as a client takes a server's. */
export function withKey<Name extends CollectionName>(
  collection: Name,
  key: string,
  record: Stored<Name>,
): StoredRow<Name>;
export function withKey(collection: CollectionName, key: string, record: object): object {
  return collection === 'users' ? { ...record, id: key, uid: key } : { ...record, id: key };
}

const stamps = ['createdAt', 'updatedAt', 'submittedAt', 'publishedAt'];

/** What lists are read by, for records that hold it in an older form. */
function derived(collection: CollectionName, record: Unread): object {
  const added: Record<string, number> = {};
  for (const name of stamps) {
    const stamp = record[name];
    const hasSeconds = typeof stamp === 'object' && stamp !== null && 'seconds' in stamp;
    if (hasSeconds && !record[`${name}Ms`]) added[`${name}Ms`] = Number(stamp.seconds) * 1000;
  }
  if (collection === 'sessions') {
    for (const side of ['start', 'end']) {
      if (Number.isFinite(record[`${side}Min`])) continue;
      const minutes = clockMinutes(record[side] || record[`${side}Time`]);
      if (minutes !== undefined) added[`${side}Min`] = minutes;
    }
  }
  return added;
}

/** Older sessions hold `8:30` or `08:30`. */
function clockMinutes(value: unknown): number | undefined {
  const [, hour, minute] = /^(\d{1,2}):(\d{2})$/.exec(String(value ?? '')) ?? [];
  return Number(hour) < 24 && Number(minute) < 60 ? Number(hour) * 60 + Number(minute) : undefined;
}
