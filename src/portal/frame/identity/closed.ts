/*
 * Supplies the page that stands in for one the gate keeps shut, while the account is still being
 * read or when entry is denied. The gate decides whether it shows; the lock, the sign-in status
 * and the start data then choose the words and whether a retry is offered.
 */
import { entryOf } from '../../../common/record';
import type { Portal } from '../../portal';
import { type AuthState, hasNoStart, isLocked } from './gate';

/**
 * The first three keys are matched against the sign-in status, so renaming one loses its words.
 * `otherRole` is what remains when nothing else explains the denial.
 */
const reasons = {
  norole: {
    title: 'Tài khoản chưa được cấp vai trò',
    body:
      'Bạn đã đăng nhập nhưng quản trị viên chưa gán vai trò cho tài khoản này. ' +
      'Liên hệ Phòng Đào Tạo hoặc quản trị viên để được cấp quyền.',
  },
  blocked: {
    title: 'Tài khoản đang bị tạm khóa',
    body: 'Quản trị viên đã tạm khóa tài khoản. Liên hệ quản trị viên để mở lại.',
  },
  error: {
    title: 'Chưa đọc được tài khoản',
    body: 'Không kết nối được máy chủ nên chưa biết bạn được mở trang nào. Kiểm tra mạng rồi thử lại.',
  },
  otherRole: {
    title: 'Vai trò của bạn không mở trang này',
    body: 'Trang này dành cho vai trò khác. Bạn có thể về khu vực làm việc của mình.',
  },
};

export function shows(page: Portal): boolean {
  return page.gate() === 'wait' || page.gate() === 'deny';
}

export function bindings(page: Portal) {
  const auth = page.liveAuth();
  // The order matters: a lock wins over any status, and a status such as `signed`, which has no
  // entry, goes on to the failed start and then to the role.
  const { title, body } =
    entryOf(reasons, isLocked(page) ? 'blocked' : auth.status) ??
    (hasNoStart(page) ? noStart(page) : reasons.otherRole);
  return {
    isAuthWait: page.gate() === 'wait',
    isNoAccess: page.gate() === 'deny',
    denyTitle: title,
    denyBody: body,
    retryAccount: retryOf(page, auth),
  };
}

const noStart = ({ state: { startError } }: Portal) => ({
  title: 'Chưa tải được dữ liệu của bạn',
  body: startError,
});

function retryOf(page: Portal, auth: AuthState): (() => void) | null {
  if (auth.status === 'error') return () => location.reload();
  return hasNoStart(page) ? () => page.loadPortalData(auth) : null;
}
