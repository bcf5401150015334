import { randomUUID } from 'node:crypto';
import { appendFileSync, mkdirSync, readFileSync, rmSync } from 'node:fs';
import { join } from 'node:path';
import { typeOfName } from '../../src/common/file-types';
import type { Unread } from '../../src/common/record';
import { text } from '../../src/common/text';
import { uploadRefusal } from '../../src/common/upload';
import { isUploadSize, sizes, wrongUploadSize } from '../../src/provider/shared-demo/protocol';
import { malformed, Refusal } from '../backend/refusal';

/** What the file is for; `details` is what was said of it at the start. */
type Purpose = 'material' | 'source';

interface Upload {
  readonly id: string;
  readonly uid: string;
  readonly purpose: Purpose;
  readonly details: Unread;
  readonly name: string;
  readonly size: number;
  received: number;
  /** Where the last part began. */
  lastPart: number;
}

/** Nobody tells the server of an upload that broke off, so an account's oldest gives way to its newest. */
const openPerAccount = 4;

/** Files on their way in. They do not outlast a restart: the client begins such a file again anyway. */
export class Uploads {
  private open: Upload[] = [];

  constructor(private readonly folder: string) {}

  start(uid: string, purpose: Purpose, { name, size }: Unread, details: Unread) {
    if (!isUploadSize(size)) throw malformed(wrongUploadSize);
    if (typeof name !== 'string' || !name.trim() || name.length > 255)
      throw malformed('Tên tệp không hợp lệ.');
    const reason = uploadRefusal({ name, size }, sizes.upload, wrongUploadSize);
    if (reason) throw malformed(reason);

    const upload = { id: randomUUID(), uid, purpose, details, name, size, received: 0, lastPart: -1 };
    this.open.unshift(upload);
    for (const old of this.open.filter((row) => row.uid === uid).slice(openPerAccount)) this.drop(old);
    mkdirSync(this.folder, { recursive: true });
    return { id: upload.id, chunkBytes: sizes.uploadPart };
  }

  /** Answers where the next part begins. The last part may come twice: its answer was lost. */
  append(uid: string, id: unknown, offset: unknown, part: Buffer): number {
    const upload = this.find(uid, id);
    if (text(offset) === String(upload.lastPart) && upload.lastPart + part.length === upload.received)
      return upload.received;
    const fits = part.length > 0 && upload.received + part.length <= upload.size;
    if (text(offset) !== String(upload.received) || !fits) throw malformed('Phần tệp không đúng vị trí.');
    appendFileSync(join(this.folder, upload.id), part, { mode: 0o600 });
    upload.lastPart = upload.received;
    upload.received += part.length;
    return upload.received;
  }

  /** Hands out the whole file, once. */
  finish(uid: string, purpose: Purpose, id: unknown): { file: File; details: Unread } {
    const upload = this.find(uid, id);
    const { name, details } = upload;
    if (upload.purpose !== purpose || upload.received < upload.size)
      throw malformed('Cloud chưa nhận đủ tệp.');
    const bytes = readFileSync(join(this.folder, upload.id));
    this.drop(upload);
    return { file: new File([bytes], name, { type: typeOfName(name) }), details };
  }

  private find(uid: string, id: unknown): Upload {
    const upload = this.open.find((row) => row.id === id && row.uid === uid);
    if (!upload) throw new Refusal('not-found', 'Lượt tải đã hết hạn. Chọn tệp và tải lại.');
    return upload;
  }

  private drop(upload: Upload): void {
    this.open = this.open.filter((row) => row !== upload);
    rmSync(join(this.folder, upload.id), { force: true });
  }
}
