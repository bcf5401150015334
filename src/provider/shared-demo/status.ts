/** The connection line. */
export const statuses = {
  connecting: 'Đang kết nối demo chung…',
  connected: 'Demo chung · web và app đã kết nối',
  signedOut: 'Demo chung · đăng nhập để kết nối',
  signedOutExpired: 'Phiên demo đã hết hạn · nhập tài khoản để đăng nhập lại',
  expired: 'Phiên demo đã hết hạn · đăng nhập lại để tiếp tục',
  wrongSignIn: 'Đăng nhập chưa thành công · kiểm tra email và mật khẩu',
  conflict: 'Có thay đổi từ thiết bị khác · cần tải lại dữ liệu',
  unreachable: 'Chưa đồng bộ · kiểm tra mạng rồi thử lại',
} as const;

/** Straight into the page: while a form is open the shell paints nothing, and that is when the line matters most. */
export function showOnPage(status: string, expired: boolean): void {
  for (const line of document.querySelectorAll('.demo, .shared-demo-status')) {
    if (line.textContent !== status) line.textContent = status;
  }
  for (const button of document.querySelectorAll('[data-relogin-shared]')) {
    button.toggleAttribute('hidden', !expired);
  }
}
