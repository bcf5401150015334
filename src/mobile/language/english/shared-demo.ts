/** The connection to the shared demo, and what its server answers. */
export const sharedDemo = {
  'Đang kết nối demo chung…': 'Connecting to the shared demo…',
  'Tài khoản đã thay đổi. Đăng nhập lại để tiếp tục.': 'The account has changed. Sign in again to continue.',
  'Tài khoản đã thay đổi.': 'The account has changed.',
  'Phiên demo đã hết hạn. Nội dung đang nhập vẫn được giữ; chọn Đăng nhập lại sau khi sao chép phần cần giữ.':
    'Your demo session has expired. What you typed has been kept; copy anything you need, then choose Sign in again.',
  'Không kết nối được demo chung.': 'Could not connect to the shared demo.',
  'Chọn tệp lớn hơn 0 và tối đa 100 MB.': 'Choose a file that is not empty and at most 100 MB.',
  'Không có quyền hoặc chưa có tệp trên Cloud.': 'You have no access, or the file is not in the Cloud yet.',
  'Đăng nhập để mở tệp demo chung.': 'Sign in to open shared demo files.',
  'Tài khoản đã thay đổi. Mở lại tệp để tiếp tục.':
    'The account has changed. Open the file again to continue.',
  'Tệp Cloud không hợp lệ.': 'The Cloud file is not valid.',
  'Tệp Cloud chưa tải đủ.': 'The Cloud file did not download completely.',
  'Đăng nhập để tải tệp.': 'Sign in to download files.',
  'Kích thước tệp không hợp lệ.': 'The file size is not valid.',
  'Tệp chưa tải đủ.': 'The file did not download completely.',
  'Đăng nhập để kiểm tra bộ nghe.': 'Sign in to check the audio set.',
  'Không có quyền hoặc nguồn đã thay đổi.': 'You have no access, or the source has changed.',
  'Tài khoản đã thay đổi. Tải lại danh sách để kiểm tra.':
    'The account has changed. Reload the list to check.',
  'Cloud chưa nhận được tệp.': 'The Cloud did not receive the file.',
  'Cloud chưa xác nhận đủ phần tệp.': 'The Cloud has not confirmed all parts of the file.',
  'Cloud chưa cung cấp phiên tải hợp lệ. Vui lòng thử lại.':
    'The Cloud could not start the upload. Please try again.',
  'Đăng nhập để tải nguồn khóa học.': 'Sign in to upload course sources.',
  'Lượt tải chưa hợp lệ.': 'The upload is not valid.',
  'Đăng nhập để chuẩn bị học liệu.': 'Sign in to prepare materials.',
  'Đang lưu thao tác trước. Vui lòng chờ.': 'Still saving your last change. Please wait.',
  'Tài khoản đã thay đổi. Mở lại danh sách để kiểm tra.':
    'The account has changed. Open the list again to check.',
  'Đang đồng bộ thao tác trước. Vui lòng chờ.': 'Still syncing your last change. Please wait.',
  'Tài khoản đã thay đổi. Mở lại dữ liệu để kiểm tra kết quả.':
    'The account has changed. Reopen the data to check the result.',
  'Phiên demo đã hết hạn. Đăng nhập lại để tiếp tục.':
    'Your demo session has expired. Sign in again to continue.',
  'Đăng nhập demo chung trước khi lưu.': 'Sign in to the shared demo before saving.',
  'Demo vừa được thay đổi trên thiết bị khác. Giữ nội dung đang nhập, kiểm tra rồi bấm lưu lại; chưa ghi thao tác này.':
    'The demo was just changed on another device, so this was not saved. Your text is still here: check it and save again.',
  'Demo kết nối nhận tệp tối đa 512 KB. Học liệu lớn dùng link tải.':
    'The shared demo accepts files up to 512 KB. Use a download link for large materials.',
  'Không đọc đủ byte của tệp. Chọn lại tệp rồi thử lại.':
    'The file could not be read whole. Choose it again and try once more.',
  'Đăng nhập để xem kho khóa học.': 'Sign in to see the course library.',
  'Đăng nhập để mở khóa học.': 'Sign in to open the course.',
  'Đăng nhập để xem thông báo.': 'Sign in to see notifications.',
  'Demo chung': 'Shared demo',
  'web và app đã kết nối': 'web and app connected',
  'đăng nhập để kết nối': 'sign in to connect',
  'Phiên demo đã hết hạn': 'Demo session expired',
  'nhập tài khoản để đăng nhập lại': 'enter your account to sign in again',
  'đăng nhập lại để tiếp tục': 'sign in again to continue',
  'Đăng nhập chưa thành công': 'Sign-in failed',
  'kiểm tra email và mật khẩu': 'check your email and password',
  'Có thay đổi từ thiết bị khác': 'Changed on another device',
  'cần tải lại dữ liệu': 'reload the data',
  'Chưa đồng bộ': 'Not synced',
  'kiểm tra mạng rồi thử lại': 'check your connection and try again',
  'Đang tải học liệu lên Cloud': 'Uploading the material to the Cloud',
};
