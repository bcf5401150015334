import { isStaffRole } from '../../common/centre/staff-role';
import type { SignedUser } from '../../provider/contract';
import type { Role } from '../../records';
import type { Route } from '../../runtime/phone';
import { screenOf } from '../screens';
import { hiddenWhen, icon, link } from '../ui/blocks';
import { logo, wordmark } from '../ui/brand';
import { type Html, html, trusted } from '../ui/html';
import { backOrLogo, childStrip, type Entry, navigationBar, roleLabel, tab, tabs } from './frame-parts';
import { bringOver, keepPainted } from './painted';
import { patch } from './patch';
import type { Shell } from './shell';

const account: Entry = ['profile', 'person', 'Tài khoản'];
const materials: Entry = ['materials', 'folder', 'Học liệu'];

const adminSidebar: readonly Entry[] = [
  ['home', 'dashboard', 'Tổng quan'],
  ['schedule', 'calendar_month', 'Lịch học'],
  ['classes', 'school', 'Lớp học'],
  ['people', 'groups', 'Hồ sơ trung tâm'],
  materials,
  ['reports', 'monitoring', 'Báo cáo'],
  ['management', 'settings', 'Quản lý'],
  account,
];

function sidebarOf(role: Role): readonly Entry[] {
  if (role === 'admin') return adminSidebar;
  const own = tabs[role].filter(([screen]) => screen !== 'profile');
  return [...own, materials, ['certificates', 'workspace_premium', 'Chứng nhận'], account];
}

/** What the frame on the page was painted for. While that is unchanged, the next lesson replaces only `main`. */
let materialShellOwner = '';

/** For whom, and for which screen, the frame is painted. */
function ownerOf({ runtime }: Shell, user: SignedUser, route: Route): string {
  const { canBack } = runtime.snapshot();
  const { uid, role, selectedStudentUid, name } = user;
  const { expired } = globalThis.QuiloSharedDemo ?? {};
  return JSON.stringify([uid, role, selectedStudentUid, name, route.screen, canBack, expired]);
}

/** Of the last finished paint. */
let shownOwner = '';

/** Whether newer records can come in without a new frame. */
export function isFrameOf(shell: Shell, user: SignedUser, route: Route): boolean {
  return (
    shell.app.querySelector('main[aria-busy=false]') !== null && shownOwner === ownerOf(shell, user, route)
  );
}

/** Brings newer records to the screen that shows. False when they change nothing on it. */
export function refreshContent(shell: Shell, user: SignedUser, route: Route, body: Html): boolean {
  // The bell asks for news whenever it is drawn; its count follows by itself.
  globalThis.QuiloNotifications?.bell(user);
  return bringOver(contentOf(shell, user, route, body).toString());
}

function contentOf(shell: Shell, user: SignedUser, route: Route, body: Html): Html {
  return html`${statusLine()}${childStrip(shell, user, route)}${body}`;
}

/** Paints the body into the frame: header, navigation, panels. */
export function paintFrame(shell: Shell, user: SignedUser, route: Route, body: Html, loading = false): void {
  const { app } = shell;
  paint(shell, user, route, body, loading);
  shownOwner = loading ? '' : ownerOf(shell, user, route);
  const main = app.querySelector('main');
  if (main && !loading) keepPainted(main);
}

function paint(shell: Shell, user: SignedUser, route: Route, body: Html, loading: boolean): void {
  const { app, runtime } = shell;
  const { canBack } = runtime.snapshot();
  const owner = ownerOf(shell, user, route);
  const content = contentOf(shell, user, route, body);
  const shown = app.querySelector<HTMLElement>('main[data-screen=materials]');
  if (!isStaffRole(user.role) && route.screen === 'materials' && owner === materialShellOwner && shown) {
    paintInPlace(shown, route, content, loading);
    return;
  }

  const screen = screenOf(route.screen);
  const inbox = loading ? undefined : globalThis.QuiloNotifications;
  // A loading frame lacks the inbox's bell, so it must not be kept for the finished screen.
  materialShellOwner = loading && globalThis.QuiloNotifications ? '' : owner;
  app.innerHTML = html`${desktopSidebar(shell, user, route)}
    <header class="top">
      ${backOrLogo(canBack)}
      <div class="identity"><h1>${screen.heading?.(user) ?? screen.title}</h1><span class="role">${roleLabel(user)}</span></div>
      ${sharedButtons()}
      ${trusted(inbox?.bell(user))}
      <button type="button" class="iconbtn" data-account aria-label="Tài khoản" aria-haspopup="dialog" aria-controls="account-panel" aria-expanded="false">${icon('person')}</button>
    </header>
    <main data-screen="${route.screen}" aria-busy="${String(loading)}" class="role-${user.role}">${content}</main>
    ${navigationBar(user, route)}
    ${trusted(inbox?.panel())}
    ${accountPanel(user)}`.toString();
}

/** The old lesson stays readable until the new one is there. */
function paintInPlace(main: HTMLElement, { params }: Route, content: Html, loading: boolean): void {
  main.setAttribute('aria-busy', String(loading));
  main.inert = loading;
  if (loading) {
    const line = main.querySelector('.demo');
    const lesson = Number(params.sessionNo);
    if (line) line.textContent = lesson > 0 ? `Đang mở Buổi ${lesson}…` : 'Đang tải danh sách buổi học…';
  } else if ('QuiloAndroidHost' in globalThis) {
    patch(main, content.toString());
  } else {
    main.innerHTML = content.toString();
  }
}

function statusLine(): Html {
  return html`<p class="demo" role="status" aria-live="polite">${globalThis.QuiloSharedDemo?.status ?? 'Dữ liệu mẫu trên thiết bị'}</p>`;
}

function sharedButtons(): Html | string {
  const shared = globalThis.QuiloSharedDemo;
  return shared
    ? html`<button type="button" class="iconbtn" data-refresh-shared aria-label="Tải lại dữ liệu demo">${icon('sync')}</button>
        <button type="button" class="iconbtn" data-relogin-shared aria-label="Đăng nhập lại" ${hiddenWhen(!shared.expired)}>${icon('login')}</button>`
    : '';
}

function desktopSidebar({ runtime }: Shell, user: SignedUser, route: Route): Html {
  const entries = sidebarOf(user.role).filter(([screen]) => runtime.can(screen));
  return html`<aside class="desktop-sidebar" aria-label="Điều hướng LMS trên máy tính">
    <div class="desktop-brand">${logo}<div>${wordmark()}<small>Learning &amp; Academy</small></div></div>
    <p class="desktop-nav-label">KHÔNG GIAN LÀM VIỆC</p>
    <div class="desktop-links">${entries.map((entry) => tab(entry, route))}</div>
    <div class="desktop-account">${identity(user)}</div>
  </aside>`;
}

function identity(user: SignedUser): Html {
  const [letter = 'Q'] = user.name;
  return html`<span class="avatar" aria-hidden="true">${letter}</span>
    <div class="body"><b data-no-translate>${user.name}</b><small>${roleLabel(user)}</small></div>`;
}

function accountPanel(user: SignedUser): Html {
  return html`<dialog id="account-panel" class="account-panel" aria-labelledby="account-panel-title">
    <div class="panel-head">
      <h2 id="account-panel-title">Tài khoản</h2>
      <button type="button" class="iconbtn" data-close-account aria-label="Đóng tài khoản">${icon('close')}</button>
    </div>
    <div class="account-identity">${identity(user)}</div>
    <p class="account-email">${user.email}</p>
    ${trusted(globalThis.QuiloI18n?.control())}
    <div class="actions">
      <button type="button" class="btn line" ${link('profile')}>Xem tài khoản</button>
      <button type="button" class="btn" data-signout>Đăng xuất</button>
    </div>
  </dialog>`;
}
