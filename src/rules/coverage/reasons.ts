/*
 * Holds the vocabulary of the coverage queue: for each reason a short label and an instruction,
 * plus the rules that sort reasons into groups. Both tables are typed by the same union, so a new
 * reason doesn't compile until it has both texts. The functions take plain strings, because
 * reasons arrive from catalogue data and may be unknown here.
 */
import { UPLOAD_MAX } from '../../common/upload';

/** How ready a library source is to be put into the store. The last two are found by the queue itself. */
export type Reason =
  | 'ok'
  | 'webapp'
  | 'folder'
  | 'external'
  | 'noManifest'
  | 'missing'
  | 'oversize'
  | 'kind'
  | 'brand'
  | 'shared'
  | 'dup';

export const REASON_SHORT: Readonly<Record<Reason, string>> = {
  ok: 'Sẵn sàng nhập',
  webapp: 'Bài trên web',
  folder: 'Thư mục nhiều tệp',
  external: 'Link ngoài / cần quyền',
  noManifest: 'Không có trong manifest',
  missing: 'Tệp không còn trên đĩa',
  oversize: `Tệp quá ${UPLOAD_MAX}`,
  kind: 'Chưa rõ nhóm',
  brand: 'Thương hiệu cũ',
  shared: 'Dùng ở nhiều buổi',
  dup: 'Trùng bản ghi',
};

export const NEXT_STEP: Readonly<Record<Reason, string>> = {
  ok: 'Gắn vào buổi rồi tải tệp từ kho lên.',
  webapp: 'Không nhập thành tệp. Nếu cần, tạo tài liệu dạng URL trỏ tới bài trên web.',
  folder: 'Chọn từng tệp con cần dùng; không nhập cả thư mục thành một tài liệu.',
  external: 'Kiểm quyền truy cập / đăng nhập trước; có quyền thì gắn dạng URL.',
  noManifest: 'Tệp chưa có trong kho — cần tải bổ sung.',
  missing: 'Tệp đã mất trên đĩa so với manifest — cần tải lại từ nguồn.',
  oversize: `Nén dưới ${UPLOAD_MAX} hoặc gắn đường dẫn https.`,
  kind: 'Chọn nhóm (slide, phiếu, đáp án…) khi gắn vào buổi.',
  brand: 'Chờ bản Quilo thay thế; không phát hành bản thương hiệu cũ.',
  shared:
    'Mục lục dùng nguồn này ở nhiều buổi. Một bản ghi + một tệp gắn được nhiều buổi; gắn từng buổi cần dùng.',
  dup: 'Có hơn một bản ghi cấp khóa cho cùng nguồn — giữ bản đang dùng, lưu trữ bản thừa.',
};

function isReason(reason: string): reason is Reason {
  // Testing own keys keeps inherited names such as "toString" from passing as reasons.
  return Object.hasOwn(REASON_SHORT, reason);
}

/**
 * An unknown reason is shown as it stands.
 */
export function reasonLabel(reason: string): string {
  return isReason(reason) ? REASON_SHORT[reason] : reason;
}

/**
 * An unknown reason gives an empty string, which lets mapDraft fall back to the raw reason in its
 * message.
 */
export function nextStep(reason: string): string {
  return isReason(reason) ? NEXT_STEP[reason] : '';
}

/** A file that exists but can't be taken as it is still gets its draft record, to be completed later. */
const MAPPABLE: readonly string[] = ['ok', 'kind', 'oversize', 'brand'];

/**
 * This is a list of what is allowed, so an unknown reason is refused.
 */
export function isMappable(reason: string): boolean {
  return MAPPABLE.includes(reason);
}

/**
 * This is a list of exceptions, so here an unknown reason counts as a file.
 */
export function isFileReason(reason: string): boolean {
  return !['webapp', 'folder', 'external'].includes(reason);
}
