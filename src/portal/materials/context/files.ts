/**
 * What a provider has read becomes something to open. The user may sign out while bytes are decoded or stored, so
 * every step asks whether the opening still counts, and an object URL made too late is revoked at once.
 */
import { openingType, webLink } from '../../../common/file-types';
import { fields, type Loose } from '../../../common/record';
import { text } from '../../../common/text';
import type { Material } from '../../../records';

/**
 * Null or missing means nobody can call the opening off, so isDead then counts it as live.
 */
type Still = (() => boolean) | null;
type Revoke = ((href: string) => void) | null;
/** Makes an object URL of the bytes and keeps it for the next drop of open files. */
type Remember<Bytes> = (bytes: Bytes, contentType: string) => string;

/**
 * Exactly one of three outcomes. A caller tests stale first, then error; success declares error as
 * undefined, so the test on error narrows the type. The revoked href appears only when an object
 * URL had already been made before the opening went stale.
 */
type SealedFile =
  | { readonly stale: true; readonly revoked?: string }
  | { readonly stale: false; readonly error: string }
  | {
      readonly stale: false;
      readonly mode: 'url' | 'file';
      readonly href: string;
      readonly title: string;
      readonly ephemeral: boolean;
      /** Of a file: a page may know nothing of it but this answer. */
      readonly type?: string;
      /**
       * Set by openFromLink alone, because a caller of sealBytes already holds the bytes it passed
       * in.
       */
      readonly bytes?: Uint8Array<ArrayBuffer>;
      readonly error?: undefined;
    };

const isDead = (still: Still | undefined) => (still ? !still() : false);

export function sealBytes<Bytes>(
  row: Loose<Material> | null | undefined,
  bytes: Bytes,
  still: Still | undefined,
  remember: Remember<Bytes>,
  revoke?: Revoke,
): SealedFile {
  if (isDead(still)) return { stale: true };
  const title = text(row?.title);
  // A row marked as a link whose address webLink does not accept is not refused here; it goes on
  // to the storagePath check and can still open as a stored file.
  const link = row?.sourceType === 'url' ? webLink(row.url) : '';
  if (link) return openLink(link, title, still);
  if (!row?.storagePath) return { stale: false, error: 'Chưa có tệp hoặc URL.' };
  return sealFile(bytes, row.contentType, title, still, remember, revoke);
}

export function openFromLink(
  answer: unknown,
  still: Still | undefined,
  remember: Remember<Uint8Array<ArrayBuffer>>,
  revoke?: Revoke,
): SealedFile {
  if (isDead(still)) return { stale: true };
  const { mode, url, dataBase64, contentType, title } = fields(answer);
  const link = mode === 'url' ? webLink(url) : '';
  if (link) return openLink(link, text(title), still);
  if (mode !== 'file' || !dataBase64) return { stale: false, error: 'Học liệu chưa có tệp.' };
  let bytes: Uint8Array<ArrayBuffer>;
  // Decoding throws on malformed data; the catch turns that into an error result, so the caller
  // has one shape to handle.
  try {
    bytes = bytesFromBase64(dataBase64);
  } catch {
    return { stale: false, error: unreadable };
  }
  const sealed = sealFile(bytes, contentType, text(title), still, remember, revoke);
  // Only a successful result has href. A stale one names its URL under revoked, so it passes
  // through unchanged and carries no bytes.
  return 'href' in sealed ? { ...sealed, bytes } : sealed;
}

function openLink(href: string, title: string, still: Still | undefined): SealedFile {
  // With ephemeral false, applyOpen knows that there is no object URL to revoke for this result.
  return isDead(still) ? { stale: true } : { stale: false, mode: 'url', href, title, ephemeral: false };
}

function sealFile<Bytes>(
  bytes: Bytes,
  contentType: unknown,
  title: string,
  still: Still | undefined,
  remember: Remember<Bytes>,
  revoke: Revoke | undefined,
): SealedFile {
  // Asked before remember, so that a dead opening creates no object URL at all.
  if (isDead(still)) return { stale: true };
  const type = openingType(contentType);
  const href = remember(bytes, type);
  // Asked again because remember is the caller's code and the opening may have ended meanwhile;
  // from here on an unused URL has to be given back.
  if (!isDead(still)) return { stale: false, mode: 'file', href, title, type, ephemeral: true };
  revoke?.(href);
  return { stale: true, revoked: href };
}

const unreadable = 'Không đọc được tệp.';

/** Throws on anything but padded standard Base64. */
export function bytesFromBase64(value: unknown): Uint8Array<ArrayBuffer> {
  // Line breaks and spaces go first, so Base64 wrapped over several lines is accepted and the
  // length test counts real characters only.
  const data = text(value).replace(/\s+/g, '');
  const digits = data.replace(/={1,2}$/, '');
  // For example, "TWE=" has length 4 and digits "TWE", so it passes; "TWE" fails on length, "A==="
  // leaves "A=" and fails on the stray sign. Empty input and the URL alphabet with - and _ are
  // refused too.
  if (!digits || data.length % 4 !== 0 || /[^A-Za-z0-9+/]/.test(digits)) throw new Error(unreadable);
  const binary = atob(data);
  const bytes = new Uint8Array(binary.length);
  // atob yields one character per byte with codes 0 to 255, so each code fits its array element
  // without loss.
  for (let index = 0; index < binary.length; index++) bytes[index] = binary.charCodeAt(index);
  return bytes;
}

const refusals = new Map([
  ['unauthenticated', 'Phiên đã hết. Đăng nhập lại rồi mở học liệu.'],
  ['permission-denied', 'Tài khoản không có quyền mở học liệu này.'],
  ['invalid-argument', 'Mã học liệu không còn hợp lệ. Tải lại danh sách.'],
  ['unavailable', 'Kho tệp đang bận. Bấm Mở để thử lại.'],
]);

/**
 * Keyed by details.reason, and consulted only when the code is failed-precondition; the map above
 * is keyed by the code itself.
 */
const preconditions = new Map([
  ['not-scheduled', 'Buổi chưa có lịch hợp lệ.'],
  ['no-session', 'Tài liệu chưa gắn buổi học.'],
  ['no-content', 'Học liệu chưa có tệp.'],
  ['too-large', 'Tệp quá lớn để mở trực tiếp — liên hệ trung tâm.'],
  ['key-config', 'Cổng học liệu chưa sẵn sàng. Tải lại trang.'],
]);

/** Why the backend gave no link to a material. */
export function linkErrorText(error: unknown): string {
  const { code: rawCode, message, details } = fields(error);
  // The prefix is cut so that "functions/unavailable" and "unavailable" find the same entry.
  const code = text(rawCode).replace(/^functions\//, '');
  const reason = text(fields(details).reason);
  if (code !== 'failed-precondition')
    return refusals.get(code) ?? (text(message) || 'Không mở được học liệu.');
  // Here the backend's own message wins over the fixed text; for the reasons in the map the fixed
  // text wins and the message is only a fallback.
  if (reason === 'not-ended') return text(message) || 'Tài liệu mở sau khi buổi kết thúc.';
  return preconditions.get(reason) ?? (text(message) || 'Chưa mở được học liệu.');
}
