import type { SignedUser } from '../../provider/contract';
import type { Role } from '../../records';
import type { Route } from '../../runtime/phone';
import type { ScreenName } from '../../runtime/phone-screens';
import { screenOf } from '../screens';
import { hiddenWhen, icon, link } from '../ui/blocks';
import { logo, wordmark } from '../ui/brand';
import { type Html, html, trusted } from '../ui/html';
import type { IconName } from '../ui/icons';
import { patch } from './patch';
import type { Shell } from './shell';

type Entry = readonly [screen: ScreenName, icon: IconName, label: string];

const home: Entry = ['home', 'home', 'Trang chủ'];

const tabs: Readonly<Record<Role, readonly Entry[]>> = {
  hv: [
    home,
    ['classes', 'school', 'Lớp học'],
    ['schedule', 'calendar_month', 'Lịch học'],
    ['assignments', 'assignment', 'Bài tập'],
    ['profile', 'person', 'Cá nhân'],
  ],
  gv: [
    home,
    ['schedule', 'calendar_month', 'Lịch dạy'],
    ['classes', 'school', 'Lớp học'],
    ['assignments', 'assignment', 'Bài tập'],
    ['profile', 'person', 'Cá nhân'],
  ],
  ph: [
    home,
    ['classes', 'school', 'Lớp của con'],
    ['schedule', 'calendar_month', 'Lịch học'],
    ['progress', 'monitoring', 'Kết quả'],
    ['profile', 'person', 'Tài khoản'],
  ],
  admin: [
    ['home', 'dashboard', 'Tổng quan'],
    ['schedule', 'calendar_month', 'Điều phối'],
    ['people', 'groups', 'Nhân sự'],
    ['management', 'settings', 'Quản lý'],
  ],
};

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
let paintedFor = '';

/** Paints the body into the frame: header, navigation, panels. */
export function paintFrame(shell: Shell, user: SignedUser, route: Route, body: Html, loading = false): void {
  const { app, runtime } = shell;
  const { canBack } = runtime.snapshot();
  const family = user.role === 'hv' || user.role === 'ph';
  const frame = JSON.stringify([
    user.uid,
    user.role,
    user.selectedStudentUid,
    user.name,
    route.screen,
    canBack,
    globalThis.QuiloSharedDemo?.expired,
  ]);
  const shown = app.querySelector<HTMLElement>('main[data-screen=materials]');
  if (family && route.screen === 'materials' && frame === paintedFor && shown) {
    paintInPlace(shown, route, html`${statusLine()}${childStrip(shell, user, route)}${body}`, loading);
    return;
  }

  const screen = screenOf(route.screen);
  const inbox = loading ? undefined : globalThis.QuiloNotifications;
  // A loading frame lacks the inbox's bell, so it must not be kept for the finished screen.
  paintedFor = loading && globalThis.QuiloNotifications ? '' : frame;
  app.innerHTML = html`${sidebar(shell, user, route)}
    <header class="top">
      ${
        canBack
          ? html`<button type="button" class="iconbtn back-button" data-back aria-label="Quay lại" title="Quay lại">${icon('arrow_back')}</button>`
          : logo
      }
      <div class="identity"><h1>${screen.heading?.(user) ?? screen.title}</h1><span class="role">${roleLabel(user)}</span></div>
      ${sharedButtons()}
      ${trusted(inbox?.bell(user))}
      <button type="button" class="iconbtn" data-account aria-label="Tài khoản" aria-haspopup="dialog" aria-controls="account-panel" aria-expanded="false">${icon('person')}</button>
    </header>
    <main data-screen="${route.screen}" aria-busy="${String(loading)}" class="role-${user.role}">${statusLine()}${childStrip(shell, user, route)}${body}</main>
    <nav aria-label="Điều hướng chính">${tabs[user.role].map((entry) => tab(entry, route))}</nav>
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

function roleLabel({ role }: SignedUser): string {
  return globalThis.OEAuth?.roleLabels[role] ?? '';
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

/** Whose records a parent is looking at. */
function childStrip({ model }: Shell, user: SignedUser, { screen }: Route): Html | string {
  const child = model.children.find(({ uid }) => uid === user.selectedStudentUid);
  if (user.role !== 'ph' || !child || screen === 'home' || screen === 'profile') return '';
  const style = screen === 'materials' ? 'child-context-strip' : 'card child-in-view';
  return html`<section class="${style}" aria-label="Con đang xem">
    <div class="body"><small>Đang xem</small><h2>${child.name}</h2></div>
    <button type="button" class="iconbtn" ${link('home')} aria-label="Đổi con đang xem">${icon('swap_horiz')}</button>
  </section>`;
}

function tab([screen, name, label]: Entry, route: Route): Html {
  const current = trusted(screen === route.screen ? 'class="active" aria-current="page"' : '');
  return html`<button type="button" ${link(screen)} ${current}>${icon(name)}<span>${label}</span></button>`;
}

function sidebar({ runtime }: Shell, user: SignedUser, route: Route): Html {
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
    <div class="body"><b>${user.name}</b><small>${roleLabel(user)}</small></div>`;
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
