/*
 * Holds the headings, sizes and tones of the schedule's dialogs, keyed by the name under which
 * each one is opened. Most entries are fixed text; a title or lead that depends on the page is a
 * function of it. The type parameter lists the names, so a dialog added here must be named there
 * too.
 */
import type { Dialogs } from '../portal';

export const dialogs: Dialogs<
  'session' | 'sessionView' | 'sessionCancel' | 'series' | 'makeup' | 'bulkMove'
> = {
  session: {
    // One dialog serves both uses: with `schedEdit` set it edits or moves a session, otherwise it
    // creates one.
    title: ({ state: { schedEdit } }) => (schedEdit ? 'Sửa hoặc dời buổi' : 'Tạo buổi học'),
    lead: 'Giờ theo múi giờ Việt Nam. Hệ thống tự kiểm trùng lớp, giáo viên và phòng.',
    size: 'm',
    kicker: 'Lịch học',
  },
  sessionView: {
    title: 'Chi tiết buổi học',
    // The lead depends on the user's role, and is empty while `OEScheduleOps` is not there.
    lead: (page) => globalThis.OEScheduleOps?.sessionViewLead(page.myRole()) ?? '',
    size: 'm',
    kicker: 'Lịch học',
    tone: 'info',
  },
  sessionCancel: {
    title: 'Hủy buổi học',
    lead: 'Xem hệ quả trước khi hủy.',
    size: 's',
    kicker: 'Lịch học',
    tone: 'danger',
  },
  series: {
    title: 'Tạo lịch lặp theo tuần',
    lead: 'Chọn lớp, thứ, giờ, khoảng ngày và buổi nội dung bắt đầu. Xem trước từng ngày rồi mới tạo.',
    size: 'l',
    kicker: 'Lịch học',
  },
  makeup: {
    title: 'Tạo buổi bù cả lớp',
    lead: 'Giữ nội dung và học liệu của buổi nghỉ. Chọn ngày, giờ, giáo viên, phòng — hệ thống kiểm trùng lịch.',
    size: 'm',
    kicker: 'Lịch học',
    tone: 'warn',
  },
  bulkMove: {
    title: 'Dời nhiều buổi',
    lead: 'Chọn buổi → xem trước từng dòng (máy chủ kiểm) → xác nhận. Mỗi buổi dời riêng, có kết quả từng dòng.',
    size: 'l',
    kicker: 'Lịch học',
    tone: 'warn',
  },
};
