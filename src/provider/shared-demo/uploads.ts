/** What goes to the server in parts, and the library's writes. Nothing is retried: the caller starts again. */
import { fields, type Unread } from '../../common/record';
import { text } from '../../common/text';
import { type Connection, SharedFailure, transferLimitMs, withinLimit } from './connection';
import type { Progress } from './interface';
import { isUploadSize, type LibraryItem, sizes, type Written, wrongUploadSize } from './protocol';

interface Upload {
  readonly id: string;
  readonly chunkBytes: number;
}

function post<Reply>(connection: Connection, path: string, body: object, headers = {}): Promise<Reply> {
  const sameSession = connection.guard('Tài khoản đã thay đổi. Tải lại danh sách để kiểm tra.');
  const isPart = body instanceof Blob;
  return withinLimit(transferLimitMs, async (signal) => {
    const response = await connection.fetch(path, {
      method: 'POST',
      headers: { 'Content-Type': isPart ? 'application/octet-stream' : 'application/json', ...headers },
      body: isPart ? body : JSON.stringify(body),
      signal,
    });
    const reply: Reply = await response.json();
    sameSession();
    const { ok, status } = response;
    if (ok) return reply;
    if (status === 401) throw connection.expire();
    const message = text(fields(reply).error) || 'Cloud chưa nhận được tệp.';
    throw new SharedFailure(status === 409 ? 'shared-conflict' : 'cloud-material', message, status);
  });
}

function uploadOf({ id, chunkBytes }: Unread, refusal: string): Upload {
  const hasParts = typeof chunkBytes === 'number' && Number.isSafeInteger(chunkBytes) && chunkBytes >= 1;
  if (typeof id !== 'string' || !id || !hasParts) throw new Error(refusal);
  return { id, chunkBytes: Math.min(chunkBytes, sizes.uploadPart) };
}

async function sendParts(connection: Connection, upload: Upload, file: Blob, onProgress?: Progress) {
  const sameSession = connection.guard();
  for (let offset = 0; offset < file.size; offset += upload.chunkBytes) {
    sameSession();
    const part = file.slice(offset, offset + upload.chunkBytes);
    const headers = { 'X-Upload-Id': upload.id, 'X-Upload-Offset': String(offset) };
    const confirmed = await post<Unread>(connection, '/material-upload-chunk', part, headers);
    const sent = offset + part.size;
    if (confirmed.offset !== sent) throw new Error('Cloud chưa xác nhận đủ phần tệp.');
    onProgress?.(Math.round((sent / file.size) * 100));
  }
}

function described(file: unknown): { name: unknown; size: number } {
  if (!(file instanceof Blob) || !isUploadSize(file.size)) throw new Error(wrongUploadSize);
  return { name: fields(file).name, size: file.size };
}

export async function uploadMaterial(connection: Connection, payload: unknown, file: Blob): Promise<Written> {
  const start = { revision: connection.revision, payload, ...described(file) };
  const upload = uploadOf(
    await post(connection, '/material-upload-start', start),
    'Cloud chưa cung cấp phiên tải hợp lệ. Vui lòng thử lại.',
  );
  await sendParts(connection, upload, file, (percent) =>
    connection.show(`Đang tải học liệu lên Cloud · ${percent}%`),
  );
  return post(connection, '/material-upload-commit', { id: upload.id, revision: connection.revision });
}

export async function uploadCourseSource(
  connection: Connection,
  payload: object,
  file: File,
  onProgress?: Progress,
): Promise<LibraryItem> {
  await connection.signedIn('Đăng nhập để tải nguồn khóa học.');
  const start = { ...payload, ...described(file) };
  const upload = uploadOf(await post(connection, '/course-source-start', start), 'Lượt tải chưa hợp lệ.');
  await sendParts(connection, upload, file, onProgress);
  return post(connection, '/course-source-commit', { id: upload.id });
}

export async function writeFromLibrary<Result>(
  connection: Connection,
  path: '/material-library-draft' | '/material-library-publish-set',
  payload: object,
): Promise<Result> {
  await connection.signedIn('Đăng nhập để chuẩn bị học liệu.');
  return connection.write<Result>(
    () => post(connection, path, { ...payload, revision: connection.revision }),
    {
      busy: 'Đang lưu thao tác trước. Vui lòng chờ.',
      changed: 'Tài khoản đã thay đổi. Mở lại danh sách để kiểm tra.',
    },
  );
}
