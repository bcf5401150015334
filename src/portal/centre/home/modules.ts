import type { PageKey } from '../../portal';

/** The tiles at the foot of the administrator's home. */
export const modules: readonly (readonly [page: PageKey, label: string, about: string])[] = [
  [
    'adminMaterials',
    'Kho học liệu',
    'Slide, sách/giáo án, bài tập, đáp án: thêm tệp/link, gán khóa-lớp-buổi, phát hành, lưu trữ.',
  ],
  [
    'adminContent',
    'Nội dung website',
    'Tin tức, chương trình, ưu đãi, tuyển dụng, câu hỏi thường gặp, cơ sở và cờ công bố thông tin.',
  ],
  [
    'gvHome',
    'Cổng giáo viên theo lớp',
    'Bài giao, chấm bài, nhật ký buổi, điểm danh, báo cáo tiến độ của từng lớp.',
  ],
  ['adminClasses', 'Lớp & ghi danh', 'Xem danh sách lớp, tạo lớp, gán giáo viên, ghi danh học viên.'],
  ['adminSchedule', 'Lịch học', 'Buổi học theo giờ, ngày, tuần; đổi phòng hoặc huỷ buổi.'],
  ['adminStaff', 'Nhân sự', 'Tìm giáo viên và quản trị, xem lớp đang phụ trách.'],
  ['adminPeople', 'Học viên & phụ huynh', 'Hồ sơ học viên, phụ huynh và liên kết gia đình.'],
  ['adminCerts', 'Chứng nhận', 'Tạo, công bố, thu hồi chứng nhận theo học viên / lớp, kèm tệp PDF / ảnh.'],
  ['adminReports', 'Báo cáo', 'Một lớp trong một kỳ: chuyên cần, bài tập, báo cáo tiến độ.'],
  ['adminAudit', 'Nhật ký thay đổi', 'Ai làm gì, lúc nào — lọc theo thao tác, người, ngày.'],
  ['adminRoles', 'Phân quyền & người dùng', 'Vai trò tài khoản và quyền xem theo vai.'],
  ['adminSettings', 'Thiết lập', 'Danh mục cơ sở & phòng: thêm, sửa, ngừng dùng, khôi phục.'],
];
