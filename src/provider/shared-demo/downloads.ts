/** Files from the server. A download ends as soon as its session does, and hands out none of its bytes. */
import type { Unread } from '../../common/record';
import { text } from '../../common/text';
import { accountChanged, type Connection, inOurWords, transferLimitMs, withinLimit } from './connection';
import type { DownloadedFile, Progress } from './interface';
import { type AssetInfo, isUploadSize, sizes } from './protocol';

const noFile = 'Không có quyền hoặc chưa có tệp trên Cloud.';

/** The reads of one download. */
function reader(connection: Connection, refusals: { readonly changed: string; readonly failed: string }) {
  // Taken once for the whole download, so a new sign-in between two parts ends it too.
  const sameSession = connection.guard(refusals.changed);
  async function read<T>(path: string, take: (response: Response) => Promise<T>, signal?: AbortSignal) {
    // When `signal` is a time limit that ran out, the error passes unchanged here, and
    // `withinLimit` rewords it unless the caller aborted.
    const lost = (error: unknown) => Promise.reject(inOurWords(error, signal));
    // Without this check the next part would be asked for with another session's token.
    sameSession();
    const response = await connection.fetch(path, { signal }).catch(lost);
    // Comes before the 401 check: a late refusal of an old session must not expire the new one.
    sameSession();
    if (response.status === 401) throw connection.expire();
    if (!response.ok) throw new Error(refusals.failed);
    const content = await take(response).catch(lost);
    sameSession();
    return content;
  }
  return {
    json: <T>(path: string, signal?: AbortSignal) => read<T>(path, (response) => response.json(), signal),
    bytes: (path: string, signal?: AbortSignal) => read(path, (response) => response.blob(), signal),
  };
}

async function joinedParts(
  size: number,
  partAt: (offset: number) => Promise<Blob>,
  { mime, cutShort, onProgress }: { mime: unknown; cutShort: string; onProgress?: Progress },
): Promise<Blob> {
  const parts: Blob[] = [];
  // Parts come one after another. With 20 MiB the offsets are 0, 8 and 16 MiB, the parts 8, 8 and
  // 4 MiB, and progress reads 40, 80, 100. A size of 0 asks for nothing and gives an empty blob.
  for (let offset = 0; offset < size; offset += sizes.downloadPart) {
    const part = await partAt(offset);
    // The length must match exactly, as the next offset assumes a full part before it.
    if (part.size !== Math.min(sizes.downloadPart, size - offset)) throw new Error(cutShort);
    parts.push(part);
    onProgress?.(Math.round(((offset + part.size) / size) * 100));
  }
  return new Blob(parts, { type: text(mime) });
}

/** A file that somebody has uploaded, by its storage path. */
export async function uploadedFile(
  connection: Connection,
  path: string,
  signal?: AbortSignal,
): Promise<Blob> {
  if (!connection.token) throw new Error('Đăng nhập để mở tệp demo chung.');
  const read = reader(connection, {
    changed: 'Tài khoản đã thay đổi. Mở lại tệp để tiếp tục.',
    failed: noFile,
  });
  // Read once into the address, so the info and all parts are asked for the same student even if
  // the selection changes meanwhile.
  const selectedStudentUid = text(connection.provider.state.user?.selectedStudentUid);
  const address = `/file?${new URLSearchParams({ path, selectedStudentUid })}`;
  const { cloud, size, mime } = await read.json<Unread>(`${address}&info=1`, signal);
  // Without the `cloud` mark the file comes whole in one request, and its size is not checked.
  if (!cloud) return read.bytes(address, signal);
  if (!isUploadSize(size)) throw new Error('Tệp Cloud không hợp lệ.');
  const partAt = (offset: number) => read.bytes(`${address}&offset=${offset}`, signal);
  return joinedParts(size, partAt, { mime, cutShort: 'Tệp Cloud chưa tải đủ.' });
}

export async function courseFile(
  connection: Connection,
  programId: string,
  assetId: string,
  onProgress?: Progress,
  signal?: AbortSignal,
): Promise<DownloadedFile> {
  await connection.signedIn('Đăng nhập để tải tệp.');
  const sameSession = connection.guard();
  const read = reader(connection, { changed: accountChanged, failed: noFile });
  const address = `/course-library-file?${new URLSearchParams({ programId, assetId })}`;
  // The limit holds for one request, not the download: the info and each part get their own 120
  // seconds.
  const { size, mime, name, sha256 } = await withinLimit(
    transferLimitMs,
    (limit) => read.json<AssetInfo>(`${address}&info=1`, limit),
    signal,
  );
  // Unlike an uploaded file, a course file may be empty; the upper bound is 1024 MiB.
  if (!Number.isSafeInteger(size) || size < 0 || size > sizes.courseFile) {
    throw new Error('Kích thước tệp không hợp lệ.');
  }
  const partAt = (offset: number) =>
    withinLimit(transferLimitMs, (limit) => read.bytes(`${address}&offset=${offset}`, limit), signal);
  const blob = await joinedParts(size, partAt, { mime, cutShort: 'Tệp chưa tải đủ.', onProgress });
  // An empty file has read no part, so this is its last look at the session after the info.
  sameSession();
  return { blob, name, sha256 };
}

export async function courseFileInfoSet(
  connection: Connection,
  programId: string,
  assetIds: readonly string[],
  signal?: AbortSignal,
  content = false,
): Promise<{ items: AssetInfo[] }> {
  await connection.signedIn('Đăng nhập để kiểm tra bộ nghe.');
  const query = new URLSearchParams({ programId });
  // `append` repeats the name, as in `assetId=a&assetId=b`; `set` would keep only the last id.
  for (const id of assetIds) query.append('assetId', id);
  if (content) query.set('content', '1');
  const read = reader(connection, {
    changed: accountChanged,
    failed: 'Không có quyền hoặc nguồn đã thay đổi.',
  });
  return read.json(`/course-library-file-info-set?${query}`, signal);
}
