/** Keeps the backend in a folder: one file of documents, written anew with every commit, and the files' bytes beside it. */
import { existsSync, readFileSync } from 'node:fs';
import { join } from 'node:path';
import { fields, list } from '../../../src/common/record';
import { WholeFile, writeWhole } from '../../whole-file';
import { decodeFields, decodeTime, encodeDocument } from '../database/wire';
import type { Documents, StoredDocument } from './documents';
import type { Contents } from './files';
import { toStored } from './values';

export class Folder {
  private readonly file: WholeFile;
  private readonly lines = new WeakMap<StoredDocument, string>();

  readonly contents: Contents = {
    get: (sha256) => (existsSync(this.bytesOf(sha256)) ? readFileSync(this.bytesOf(sha256)) : undefined),
    set: (sha256, bytes) => writeWhole(this.bytesOf(sha256), bytes),
  };

  constructor(private readonly path: string) {
    this.file = new WholeFile(join(path, 'documents.json'));
  }

  /** False where nothing has been kept yet. */
  load(documents: Documents): boolean {
    const text = this.file.read();
    if (text === undefined) return false;
    for (const kept of list(JSON.parse(text)).map(fields)) {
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
    const lines = Array.from(documents.all(), ([path, document]) => {
      const line = this.lines.get(document) ?? JSON.stringify(encodeDocument(path, document));
      this.lines.set(document, line);
      return line;
    });
    this.file.write(`[\n${lines.join(',\n')}\n]\n`);
  }

  private bytesOf(sha256: string): string {
    return join(this.path, 'files', sha256);
  }
}
