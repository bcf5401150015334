/** What goes to the server in parts, and the library's writes. */
import { fields, type Unread } from '../../common/record';
import { type Connection, refusalOf, transferLimitMs, withinLimit } from './connection';
import type { Progress } from './interface';
import {
  isUploadSize,
  type LibraryItem,
  type Operation,
  sizes,
  type Written,
  wrongUploadSize,
} from './protocol';
import type { Attempt } from './unsettled';
import { once, persist, refusals, surelyNotStored, write } from './writes';

/**
 * A `Blob` goes out as raw bytes, any other body as JSON; `headers` come last, so a caller's value
 * would win over the content type.
 */
function post<Reply>(connection: Connection, path: string, body: object, headers = {}): Promise<Reply> {
  const sameSession = connection.guard('Tài khoản đã thay đổi. Tải lại danh sách để kiểm tra.');
  const { sessionEpoch } = connection;
  const isPart = body instanceof Blob;
  return withinLimit(transferLimitMs, async (signal) => {
    const response = await connection.fetch(path, {
      method: 'POST',
      headers: { 'Content-Type': isPart ? 'application/octet-stream' : 'application/json', ...headers },
      body: isPart ? body : JSON.stringify(body),
      signal,
    });
    const reply: Reply = await response.json();
    // Checked before the status is read, so that a 401 meant for an earlier session does not
    // expire the present one.
    sameSession();
    const { ok, status } = response;
    if (ok) return reply;
    if (status === 401) throw connection.expire();
    const code = status === 409 ? 'shared-conflict' : 'cloud-material';
    throw refusalOf(code, status, reply, 'Cloud chưa nhận được tệp.');
  }).catch((error: unknown) => {
    // A late failure from an earlier session stays off the present one's status line, but the
    // caller still gets it.
    if (connection.sessionEpoch === sessionEpoch) connection.showFailure(error);
    throw error;
  });
}

interface Sending {
  readonly file: Blob;
  readonly path: '/material-upload-start' | '/course-source-start';
  readonly start: object;
  /** For a server that answers the start with something else. */
  readonly refusal: string;
  readonly onProgress?: Progress;
}

/** Answers the id under which the server holds the whole file. */
async function sendParts(connection: Connection, sending: Sending): Promise<string> {
  const { file, path, start, refusal, onProgress } = sending;
  // No attempt is passed to `persist`: a lost answer here does not mark the write as possibly
  // stored, since only the commit stores.
  const ask = (path: string, body: object, headers?: object) =>
    persist(connection, () => post<Unread>(connection, path, body, headers));
  const sameSession = connection.guard();
  // The file's own `name` and `size` are spread last and replace any such keys in `start`.
  const { id, chunkBytes } = await ask(path, { ...start, ...described(file) });
  // A part size of 0 would keep the loop below at the same offset for ever.
  const hasParts = typeof chunkBytes === 'number' && Number.isSafeInteger(chunkBytes) && chunkBytes >= 1;
  if (typeof id !== 'string' || !id || !hasParts) throw new Error(refusal);

  const partBytes = Math.min(chunkBytes, sizes.uploadPart);
  // With 2500 bytes and parts of 1000, the offsets are 0, 1000 and 2000, the last part has 500
  // bytes, and progress reads 40, 80, 100. The server must confirm the end of each part: 1000,
  // 2000, 2500.
  for (let offset = 0; offset < file.size; offset += partBytes) {
    sameSession();
    const part = file.slice(offset, offset + partBytes);
    const headers = { 'X-Upload-Id': id, 'X-Upload-Offset': String(offset) };
    const confirmed = await ask('/material-upload-chunk', part, headers);
    const sent = offset + part.size;
    if (confirmed.offset !== sent) throw new Error('Cloud chưa xác nhận đủ phần tệp.');
    onProgress?.(Math.round((sent / file.size) * 100));
  }
  return id;
}

/** Only the commit stores the file. One whose answer was lost is asked for again before the file is sent anew. */
async function store<Reply>(
  connection: Connection,
  attempt: Attempt,
  sending: Sending,
  path: '/material-upload-commit' | '/course-source-commit',
  operation: Operation,
): Promise<Reply> {
  const commit = (id: string) =>
    persist(connection, () => post<Reply>(connection, path, { id, ...operation }), attempt);
  // Set when an earlier round got the whole file across: after a conflict that `overNewest` sends
  // again, or after a lost commit when the same content is pressed again. Then the commit alone
  // may do.
  if (attempt.uploadId) {
    try {
      return await commit(attempt.uploadId);
    } catch (error) {
      // A 404 falls through to a fresh upload; every other failure, a lost answer included, ends
      // here with `uploadId` kept.
      if (fields(error).status !== 404) throw error;
    }
  }
  const sent = sendParts(connection, sending);
  // With no commit lost so far, a lost answer among the parts becomes a plain error and `once`
  // drops the attempt. After a lost commit it stays a `LostAnswer`, so the attempt and its `opId`
  // survive for the next press.
  attempt.uploadId = await (attempt.isLost ? sent : sent.catch(surelyNotStored));
  return commit(attempt.uploadId);
}

/**
 * Also the gate for bad files: `contentOf` calls it before `write` or `once` begins, so a wrong
 * size leaves no attempt behind.
 */
function described(file: unknown): { name: unknown; size: number } {
  if (!(file instanceof Blob) || !isUploadSize(file.size)) throw new Error(wrongUploadSize);
  return { name: fields(file).name, size: file.size };
}

/** Tells one chosen file from another without reading its bytes. */
function contentOf(payload: unknown, file: Blob): string {
  return JSON.stringify([payload, described(file), file.type, fields(file).lastModified]);
}

export async function uploadMaterial(connection: Connection, payload: unknown, file: Blob): Promise<unknown> {
  return write(connection, {
    ...refusals,
    name: 'saveMaterial',
    content: contentOf(payload, file),
    args: payload,
    send(operation, attempt) {
      const sending: Sending = {
        file,
        path: '/material-upload-start',
        start: { ...operation, payload },
        refusal: 'Cloud chưa cung cấp phiên tải hợp lệ. Vui lòng thử lại.',
        onProgress: (percent) => connection.show(`Đang tải học liệu lên Cloud · ${percent}%`),
      };
      return store<Written>(connection, attempt, sending, '/material-upload-commit', operation);
    },
  });
}

/**
 * Goes through `once` alone: it sends no revision, does not take the `writing` flag and applies no
 * state.
 */
export async function uploadCourseSource(
  connection: Connection,
  payload: object,
  file: File,
  onProgress?: Progress,
): Promise<LibraryItem> {
  await connection.signedIn('Đăng nhập để tải nguồn khóa học.');
  const source = { name: 'uploadCourseSource', content: contentOf(payload, file) };
  return once(connection, source, (operation, attempt) => {
    const refusal = 'Lượt tải chưa hợp lệ.';
    const sending: Sending = { file, path: '/course-source-start', start: payload, refusal, onProgress };
    return store<LibraryItem>(connection, attempt, sending, '/course-source-commit', operation);
  });
}

export async function writeFromLibrary<Result>(
  connection: Connection,
  path: '/material-library-draft' | '/material-library-publish-set',
  payload: object,
): Promise<Result> {
  await connection.signedIn('Đăng nhập để chuẩn bị học liệu.');
  return write<Result>(connection, {
    name: path,
    content: JSON.stringify(payload),
    args: payload,
    // `operation` is spread last, so its `opId` and `revision` win over equal keys in the payload.
    send: (operation, attempt) =>
      persist(connection, () => post(connection, path, { ...payload, ...operation }), attempt),
    busy: 'Đang lưu thao tác trước. Vui lòng chờ.',
    changed: 'Tài khoản đã thay đổi. Mở lại danh sách để kiểm tra.',
  });
}
