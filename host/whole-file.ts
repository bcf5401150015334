import { mkdirSync, readFileSync, renameSync, statSync, writeFileSync } from 'node:fs';
import { dirname } from 'node:path';

/** Whenever the process ends, the file is the old one or the new one, whole. */
export function writeWhole(file: string, content: string | Uint8Array): void {
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(`${file}.new`, content, { flush: true, mode: 0o600 });
  renameSync(`${file}.new`, file);
}

/** A text that one server reads at its start and writes anew with every change. */
export class WholeFile {
  private lastSeen = '';

  constructor(private readonly path: string) {}

  /** Nothing where nothing has been kept yet. */
  read(): string | undefined {
    this.lastSeen = this.stamp();
    return this.lastSeen ? readFileSync(this.path, 'utf8') : undefined;
  }

  write(text: string): void {
    // Two servers on one folder would each write over the other's changes. The first to write goes on.
    if (![this.lastSeen, ''].includes(this.stamp())) {
      throw new Error(`Another process has written ${this.path}. Start this one again.`);
    }
    writeWhole(this.path, text);
    this.lastSeen = this.stamp();
  }

  /** Empty while there is no file. */
  private stamp(): string {
    const found = statSync(this.path, { throwIfNoEntry: false });
    return found ? `${found.ino} ${found.mtimeMs}` : '';
  }
}
