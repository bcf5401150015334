import type { Notification } from '../../provider/shared-demo/protocol';
import { hiddenWhen, icon } from '../ui/blocks';
import { type Html, html } from '../ui/html';
import { own } from '../ui/own';
import type { Feed } from './feed';
import { lacksChild } from './identity';
import { fromBridge, type Push } from './push';

export const dialogOf = () => document.querySelector<HTMLDialogElement>('dialog#quilo-notifications');

function countOf({ page }: Feed): string {
  const unread = page?.unread ?? 0;
  return unread > 99 ? '99+' : String(unread || '');
}

/** Named by its title: an `aria-label` would have to repeat the count, which is its description instead. */
export function bellMarkup(feed: Feed): Html {
  const count = countOf(feed);
  return html`<button type="button" class="iconbtn notification-bell" data-notifications title="Thông báo" aria-describedby="quilo-inbox-count" aria-haspopup="dialog" aria-controls="quilo-notifications" aria-expanded="${String(feed.wanted)}">${icon('notifications')}<span class="notification-count" id="quilo-inbox-count" aria-hidden="true" data-inbox-count ${hiddenWhen(!count)}>${count}</span></button>`;
}

export function panelMarkup(): Html {
  return html`<dialog id="quilo-notifications" class="notification-panel" aria-labelledby="quilo-inbox-title">
    <div class="panel-head">
      <div class="body"><h2 id="quilo-inbox-title">Thông báo</h2><small class="muted" data-inbox-summary></small></div>
      <button type="button" class="iconbtn" data-close-notifications aria-label="Đóng thông báo">${icon('close')}</button>
    </div>
    <div class="notification-push" data-push-panel hidden>
      <p data-push-status role="status"></p>
      <button type="button" class="btn line" data-push-toggle>Bật nhận</button>
    </div>
    <div class="ux-tabs" role="tablist" aria-label="Lọc thông báo">
      <button type="button" role="tab" data-inbox-filter="unread" aria-controls="quilo-inbox-list">Chưa đọc</button>
      <button type="button" role="tab" data-inbox-filter="all" aria-controls="quilo-inbox-list">Tất cả</button>
    </div>
    <button type="button" class="notification-mark" data-inbox-mark-page>Đánh dấu trang này đã đọc</button>
    <div class="notification-status" data-inbox-status role="status"></div>
    <div class="notification-list" id="quilo-inbox-list" role="tabpanel" aria-labelledby="quilo-inbox-title" data-inbox-list></div>
    <div class="notification-pages">
      <button type="button" class="btn line" data-inbox-prev>Trước</button>
      <button type="button" class="btn line" data-inbox-next>Tiếp</button>
    </div>
  </dialog>`;
}

function entry({ id, read, task, title, detail }: Notification): Html {
  const label = task ? 'Cần xử lý' : read ? 'Đã đọc' : 'Chưa đọc';
  return html`<button type="button" class="notification-entry ${read ? 'is-read' : 'is-unread'}" data-inbox-open="${id}">
    ${icon(task ? 'task_alt' : 'notifications')}
    <span class="body"><small>${label}</small> <b>${title}</b> <span class="notification-detail">${detailLine(detail)}</span></span>
    ${icon('chevron_right')}
  </button>`;
}

/** Of a detail's parts only a session's number and a count are our words; the rest are names and titles. */
function detailLine(detail: string): Html {
  const parts = detail.split(/( · )/);
  return html`${parts.map((part) => (/^( · |Buổi \d+|\d+ học liệu)$/.test(part) ? part : own(part)))}`;
}

function listOf({ page, loading, error, filter }: Feed): Html {
  if (page?.rows.length || loading || error) return html`${page?.rows.map(entry)}`;
  const nothing = filter === 'unread' ? 'Bạn đã xem hết thông báo hiện có.' : 'Chưa có thông báo.';
  return html`<p class="empty">${lacksChild() ? 'Chọn con đã được duyệt liên kết để xem thông báo.' : nothing}</p>`;
}

function statusOf({ loading, error }: Feed): Html {
  if (loading) return html`Đang tải thông báo…`;
  return error
    ? html`<span>${error}</span><button type="button" class="btn line" data-inbox-retry>Thử lại</button>`
    : html``;
}

const painted = new WeakMap<Element, string>();

/** What has not changed is left standing, and keeps the focus. */
function fill(element: Element | null, content: Html): void {
  if (!element || painted.get(element) === content.toString()) return;
  painted.set(element, content.toString());
  element.innerHTML = content.toString();
}

export function paintPush(push: Push): void {
  const line = dialogOf()?.querySelector('[data-push-panel]');
  const toggle = line?.querySelector('button');
  if (!line || !toggle || !globalThis.QuiloAndroidPush) return;
  line.removeAttribute('hidden');
  fill(line.querySelector('[data-push-status]'), html`${push.line}`);
  fill(toggle, html`${fromBridge('status').enabled ? 'Tắt nhận' : 'Bật nhận'}`);
  keepingFocus(push.busy, () => toggle.toggleAttribute('disabled', push.busy));
}

export function paintFeed(feed: Feed): void {
  const count = countOf(feed);
  for (const counter of document.querySelectorAll('[data-inbox-count]')) {
    fill(counter, html`${count}`);
    counter.toggleAttribute('hidden', !count);
  }
  const dialog = dialogOf();
  if (!dialog || !feed.wanted) return;
  if (!dialog.open) dialog.showModal();
  keepingFocus(feed.loading, () => paintDialog(dialog, feed));
}

function paintDialog(dialog: HTMLDialogElement, feed: Feed): void {
  const { page, loading } = feed;
  const part = (name: string) => dialog.querySelector(`[data-inbox-${name}]`);
  fill(part('summary'), html`${page && `${page.unread} chưa đọc · ${page.total} thông báo`}`);
  fill(part('status'), statusOf(feed));
  part('status')?.classList.toggle('error', feed.error !== '');
  for (const tab of dialog.querySelectorAll<HTMLButtonElement>('[data-inbox-filter]')) {
    tab.setAttribute('aria-selected', String(tab.dataset.inboxFilter === feed.filter));
    tab.disabled = loading;
  }
  fill(part('list'), listOf(feed));
  for (const row of dialog.querySelectorAll('[data-inbox-open]')) row.toggleAttribute('disabled', loading);
  part('mark-page')?.toggleAttribute('disabled', loading || !page?.rows.some(({ read }) => !read));
  part('prev')?.toggleAttribute('disabled', loading || feed.offset === 0);
  part('next')?.toggleAttribute('disabled', loading || typeof page?.nextOffset !== 'number');
}

let lastFocused: Element | undefined;

/** A button loses the focus while it is disabled. It gets it back after the wait, or else the close button does. */
function keepingFocus(waiting: boolean, paint: () => void): void {
  const dialog = dialogOf();
  const focused = () => dialog?.querySelector(':focus:enabled');
  lastFocused = focused() ?? lastFocused;
  paint();
  if (waiting || !dialog?.open || focused()) return;
  const next =
    lastFocused?.isConnected && lastFocused.matches(':enabled')
      ? lastFocused
      : dialog.querySelector('button');
  if (next instanceof HTMLElement && document.hasFocus()) next.focus({ preventScroll: true });
}
