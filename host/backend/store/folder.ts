/** Keeps the backend in a folder: one file of documents, written anew with every commit, and the files' bytes beside it. */
import { existsSync, mkdirSync, readFileSync, renameSync, statSync, writeFileSync } from 'node:fs';
import { dirname, join } from 'node:path';
import { fields, list } from '../../../src/common/record';
import { decodeFields, decodeTime, encodeDocument } from '../database/wire';
import type { Documents, StoredDocument } from './documents';
import type { Contents } from './files';
import { toStored } from './values';

/** Whenever the process ends, the file is the old one or the new one, whole. */
function writeWhole(file: string, content: string | Uint8Array): void {
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(`${file}.new`, content, { flush: true, mode: 0o600 });
  renameSync(`${file}.new`, file);
}

export class Folder {
  private readonly file: string;
  private lastSeen = '';
  private readonly lines = new WeakMap<StoredDocument, string>();

  readonly contents: Contents = {
    get: (sha256) => (existsSync(this.bytesOf(sha256)) ? readFileSync(this.bytesOf(sha256)) : undefined),
    set: (sha256, bytes) => writeWhole(this.bytesOf(sha256), bytes),
  };

  constructor(private readonly path: string) {
    this.file = join(path, 'documents.json');
  }

  /** False where nothing has been kept yet. */
  load(documents: Documents): boolean {
    this.lastSeen = this.stamp();
    if (!this.lastSeen) return false;
    for (const kept of list(JSON.parse(readFileSync(this.file, 'utf8'))).map(fields)) {
      const [created, updated] = [decodeTime(kept.createTime), decodeTime(kept.updateTime)];
      documents.place(String(kept.name), {
        data: toStored(decodeFields(kept.fields), updated),
        created,
        updated,
      });
    }
    return true;
  }

  save(documents: Documents): void {
    // Two backends on one folder would each write over the other's commits. The first to write goes on.
    if (![this.lastSeen, ''].includes(this.stamp())) {
      throw new Error(`Another process has written ${this.file}. Start this one again.`);
    }
    const lines = Array.from(documents.all(), ([path, document]) => {
      const line = this.lines.get(document) ?? JSON.stringify(encodeDocument(path, document));
      this.lines.set(document, line);
      return line;
    });
    writeWhole(this.file, `[\n${lines.join(',\n')}\n]\n`);
    this.lastSeen = this.stamp();
  }

  /** Empty while there is no file. */
  private stamp(): string {
    const found = statSync(this.file, { throwIfNoEntry: false });
    return found ? `${found.ino} ${found.mtimeMs}` : '';
  }

  private bytesOf(sha256: string): string {
    return join(this.path, 'files', sha256);
  }
}
