/** What the shell shows in a screen's place, and how it holds still during a save. */
import type { SignedUser } from '../../provider/contract';
import type { Route } from '../../runtime/phone';
import type { Model } from '../model';
import { btn, empty, section } from '../ui/blocks';
import { type Html, html } from '../ui/html';
import { messageOf } from '../ui/notice';

export const loadingBody = html`<div class="empty loading">Đang tải…</div>`;

export function failure(error: unknown): Html {
  return html`<section class="card failure">
    <h2>Không tải được nội dung</h2>
    <p class="error" role="alert">${messageOf(error, 'Kiểm tra kết nối rồi thử lại.')}</p>
    <button type="button" class="btn full" data-retry>Thử lại</button>
  </section>`;
}

/**
 * Holds back only users of role 'ph', and not on home or profile, where noChild sends them to
 * choose. An empty children list counts as lacking, and so does a selection that is no longer in
 * it: with children a and b and c selected, the answer is true.
 */
export function lacksChild({ children }: Model, user: SignedUser, { screen }: Route): boolean {
  if (user.role !== 'ph' || screen === 'home' || screen === 'profile') return false;
  return !children.some(({ uid }) => uid === user.selectedStudentUid);
}

export function noChild({ children }: Model): Html {
  // With children in the model it is the selection that fails, so the advice is to choose one.
  // With none there is nothing to choose.
  const advice =
    children.length > 0
      ? 'Chọn con đã được duyệt liên kết trên Trang chủ để xem dữ liệu.'
      : 'Chưa có liên kết phụ huynh được duyệt. Khi liên kết bị thu hồi, bạn không còn quyền xem dữ liệu học viên.';
  return html`${section('Liên kết phụ huynh', empty(advice))}${btn('Về Trang chủ', 'home', {}, 'line full')}`;
}

export function showFailure(app: HTMLElement): void {
  app.innerHTML = html`<main><section class="card boot">
    <h1>Chưa mở được ứng dụng</h1>
    <p>Dữ liệu hoặc thành phần khởi động chưa tải đủ. Thử mở lại; dữ liệu đã lưu vẫn giữ trên thiết bị.</p>
    <button type="button" id="restart-app" class="btn full">Thử lại</button>
  </section></main>`.toString();
  // The button exists only once innerHTML is set, so it is looked up and wired afterwards.
  app.querySelector('#restart-app')?.addEventListener('click', () => location.reload());
}

/** Buttons that the shell has locked. Others may be disabled for a reason of their own and stay so. */
const locked = new WeakSet<HTMLButtonElement>();

/**
 * Works in both directions and can be called repeatedly. A button that was disabled beforehand is
 * passed over and does not enter the set, so the call with busy false leaves it disabled.
 */
export function lockButtons(app: HTMLElement, busy: boolean): void {
  for (const button of app.querySelectorAll('button')) {
    // A button marked editorLocked stays locked after the save has ended, until a later call finds
    // the mark gone.
    const lock = busy || button.dataset.editorLocked === 'true';
    if (lock && !button.disabled) {
      button.disabled = true;
      locked.add(button);
    } else if (!lock && locked.delete(button)) {
      button.disabled = false;
    }
  }
}
