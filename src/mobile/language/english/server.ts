/** What the server of the shared demo refuses. */
export const server = {
  'Phiên demo đã hết hạn. Đăng nhập lại.': 'Your demo session has expired. Sign in again.',
  'Buổi học không hợp lệ.': 'The session is not valid.',
  'Chỉ giáo viên hoặc quản trị mở kho khóa học.':
    'Only teachers and administrators can open the course library.',
  'Khóa học không còn trong danh mục.': 'The course is no longer in the catalogue.',
  'Chỉ quản trị hoặc giáo viên đang dạy khóa này sửa được khóa học.':
    'Only administrators and the teachers of this course can edit it.',
  'Nguồn không còn trong khóa học.': 'The source is no longer in the course.',
  'Lớp không học khóa này.': 'The class does not take this course.',
  'Thao tác này không có trong demo chung.': 'This action is not available in the shared demo.',
  'Nội dung cần lưu không hợp lệ hoặc quá lớn.': 'The content to save is not valid, or is too large.',
  'Demo kết nối nhận tệp tối đa 512 KB.': 'The shared demo accepts files up to 512 KB.',
  'Loại học liệu không hợp lệ.': 'The material type is not valid.',
  'Nhập tên học liệu, tối đa 180 ký tự.': 'Enter a name for the material, up to 180 characters.',
  'Hướng dẫn quá dài.': 'The instructions are too long.',
  'Phần tệp không đúng vị trí.': 'A part of the file arrived out of order.',
  'Bộ nghe không hợp lệ.': 'The audio set is not valid.',
  'Bộ nghe quá lớn để tải một lần.': 'The audio set is too large to download at once.',
  'Xác nhận quyền sử dụng tệp trước khi tải.': 'Confirm your right to use the file before uploading.',
  'Buổi này vừa được người khác lưu. Chọn bản muốn tiếp tục.':
    'Someone else has just saved this session. Choose the version to continue with.',
  'Chỉ quản trị tạo khóa học.': 'Only administrators can create courses.',
  'Mã khóa học không hợp lệ.': 'The course code is not valid.',
  'Nhập tên khóa học, tối đa 120 ký tự.': 'Enter a name for the course, up to 120 characters.',
  'Số buổi dự kiến từ 1 đến 300.': 'Plan between 1 and 300 sessions.',
  'Nội dung buổi học quá dài.': "The session's content is too long.",
  'Hoạt động không hợp lệ.': 'The activity is not valid.',
  'Buổi này vừa được người khác lưu. Mở lại khóa học trước khi phát.':
    'Someone else has just saved this session. Reopen the course before publishing.',
  'Máy chủ demo gặp lỗi; thao tác chưa được ghi.': 'The demo server ran into an error; nothing was saved.',
  'Demo chung không mở ở địa chỉ này.': 'The shared demo does not open at this address.',
  'Tệp không hợp lệ.': 'The file is not valid.',
  'Demo chung không có chức năng này.': 'The shared demo does not have this feature.',
};
