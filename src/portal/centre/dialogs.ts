/*
 * Holds the fixed wording, size and tone of the four certificate dialogs. Each name stands twice,
 * in the type argument and as a key, so a new dialog has to be added in both places.
 */
import type { Dialogs } from '../portal';

export const dialogs: Dialogs<'cert' | 'certPub' | 'certRev' | 'certHist'> = {
  cert: {
    title: 'Chứng nhận',
    lead: 'Lưu nháp trước; gắn tệp PDF / ảnh; công bố sau khi kiểm. Chỉ quản trị.',
    size: 'm',
    kicker: 'Chứng nhận',
  },
  certPub: {
    title: 'Công bố chứng nhận',
    lead: 'Kiểm người nhận và tệp trước khi công bố.',
    size: 's',
    kicker: 'Chứng nhận',
    tone: 'warn',
  },
  certRev: {
    title: 'Thu hồi chứng nhận',
    lead: 'Thu hồi có lý do; lịch sử giữ nguyên.',
    size: 's',
    kicker: 'Chứng nhận',
    tone: 'danger',
  },
  certHist: {
    title: 'Lịch sử chứng nhận',
    lead: 'Tạo, sửa, tải / thay tệp, công bố, thu hồi — chỉ quản trị xem.',
    size: 'm',
    kicker: 'Chứng nhận',
    tone: 'info',
  },
};
