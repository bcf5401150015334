import { isDeepStrictEqual } from 'node:util';
import { malformed } from '../refusal';
import { type Data, Timestamp, toStored } from './values';

export interface StoredDocument {
  readonly data: Data;
  readonly created: Timestamp;
  readonly updated: Timestamp;
}

/** `data` takes the place of the whole document at `path`, such as `sessions/s1/private/meta`; null removes it. */
export interface Write {
  readonly path: string;
  readonly data: object | null;
}

export interface Change {
  readonly path: string;
  readonly before: Data | undefined;
  readonly after: Data | undefined;
}

/** Answers what follows from a commit's changes, which `documents` already shows. Its writes join that commit. */
export type Derive = (changes: readonly Change[], documents: Documents) => readonly Write[];

export function splitPath(path: string): [collection: string, id: string] {
  const cut = path.lastIndexOf('/');
  return [path.slice(0, cut), path.slice(cut + 1)];
}

/** Of `submissions/s1/versions/2`, that is `versions`. */
export const collectionName = (path: string) => path.split('/').at(-2) ?? '';

/** The database. What it hands out is frozen, and nothing in it waits: code without an `await` sees one state. */
export class Documents {
  private readonly collections = new Map<string, Map<string, StoredDocument>>();
  private readonly derivers: Derive[] = [];
  private readonly watchers = new Set<(changes: readonly Change[]) => void>();
  private clock = 0;
  /** Keeps a commit before anybody hears of it. If it throws, the commit is taken back. */
  keep: (changes: readonly Change[]) => void = () => {};

  get(path: string): Data | undefined {
    return this.stored(path)?.data;
  }

  /** The documents directly in a collection, such as `classes` or `submissions/s1/versions`, in no set order. */
  list(collection: string): [id: string, data: Data][] {
    return Array.from(this.collections.get(collection) ?? [], ([id, { data }]) => [id, data]);
  }

  stored(path: string): StoredDocument | undefined {
    const [collection, id] = splitPath(path);
    return this.collections.get(collection)?.get(id);
  }

  *all(): Generator<[path: string, document: StoredDocument]> {
    for (const [collection, documents] of this.collections) {
      for (const [id, document] of documents) yield [`${collection}/${id}`, document];
    }
  }

  /** Later than every time that it gave before. */
  now(): Timestamp {
    this.clock = Math.max(this.clock + 1, Date.now() * 1000);
    return new Timestamp(this.clock);
  }

  /** Keeps all writes and what is derived from them, or throws and keeps none. */
  commit(writes: readonly Write[], time = this.now()): Timestamp {
    const earlier = new Map<string, StoredDocument | undefined>();
    const changes = (): Change[] =>
      Array.from(earlier, ([path, before]) => ({ path, before: before?.data, after: this.get(path) }));
    try {
      this.apply(writes, time, earlier);
      for (const derive of this.derivers) this.apply(derive(changes(), this), time, earlier);
      this.keep(changes());
    } catch (error) {
      for (const [path, document] of earlier) this.place(path, document);
      throw error;
    }
    const made = changes();
    for (const watcher of made.length ? this.watchers : []) watcher(made);
    return time;
  }

  derive(derive: Derive): void {
    this.derivers.push(derive);
  }

  watch(watcher: (changes: readonly Change[]) => void): () => void {
    this.watchers.add(watcher);
    return () => this.watchers.delete(watcher);
  }

  /** Puts a document back as it was kept: nothing is derived, nobody is told. */
  place(path: string, document: StoredDocument | undefined): void {
    const [collection, id] = splitPath(path);
    const documents = this.collections.get(collection) ?? new Map<string, StoredDocument>();
    if (document) this.collections.set(collection, documents.set(id, document));
    else documents.delete(id);
    this.clock = Math.max(this.clock, document?.updated.micros ?? 0);
  }

  private apply(writes: readonly Write[], time: Timestamp, earlier: Map<string, StoredDocument | undefined>) {
    for (const write of writes) {
      const steps = write.path.split('/');
      if (steps.length % 2 || steps.includes('')) {
        throw malformed(`Not the path of a document: ${write.path}`);
      }
      const before = this.stored(write.path);
      const data = write.data ? toStored(write.data, time) : undefined;
      if (isDeepStrictEqual(data, before?.data)) continue;
      if (!earlier.has(write.path)) earlier.set(write.path, before);
      this.place(write.path, data && { data, created: before?.created ?? time, updated: time });
    }
  }
}
