import type { Unread } from '../../../common/record';
import type { DataOperations, ProviderState } from '../../contract';
import type { Environment } from './environment';
import { Failure, refusal } from './failure';
import { Rights } from './rights';
import { type Change, copy, Store } from './store';

/** A copy of a stored record with its key. */
export type StoredRow = Unread & { readonly id: string };

type Operations = {
  [N in keyof DataOperations]?: (...args: Parameters<DataOperations[N]>) => ReturnType<DataOperations[N]>;
};

export interface Settings {
  /** The device's key of the store. Editions on one origin keep their records apart. */
  readonly storeKey: string;
  readonly accountKey: string;
}

/**
 * What all operations of an offline provider share: the state, the store, the rights and the finished table of
 * operations, through which they call each other. `scope`, `persist` and `readFile` are bindings: an edition that
 * replaces one replaces it for every operation.
 */
export class Core {
  readonly environment: Environment;
  readonly settings: Settings;
  readonly shipped: Unread;
  readonly store: Store;
  readonly rights: Rights;
  readonly operations: Operations = {};

  state: ProviderState = { ...anonymous };
  fileEpoch = 0;
  readonly openUrls: string[] = [];
  private listeners: ((state: ProviderState) => void)[] = [];

  scope: (collection: string, filters?: Unread) => StoredRow[];
  persist: () => void;
  /** The bytes that the device keeps under a storage path. */
  readFile: (path: string, signal?: AbortSignal) => Promise<Blob | undefined>;

  constructor(shipped: Unread, environment: Environment, settings: Settings) {
    this.shipped = shipped;
    this.environment = environment;
    this.settings = settings;
    this.store = new Store(shipped, environment.device, settings.storeKey);
    this.rights = new Rights(this);
    this.scope = (collection, filters) => this.rights.scope(collection, filters);
    this.persist = () => this.store.persist();
    this.readFile = (path) => environment.files.read(path);
  }

  /** How operations call each other: an edition may have put its own in the table. */
  call<N extends keyof DataOperations>(
    name: N,
    ...args: Parameters<DataOperations[N]>
  ): ReturnType<DataOperations[N]> {
    const operation = this.operations[name];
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

  closeOpenFiles(): void {
    for (const url of this.openUrls.splice(0)) this.environment.urls.revoke(url);
  }

  /** Remembers who asks, and for which files; the answer fails as `stale` once that has changed. */
  guard(message: string): () => void {
    const { uid, role } = this.state.user ?? {};
    const epoch = this.fileEpoch;
    return () => {
      const now = this.state.user;
      if (now?.uid !== uid || now?.role !== role || this.fileEpoch !== epoch) {
        throw new Failure('stale', message);
      }
    };
  }

  /** An independent copy of one record with its key, or null. */
  doc(collection: string, key: string): StoredRow | null {
    const record = this.store.get(collection, key);
    return record ? withKey(collection, key, copy(record)) : null;
  }

  /** Copies of the collection's records that pass the test, with their keys and the fields derived from older forms. */
  rows(collection: string, test?: (row: Unread, id: string) => boolean): StoredRow[] {
    return this.store
      .entries(collection)
      .filter(([id, record]) => !test || test(record, id))
      .map(([id, record]) => withKey(collection, id, derived(collection, copy(record))));
  }

  /** Lays the patch over the stored record and keeps it. */
  write(collection: string, key: string, patch: Unread): StoredRow {
    this.commit([{ collection, key, record: patch }]);
    return this.doc(collection, key) ?? { id: key };
  }

  /** Lays several patches over their records (`replace`: takes their place) and keeps all of them or none. */
  commit(changes: readonly (Change & { readonly replace?: boolean })[]): void {
    const updatedAtMs = this.environment.now();
    const merged = changes.map(({ collection, key, record, replace }) => ({
      collection,
      key,
      record: record && {
        ...(replace ? undefined : this.store.get(collection, key)),
        ...copy(record),
        updatedAtMs,
      },
    }));
    this.store.commit(merged, () => this.persist());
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

function withKey(collection: string, key: string, record: Unread): StoredRow {
  return collection === 'users' ? { ...record, id: key, uid: key } : { ...record, id: key };
}

const stamps = ['createdAt', 'updatedAt', 'submittedAt', 'publishedAt'];

function derived(collection: string, record: Unread): Unread {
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
  return Object.keys(added).length ? { ...record, ...added } : record;
}

/** Older sessions hold `8:30` or `08:30`. */
function clockMinutes(value: unknown): number | undefined {
  const [, hour, minute] = /^(\d{1,2}):(\d{2})$/.exec(String(value ?? '')) ?? [];
  return Number(hour) < 24 && Number(minute) < 60 ? Number(hour) * 60 + Number(minute) : undefined;
}
