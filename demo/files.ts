import { createHash } from 'node:crypto';
import { typeOfName } from '../src/common/file-types';
import { fold } from '../src/common/text';
import type { WorkFile } from '../src/records';

/** How the data file describes a packaged file. */
interface FileEntry {
  readonly assetPath: string;
  readonly name: string;
  readonly mime: string;
  readonly size: number;
  readonly sha256: string;
  readonly local: false;
}

interface StoredFile extends WorkFile {
  readonly sha256: string;
}

/** Collects the demo's files, so that each record and both descriptions of its file say what the bytes are. */
export class Files {
  readonly entries: Record<string, FileEntry> = {};
  readonly assets = new Map<string, Buffer>();

  add(storagePath: string, fileName: string, content: Buffer | string): StoredFile {
    // The byte order mark at the start tells browsers that a plain text is UTF-8; without it they garble Vietnamese.
    const bytes = typeof content === 'string' ? Buffer.from(`\ufeff${content}\n`) : content;
    const sha256 = createHash('sha256').update(bytes).digest('hex');
    const [, base = '', extension = ''] = /^(.*)\.(\w+)$/.exec(fileName) ?? [];
    const slug = fold(base).replace(/[^a-z0-9]+/g, '-');
    const assetPath = `demo-files/${sha256.slice(0, 16)}-${slug}.${extension}`;
    const mime = typeOfName(fileName);
    this.assets.set(assetPath, bytes);
    this.entries[storagePath] = {
      assetPath,
      name: fileName,
      mime,
      size: bytes.length,
      sha256,
      local: false,
    };
    return { storagePath, fileName, fileSize: bytes.length, contentType: mime, sha256 };
  }

  /** The same descriptions as `demoFiles` records, where the phone looks for them. */
  records(): Record<string, Omit<FileEntry, 'assetPath'>> {
    return Object.fromEntries(
      Object.entries(this.entries).map(([path, { assetPath: _, ...entry }]) => [path, entry]),
    );
  }
}
