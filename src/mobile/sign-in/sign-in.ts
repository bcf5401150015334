/*
 * Paints the sign-in page and answers its form. The answer to a submit hangs on app and not on the
 * form, so it works whether the form is painted before or after listenToSignIn runs. The two
 * halves meet in the prefix quilo-login: answerSignIn derives the ids of the form, button and
 * error line from it, so the markup and the prefix must change together.
 */
import { fields } from '../../common/record';
import type { PhoneRuntime } from '../../runtime/phone';
import { logo, wordmark } from '../ui/brand';
import { html, trusted } from '../ui/html';
import { messageOf } from '../ui/notice';
import { loginIllustration } from './illustration';
import { answerSignIn } from './submit';

export function paintSignIn(app: HTMLElement): void {
  // The provider also reports changes while a sign-in is under way; painting anew would empty the fields.
  if (app.querySelector('#quilo-login-form')) return;
  // Whoever comes here because their shared session has ended learns why.
  const status = globalThis.QuiloSharedDemo?.status;
  // The names email and password matter as much as the ids, because signIn reads the fields
  // through FormData. The error line is painted empty so that text put there later is announced as
  // an alert.
  app.innerHTML = html`<main class="login login-animated" data-screen="login">
    <header class="login-header"><div class="login-brand">${logo}${wordmark()}</div>${trusted(globalThis.QuiloI18n?.control())}</header>
    <div class="login-art" aria-hidden="true">${loginIllustration}<p>Học tập &amp; quản lý trung tâm</p></div>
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
      ${status ? html`<p class="muted shared-demo-status" role="status">${status}</p>` : ''}
    </section>
  </main>`.toString();
}

export function listenToSignIn(app: HTMLElement, runtime: PhoneRuntime): void {
  answerSignIn(app, runtime, { id: 'quilo-login', reasonOf });
}

function reasonOf(error: unknown): string {
  // This code gets one fixed text that does not tell which of the two fields was wrong. Other
  // errors go through messageOf, with a general text to fall back on.
  if (fields(error).code === 'shared-auth') return 'Email hoặc mật khẩu chưa đúng.';
  return messageOf(error, 'Không đăng nhập được. Kiểm tra kết nối rồi thử lại.');
}
