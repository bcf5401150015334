import { text } from './text';

/** The file types that the centre takes, for materials and for coursework alike. */
const OK_EXT: readonly string[] = [
  ...['pdf', 'doc', 'docx', 'ppt', 'pptx', 'xls', 'xlsx'],
  ...['png', 'jpg', 'jpeg', 'webp', 'gif', 'txt', 'mp3', 'mp4', 'csv'],
];

const megabytes = 15;
export const UPLOAD_MAX_BYTES = megabytes * 1024 * 1024;
/** The same in words, for every text that names it. */
export const UPLOAD_MAX = `${megabytes} MB`;

/** A chosen file, as far as the upload rules look at it. */
export interface ChosenFile {
  readonly name?: unknown;
  readonly size?: unknown;
}

/** Of a chosen file that was saved anew, moved or deleted since: no program may read it before it is chosen again. */
export const UNREADABLE_FILE = 'Không đọc đủ byte của tệp. Chọn lại tệp rồi thử lại.';

/** What stands after the last dot, in lower case; empty without a dot. */
export function extensionOf(name: unknown): string {
  const pieces = text(name).toLowerCase().split('.');
  return pieces.length > 1 ? (pieces.at(-1) ?? '') : '';
}

/** Why the file can't be taken, or null. Files without an extension are taken: phones share some of them so. */
export function uploadRefusal(
  file: ChosenFile | null | undefined,
  maxBytes: number,
  tooLarge: string,
): string | null {
  if (!file) return 'Chưa chọn tệp.';
  if (Number(file.size) > maxBytes) return tooLarge;
  const extension = extensionOf(file.name);
  if (!extension || OK_EXT.includes(extension)) return null;
  return `Định dạng .${extension} chưa nhận. Dùng PDF, Office, ảnh, nghe/nhìn hoặc TXT.`;
}

/** The file's name as the last part of a storage path. Certificates fold their names instead, with `-`. */
export function storageName(name: unknown): string {
  const last = text(name).split(/[/\\]/).at(-1) ?? '';
  const safe = last.replace(/[^A-Za-z0-9._-]/g, '_').slice(0, 120);
  // "." and ".." would name a folder of the path.
  return /^\.{0,2}$/.test(safe) ? 'tep' : safe;
}

/** Whether a text still shows where a file lay on someone's computer. Such a text is never shown as a name. */
export function isLocalPath(value: unknown): boolean {
  return /02_files|[/\\](users|volumes)[/\\]|lms_kho/i.test(text(value));
}
