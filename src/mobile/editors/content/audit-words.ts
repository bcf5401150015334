/** The change log's words for the fields and values of the records. */

import { auditTable, otherActions } from '../../../common/centre/audit-actions';
import { isShared } from '../editor';

/** The log also holds what was done in the portal. Those rows have no label but the name of their action. */
const portalActions: ReadonlyMap<unknown, string> = new Map([...auditTable, ...otherActions]);

export const actionLabels = { create: 'Tạo mới', update: 'Cập nhật', delete: 'Xóa' };

export const fieldLabels = {
  kind: 'Loại nội dung',
  status: 'Trạng thái',
  published: 'Phát hành',
  archived: 'Lưu trữ',
  role: 'Vai trò',
  active: 'Hoạt động',
  classId: 'Lớp',
  studentUid: 'Học viên',
  sessionNo: 'Buổi',
  staffUid: 'Giáo viên',
  date: 'Ngày học',
  startMin: 'Bắt đầu',
  endMin: 'Kết thúc',
  room: 'Phòng',
  title: 'Tên',
  name: 'Họ tên',
  capacity: 'Sức chứa',
  visibility: 'Quyền xem',
  sourceType: 'Nguồn học liệu',
  fileName: 'Tên tệp',
  body: 'Nội dung',
  description: 'Mô tả',
  instructions: 'Yêu cầu',
  storagePath: 'Tệp đính kèm',
  programId: 'Chương trình',
  code: 'Mã',
  byUid: 'Người ghi',
  staffUids: 'Giáo viên phụ trách',
  studentUids: 'Học viên',
  updatedAt: 'Thời điểm cập nhật',
  taught: 'Nội dung đã dạy',
  homework: 'Bài tập về nhà',
  note: 'Ghi chú',
  comment: 'Nhận xét',
  score: 'Điểm',
  text: 'Nội dung',
  url: 'Đường dẫn',
  id: 'Mã hồ sơ',
};

export const valueLabels = {
  draft: 'Bản nháp',
  published: 'Đã phát hành',
  archived: 'Đã lưu trữ',
  open: 'Đang mở',
  studying: 'Đang học',
  closed: 'Đã đóng',
  completed: 'Hoàn thành',
  paused: 'Tạm dừng',
  recruiting: 'Đang tuyển',
  scheduled: 'Đã xếp lịch',
  cancelled: 'Đã nghỉ',
  active: 'Đang hoạt động',
  enrolled: 'Học viên đã ghi danh',
  teacher: 'Giáo viên / quản trị',
  personal: 'Cá nhân',
  url: 'Link tải',
  upload: 'Tệp trên Cloud',
  hv: 'Học viên',
  ph: 'Phụ huynh',
  gv: 'Giáo viên',
  admin: 'Quản trị',
};

/** What an edition of the app may word differently. */
export const demoWords = () => ({
  lead: isShared()
    ? 'Lịch sử thay đổi dữ liệu demo. Mới nhất ở đầu danh sách.'
    : 'Lịch sử thay đổi dữ liệu demo trên thiết bị. Mới nhất ở đầu danh sách.',
  valueLabels,
  portalActions,
});
