import { seedPassword } from '../../../settings';
import { reasonOf } from '../../kit/load';
import { scriptsHaveRun } from '../../kit/scripts';
import type { Portal } from '../../portal';
import { hasClosedAccount } from './gate';

export const state = {
  authBusy: false,
  authNotice: '',
  /** The notice tells that the email for a new password is on its way. */
  authSent: false,
};

export function shows(page: Portal): boolean {
  const isHere = page.state.page === 'login' && !page.signedUser() && !hasClosedAccount(page);
  return isHere || page.gate() === 'login';
}

export function bindings(page: Portal) {
  const { authBusy, authNotice, authSent } = page.state;
  const { mode, error } = page.liveAuth();
  const provider = globalThis.OEAuth;
  const password = provider?.seedPassword || seedPassword;
  return {
    isLogin: true,
    authBusy,
    // The provider keeps its error until the next sign-in, so a newer notice of this page goes first.
    authError: authNotice || error,
    authHasError: !authBusy && !authSent && Boolean(error || authNotice),
    authSent,
    authLocal: mode === 'emulator' && !globalThis.OE_ENROLL_EMU,
    authOffline: mode === 'offline',
    seedPassword: password,
    seedAccounts: (provider?.seedAccounts ?? []).map(({ uid, email, role, roleLabel, name, area }) => ({
      uid,
      email,
      roleLabel: roleLabel ?? page.roleLabelOf(role),
      area: area ?? name,
      fill: (event: Event) => {
        event.preventDefault();
        write('oe-login-email', email);
        write('oe-login-pass', password);
      },
    })),
    loginLabel: authBusy ? 'Đang kiểm tra…' : 'Đăng nhập',
    doLogin: (event: Event) => signIn(page, event),
    doReset: (event: Event) => resetPassword(page, event),
    loginContact: page.goPage('contact'),
  };
}

async function signIn(page: Portal, event: Event): Promise<void> {
  event.preventDefault();
  if (page.state.authBusy) return;
  const [email, password] = [page.val('oe-login-email'), page.val('oe-login-pass')];
  page.setState({ authBusy: true, authNotice: '', authSent: false });
  await scriptsHaveRun();
  const provider = globalThis.OEAuth;
  if (!provider?.signIn) {
    const authNotice = 'Chưa tải được hệ thống đăng nhập. Tải lại trang giúp mình nhé.';
    page.setState({ authBusy: false, authNotice });
    return;
  }
  try {
    await provider.signIn(email, password);
    page.setState({ authBusy: false });
  } catch (error) {
    // Usually the provider's state holds the reason, which then shows by itself.
    const authNotice = provider.state.error
      ? ''
      : reasonOf(error, 'Chưa đăng nhập được. Thử lại giúp mình nhé.');
    page.setState({ authBusy: false, authNotice });
  }
}

async function resetPassword(page: Portal, event: Event): Promise<void> {
  event.preventDefault();
  const email = page.val('oe-login-email').trim();
  page.setState({ authSent: false });
  if (!email) {
    page.setState({ authNotice: 'Nhập email trước khi đặt lại mật khẩu.' });
    return;
  }
  await scriptsHaveRun();
  const provider = globalThis.OEAuth;
  if (!provider?.resetPassword) return;
  try {
    await provider.resetPassword(email);
    page.setState({ authNotice: `Đã gửi email đặt lại mật khẩu tới ${email}.`, authSent: true });
  } catch {
    page.setState({ authNotice: 'Không gửi được email đặt lại. Liên hệ quản trị viên.' });
  }
}

function write(id: string, value: string): void {
  const field = document.getElementById(id);
  if (field instanceof HTMLInputElement) field.value = value;
}
