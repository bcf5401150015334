/** The inbox and its notifications. */
export const inbox = {
  'Đã có điểm và nhận xét': 'Grade and comments available',
  'Đã có báo cáo tiến độ': 'Progress report available',
  '{#} học liệu': '{#} material{s}',
  'Học liệu mới': 'New material',
  'Bài nộp cần chấm': 'Submission to grade',
  'Bài nộp đã chấm': 'Submission graded',
  'Liên kết phụ huynh chờ duyệt': 'Parent link awaiting approval',
  'Lộ trình buổi học mới': 'New session plan',
  'Không còn quyền xem thông báo của học viên này.': "You can no longer see this student's notifications.",
  'Trang không hợp lệ.': 'The page is not valid.',
  'Danh sách thông báo không hợp lệ.': 'The list of notifications is not valid.',
  'Thiết bị không hợp lệ.': 'The device is not valid.',
};
