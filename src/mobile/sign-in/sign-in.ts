import { fields } from '../../common/record';
import type { PhoneRuntime } from '../../runtime/phone';
import { logo, wordmark } from '../ui/brand';
import { html, trusted } from '../ui/html';
import { messageOf } from '../ui/notice';
import { illustration } from './illustration';

export function paintSignIn(app: HTMLElement): void {
  // The provider also reports changes while a sign-in is under way; painting anew would empty the fields.
  if (app.querySelector('#quilo-login-form')) return;
  app.innerHTML = html`<main class="login login-animated" data-screen="login">
    <header class="login-header"><div class="login-brand">${logo}${wordmark()}</div>${trusted(globalThis.QuiloI18n?.control())}</header>
    <div class="login-art" aria-hidden="true">${illustration}<p>Học tập &amp; quản lý trung tâm</p></div>
    <section class="login-form-area" aria-labelledby="quilo-login-title">
      <h1 id="quilo-login-title">Đăng nhập<span class="login-title-to"> to</span> ${wordmark('login-title-brand')}</h1>
      <form id="quilo-login-form">
        <label for="quilo-login-email">Email</label>
        <input id="quilo-login-email" name="email" type="email" autocomplete="username" autocapitalize="none" spellcheck="false" required>
        <label for="quilo-login-password">Mật khẩu</label>
        <input id="quilo-login-password" name="password" type="password" autocomplete="current-password" required>
        <p id="quilo-login-error" class="error" role="alert" aria-live="polite"></p>
        <button id="quilo-login-submit" class="btn full" type="submit">Đăng nhập</button>
      </form>
    </section>
  </main>`.toString();
}

/** In the capture phase: before any editor takes the form for one of its own. */
export function listenToSignIn(app: HTMLElement, runtime: PhoneRuntime): void {
  app.addEventListener(
    'submit',
    (event) => {
      const form = event.target;
      if (!(form instanceof HTMLFormElement) || form.id !== 'quilo-login-form') return;
      event.preventDefault();
      signIn(runtime, form);
    },
    true,
  );
}

async function signIn(runtime: PhoneRuntime, form: HTMLFormElement): Promise<void> {
  const submit = form.querySelector<HTMLButtonElement>('#quilo-login-submit');
  const line = form.querySelector('#quilo-login-error');
  if (!submit || !line || submit.disabled) return;
  const given = new FormData(form);
  submit.disabled = true;
  submit.textContent = 'Đang đăng nhập…';
  line.textContent = '';
  try {
    await runtime.signIn(String(given.get('email')).trim(), String(given.get('password')));
  } catch (error) {
    line.textContent =
      fields(error).code === 'shared-auth'
        ? 'Email hoặc mật khẩu chưa đúng.'
        : messageOf(error, 'Không đăng nhập được. Kiểm tra kết nối rồi thử lại.');
  }
  if (!form.isConnected) return;
  submit.disabled = false;
  submit.textContent = 'Đăng nhập';
}
