/** What any form says of a save that went wrong, or that somebody else's came before. */
export const saving = {
  'Không kết nối được máy chủ. Kiểm tra mạng rồi thử lại.':
    'The server could not be reached. Check your connection and try again.',
  'Tài khoản không có quyền với dữ liệu này.': 'Your account has no right to this data.',
  'Phiên đăng nhập đã hết. Đăng nhập lại để tiếp tục.': 'Your session has ended. Sign in again to continue.',
  'Mất kết nối nên chưa rõ đã lưu hay chưa. Kiểm tra mạng rồi bấm lưu lại.':
    'The connection was lost, so it is not known whether this was saved. Check your connection and save again.',
  'Lần bấm trước đã lưu xong với lựa chọn khi đó. Bấm lưu lần nữa nếu muốn lưu thêm lựa chọn đang hiện.':
    'Your earlier press was saved with the choice of that moment. Press save again if you want to add the present choice too.',
  'Lý do vẫn như ở lần bấm trước.': 'The reason stays as it was at your earlier press.',
  'Chưa lưu: từ lúc bạn mở, người khác đã đổi nội dung này. Đang lưu trên hệ thống:':
    'Not saved: somebody else has changed this since you opened it. Stored now:',
  '• {*}: “{}”': '• {*}: “{}”',
  '• {*}: (để trống)': '• {*}: (empty)',
  'Màn hình đã hiện phần mới, nội dung bạn nhập (nếu có) vẫn còn. Xem lại rồi bấm lần nữa.':
    'The screen shows what is new, and whatever you have typed is still there. Read it, then press again.',
};
