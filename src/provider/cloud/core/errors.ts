import { entryOf, fields } from '../../../common/record';
import { text } from '../../../common/text';

/** An error that callers tell apart by its code. A plain refusal is a plain `Error`. */
export function failure(code: string, message: string): Error & { readonly code: string } {
  return Object.assign(new Error(message), { code });
}

export const codeOf = (error: unknown): string => text(fields(error).code);
export const messageOf = (error: unknown): string => text(fields(error).message);

export const notConnected = 'Chưa nối Firebase';
export const unavailable = () => failure('unavailable', notConnected);
export const writeActorStale = () => failure('stale', 'Phiên đã đổi. Bài chưa ghi sang tài khoản khác.');

/** Throws what a rule has against a write, if anything. */
export function refuseWith(reason: string | null | undefined): void {
  if (reason) throw new Error(reason);
}

/** A rule module at the moment of use: a page may lack it, or replace it after this script has run. */
export function loaded<Module>(module: Module | undefined, missing: string): Module {
  if (!module) throw new Error(missing);
  return module;
}

const wrongSignIn = 'Email hoặc mật khẩu không đúng.';

const friendlyTexts: Readonly<Record<string, string>> = {
  'auth/invalid-email': 'Email không đúng định dạng.',
  'auth/user-disabled': 'Tài khoản đã bị tạm khóa. Liên hệ quản trị viên.',
  'auth/user-not-found': wrongSignIn,
  'auth/wrong-password': wrongSignIn,
  'auth/invalid-credential': wrongSignIn,
  'auth/too-many-requests': 'Thử quá nhiều lần. Vui lòng chờ ít phút rồi đăng nhập lại.',
  'auth/network-request-failed': 'Mất kết nối. Kiểm tra mạng hoặc emulator rồi thử lại.',
  'permission-denied': 'Tài khoản không có quyền với dữ liệu này.',
  'storage/unauthorized': 'Tài khoản không có quyền mở tệp này.',
};

export function friendlyError(code: string, fallback?: string): string {
  return entryOf(friendlyTexts, code) ?? (fallback || 'Không đăng nhập được. Vui lòng thử lại.');
}
