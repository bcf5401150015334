import { expect, test, vi } from 'vitest';
import { portalPage, signIn } from '../../../../test/fixtures/portal-page';
import { bindings } from './login';

test('an email for a new password that was sent is no error, one that failed is', async () => {
  const resetPassword = vi.fn(async (_email: string) => {});
  signIn({ uid: 'an', role: 'hv' });
  Object.assign(globalThis.OEAuth ?? {}, { resetPassword });
  const page = await portalPage({ authNotice: 'Email hoặc mật khẩu không đúng.' });
  vi.spyOn(page, 'val').mockReturnValue('an@quilo.example');
  const shown = async () => {
    await bindings(page).doReset(new Event('click'));
    const { authSent, authHasError, authError } = bindings(page);
    return [authSent, authHasError, authError];
  };
  expect(await shown()).toEqual([true, false, 'Đã gửi email đặt lại mật khẩu tới an@quilo.example.']);
  resetPassword.mockRejectedValue(new Error());
  expect(await shown()).toEqual([false, true, 'Không gửi được email đặt lại. Liên hệ quản trị viên.']);
});
