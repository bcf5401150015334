import type { Unread } from '../../../../src/common/record';
import type { CollectionName, Stored } from '../../../../src/provider/local/core/collections';
import type { Change, Store } from '../../../../src/provider/local/core/store';
import type { Services } from '../../services';
import type { Write } from '../../store/documents';
import type { NewFile } from '../../store/files';
import { type Data, serverTime, Timestamp } from '../../store/values';

/** The offline core's notes on files and retries are not stored: the file store and `run.ts` keep their own. */
const offlineOnly: readonly string[] = ['demoFiles', 'certDemoOps', 'scheduleDemoOps'];

/**
 * The documents as one call sees them: with its own writes, which nobody else sees before `keep`. A call may therefore
 * write first and refuse afterwards, and a preview may try a write out.
 */
export class Draft implements Store {
  private readonly written = new Map<string, Data | null>();
  readonly newFiles: NewFile[] = [];
  readonly droppedFiles: string[] = [];

  constructor(private readonly services: Services) {}

  get isEmpty(): boolean {
    return this.written.size === 0;
  }

  get<Name extends CollectionName>(collection: Name, key: string): Stored<Name> | undefined;
  get(collection: string, key: string): Unread | undefined {
    if (collection === 'demoFiles') return this.stagedFile(key);
    const data = this.read(pathOf(collection, key));
    return data && inMillis(data);
  }

  entries<Name extends CollectionName>(collection: Name): [string, Stored<Name>][];
  entries(collection: string): [string, Unread][] {
    const rows = new Map(this.services.documents.list(collection));
    for (const [path, data] of this.written) {
      const id = path.slice(collection.length + 1);
      if (!path.startsWith(`${collection}/`) || id.includes('/')) continue;
      if (data) rows.set(id, data);
      else rows.delete(id);
    }
    return Array.from(rows, ([id, data]) => [id, inMillis(data)]);
  }

  commit(changes: readonly Change[]): void {
    for (const { collection, key, record } of changes) {
      if (!offlineOnly.includes(collection)) this.put({ path: pathOf(collection, key), data: record });
    }
  }

  put({ path, data }: Write): void {
    this.written.set(path, data && { ...data });
  }

  /** Lays the fields over the record, which need not exist. */
  patch<Name extends CollectionName>(collection: Name, key: string, fields: Stored<Name>): void {
    const path = pathOf(collection, key);
    const stored = this.read(path) ?? { createdAt: serverTime };
    this.put({ path, data: { ...stored, ...fields, updatedAt: serverTime } });
  }

  /** Files come first and go last, so that no record ever names a file that is not there. */
  keep(): void {
    const { documents, files } = this.services;
    if (this.newFiles.length) files.put(...this.newFiles);
    documents.commit(Array.from(this.written, ([path, data]) => ({ path, data })));
    for (const path of this.droppedFiles) files.remove(path);
  }

  private read(path: string): Data | undefined {
    return this.written.has(path) ? (this.written.get(path) ?? undefined) : this.services.documents.get(path);
  }

  private stagedFile(path: string): Stored<'demoFiles'> | undefined {
    const [, certId, name] = /^certificates-upload\/([^/]+)\/([^/]+)$/.exec(path) ?? [];
    const file = certId ? this.services.files.get(path) : undefined;
    return file && { temporary: true, certId, name, mime: file.contentType, size: file.bytes.length };
  }
}

/** Keys come from callers: one with a slash would name another document, and so names none. */
function pathOf(collection: string, key: string): string {
  const isPrivatePart = collection === 'certificates' && /^[^/]+\/private\/meta$/.test(key);
  const id = key.includes('/') && !isPrivatePart ? '' : key;
  return collection === 'sessionPrivate' ? `sessions/${id}/private/meta` : `${collection}/${id}`;
}

const views = new WeakMap<Data, Unread>();

/** The rules and the offline core read `publishedAtMs` where the cloud keeps the timestamp `publishedAt`. */
export function inMillis(data: Data): Unread {
  const known = views.get(data);
  if (known) return known;
  const view = { ...data };
  for (const [name, value] of Object.entries(data)) {
    if (value instanceof Timestamp) view[`${name}Ms`] = value.toMillis();
    if (value instanceof Timestamp || value === serverTime) delete view[name];
  }
  views.set(data, view);
  return view;
}
