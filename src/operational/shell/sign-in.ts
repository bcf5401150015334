/** What shows while nobody may read: the wait for the connection, the form, or why there is none. */
import { answerSignIn, type SignInForm } from '../../mobile/sign-in/submit';
import { logo } from '../../mobile/ui/brand';
import { type Html, html } from '../../mobile/ui/html';
import { messageOf } from '../../mobile/ui/notice';
import type { ProviderState } from '../../provider/contract';
import type { Shell } from './shell';

const connecting = html`<p>Đang kết nối hệ thống tài khoản…</p>
  <p class="muted" role="status">Đang tải cấu hình và dịch vụ đăng nhập.</p>`;

const welcome = html`<p><b>Cổng vận hành trung tâm</b></p>
  <p class="muted">Dành cho tài khoản được trung tâm cấp. Nhập email và mật khẩu của bạn.</p>
  <p class="demo" role="status">Chế độ xác minh chỉ đọc · dữ liệu được giới hạn theo quyền tài khoản.</p>`;

const accessRefused = html`<div class="gate-panel" role="alert">
  <h2>Tài khoản chưa có quyền truy cập</h2>
  <p>Hồ sơ chưa được cấp vai trò Quilo hợp lệ hoặc tài khoản đã bị khóa. Không tải dữ liệu; vui lòng liên hệ quản trị trung tâm.</p>
  <button type="button" class="btn line full" data-signout>Đăng xuất</button>
</div>`;

/**
 * Failed scripts go before the provider's own error: with `failed` as ['auth.js'] the detail names
 * auth.js and `error` is left out. If both are empty, the fixed sentence in the markup stands in.
 */
function connectionError(error: string, failed: readonly string[]): Html {
  const detail = failed.length > 0 ? `Không tải được thành phần: ${failed.join(', ')}` : error;
  return html`<div class="gate-panel" role="alert">
    <h2>Chưa thể kết nối</h2>
    <p>Kiểm tra kết nối mạng, cấu hình Firebase của ứng dụng và tên miền đăng nhập được phép. Sau đó thử tải lại.</p>
    <p class="error">${detail || 'Không khởi tạo được Firebase Auth.'}</p>
    <button type="button" class="btn full" data-operational-retry>Thử lại</button>
  </div>`;
}

function credentialForm(error: string): Html {
  return html`<form id="operational-login-form">
    <label>Email<input id="operational-email" name="email" type="email" autocomplete="username" autocapitalize="none" spellcheck="false" required></label>
    <label>Mật khẩu<input id="operational-password" name="password" type="password" autocomplete="current-password" required></label>
    <p id="operational-login-error" class="error" role="alert">${error}</p>
    <button id="operational-login-submit" class="btn full" type="submit">Đăng nhập</button>
  </form>`;
}

/**
 * One sign is enough. An undefined list of load failures counts as none.
 */
function isDisconnected({ status, mode }: ProviderState): boolean {
  return status === 'error' || mode === 'offline' || Boolean(globalThis.__quiloLoadFailures?.length);
}

/**
 * Besides choosing whether the form is painted, this tells `paintSignIn` whether a form that
 * already stands may stay.
 */
function asksCredentials(state: ProviderState): boolean {
  return state.status === 'anon' && Boolean(state.mode) && !isDisconnected(state);
}

function contentOf(state: ProviderState): Html {
  const { status, mode, error } = state;
  // A missing `mode` counts as still connecting, except with the status `error`, which would
  // otherwise hide behind the waiting text.
  if (['loading', 'initializing'].includes(status) || (!mode && status !== 'error')) return connecting;
  // Whoever is `signed` and still stands here has no role, or was stopped.
  const isRefused = ['blocked', 'norole', 'signed'].includes(status);
  // The panels are tested one by one, so two can show together: `blocked` with the mode `offline`
  // gives both the connection error and the refusal. The form joins neither, for it asks for
  // `anon` and a connection.
  return html`${welcome}
    ${isDisconnected(state) ? connectionError(error, globalThis.__quiloLoadFailures ?? []) : ''}
    ${isRefused ? accessRefused : ''}
    ${asksCredentials(state) ? credentialForm(error) : ''}`;
}

/**
 * Once the state no longer asks for credentials, the whole gate is written anew and the form goes
 * with it. The error is set as `textContent`, so it is never read as markup.
 */
export function paintSignIn({ app, auth: { state } }: Shell): void {
  const line = app.querySelector('#operational-login-error');
  // A failed try changes the provider's state too; painting anew would empty the fields.
  if (line && asksCredentials(state)) line.textContent = state.error;
  else {
    app.innerHTML =
      html`<main class="operational-gate"><section class="card">${logo}<h1>Quilo</h1>${contentOf(state)}</section></main>`.toString();
  }
}

/**
 * Called apart from `paintSignIn`, and handed the app element rather than the form, which comes
 * and goes with the state.
 */
export function listenToSignIn({ app, runtime, auth }: Shell): void {
  const form: SignInForm = {
    id: 'operational-login',
    // `auth.state` is read when a try fails, not when the listener is set up, so the provider's
    // latest reason wins over the thrown error.
    reasonOf: (error) =>
      auth.state.error || messageOf(error, 'Không đăng nhập được. Kiểm tra email và mật khẩu.'),
  };
  answerSignIn(app, runtime, form);
}
