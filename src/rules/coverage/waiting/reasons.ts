/*
 * Gives the wait reasons their labels and next steps, and builds the options of the reason filter
 * from the same table. A reason that the table lacks is answered with one general entry, so
 * lookups always return a text.
 */
import { materialKindIds } from '../../../common/centre/material-kinds';
import { entryOf } from '../../../common/record';
import { UPLOAD_MAX } from '../../../common/upload';

interface Reason {
  readonly label: string;
  /** What to do about it; seeing an item never counts as having dealt with it. */
  readonly nextStep: string;
}

/**
 * Entries without a reason are read as "wait_other", which has no row below and so ends up here.
 * It isn't offered in the filter either.
 */
const other: Reason = {
  label: 'Cần bổ sung',
  nextStep: 'Cần bổ sung học liệu. Xem không được tính là đã xử lý.',
};

const reasons: Readonly<Record<string, Reason>> = {
  wait_missing: {
    label: 'Thiếu tệp',
    nextStep:
      'Chưa có bản tệp trên kho. Cần đưa tệp nguồn vào khóa này; không đánh dấu đã xử lý khi chỉ xem.',
  },
  wait_oversize: {
    label: `Tệp quá ${UPLOAD_MAX}`,
    nextStep: `Giữ trần ${UPLOAD_MAX}. Nén tệp hoặc gắn đường dẫn https trên form khóa này — không tăng hạn mức.`,
  },
  wait_kind: {
    label: 'Chưa rõ nhóm',
    nextStep: `Chưa đủ bằng chứng thuộc ${materialKindIds.length} nhóm. Đối chiếu rồi chọn nhóm trên form; không mặc định phiếu bài tập.`,
  },
  wait_session: {
    label: 'Chưa rõ buổi',
    nextStep: 'Chưa gắn buổi trên bản đồ. Không điền buổi từ tên tệp.',
  },
  wait_webapp: {
    label: 'Bài trên web',
    nextStep: 'Đây là bài trên web hoặc cần đăng nhập — không coi là liên kết chết.',
  },
};

const webappWithoutAddress = 'Bài trên web / cần đăng nhập. Chưa có đường dẫn nguồn để mở; không crawl thêm.';

/**
 * The options follow the order of the table, so moving a row there moves it in the filter. The
 * empty id comes first and filters nothing.
 */
export const REASON_OPTS: readonly { readonly id: string; readonly label: string }[] = [
  { id: '', label: 'Mọi lý do' },
  ...Object.entries(reasons).map(([id, { label }]) => ({ id, label })),
];

export function reasonLabel(reason: unknown): string {
  return (entryOf(reasons, reason) ?? other).label;
}

export function nextStepFor(reason: unknown, hasAddress: boolean): string {
  // This must come before the table lookup, whose text for web exercises doesn't say that the
  // address is missing.
  if (reason === 'wait_webapp' && !hasAddress) return webappWithoutAddress;
  return (entryOf(reasons, reason) ?? other).nextStep;
}
