import { createHash, randomUUID } from 'node:crypto';
import type { Documents } from './documents';
import { type Data, isMap, Timestamp } from './values';

export interface NewFile {
  readonly path: string;
  readonly bytes: Uint8Array;
  readonly contentType: string;
  /** The uploader's own notes (`customMetadata`). */
  readonly metadata?: Data;
}

export interface StoredFile extends Required<NewFile> {
  /** Whoever knows it may download the file without signing in. */
  readonly token: string;
  readonly sha256: string;
  readonly updated: Timestamp;
}

/** Where the bytes lie, under their SHA-256: in memory, or in the backend's folder. */
export interface Contents {
  get(sha256: string): Uint8Array | undefined;
  set(sha256: string, bytes: Uint8Array): unknown;
}

/** What is known of a file is a document, so that it is kept with the rest. No access rule names their collection. */
const entryOf = (path: string) => `_files/${encodeURIComponent(path)}`;

export class Files {
  constructor(
    private readonly documents: Documents,
    private readonly contents: Contents,
  ) {}

  has(path: string): boolean {
    return this.documents.get(entryOf(path)) !== undefined;
  }

  get(path: string): StoredFile | undefined {
    const { contentType, metadata, token, sha256, updated } = this.documents.get(entryOf(path)) ?? {};
    const bytes = typeof sha256 === 'string' && this.contents.get(sha256);
    if (!bytes || !isMap(metadata) || !(updated instanceof Timestamp)) return undefined;
    return { path, bytes, contentType: String(contentType), metadata, token: String(token), sha256, updated };
  }

  put(...files: readonly NewFile[]): void {
    const updated = this.documents.now();
    const writes = files.map(({ path, bytes, contentType, metadata = {} }) => {
      const sha256 = createHash('sha256').update(bytes).digest('hex');
      this.contents.set(sha256, bytes);
      return { path: entryOf(path), data: { contentType, metadata, token: randomUUID(), sha256, updated } };
    });
    this.documents.commit(writes, updated);
  }

  remove(path: string): void {
    this.documents.commit([{ path: entryOf(path), data: null }]);
  }
}
