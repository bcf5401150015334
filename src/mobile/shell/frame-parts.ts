/** What the phone's frame has in common with that of the read-only window. */

import type { SignedUser } from '../../provider/contract';
import type { Role } from '../../records';
import type { Route } from '../../runtime/phone';
import type { ScreenName } from '../../runtime/phone-screens';
import { edition } from '../edition';
import { icon, link } from '../ui/blocks';
import { logo } from '../ui/brand';
import { type Html, html, trusted } from '../ui/html';
import type { IconName } from '../ui/icons';
import type { Shell } from './shell';

export type Entry = readonly [screen: ScreenName, icon: IconName, label: string];

const home: Entry = ['home', 'home', 'Trang chủ'];

export const tabs: Readonly<Record<Role, readonly Entry[]>> = {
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

export function navigationBar({ role }: SignedUser, route: Route): Html {
  return html`<nav aria-label="Điều hướng chính">${tabs[role].map((entry) => tab(entry, route))}</nav>`;
}

export function backOrLogo(canBack: boolean): Html {
  return canBack
    ? html`<button type="button" class="iconbtn back-button" data-back aria-label="Quay lại" title="Quay lại">${icon('arrow_back')}</button>`
    : logo;
}

export function roleLabel({ role }: SignedUser): string {
  return globalThis.OEAuth?.roleLabels[role] ?? '';
}

/** Whose records a parent is looking at. */
export function childStrip({ model }: Shell, user: SignedUser, { screen }: Route): Html | string {
  const child = model.children.find(({ uid }) => uid === user.selectedStudentUid);
  if (user.role !== 'ph' || !child || screen === 'home' || screen === 'profile') return '';
  const style =
    screen === 'materials' && edition.slimChildOverMaterials ? 'child-context-strip' : 'card child-in-view';
  return html`<section class="${style}" aria-label="Con đang xem">
    <div class="body"><small>Đang xem</small><h2 data-no-translate>${child.name}</h2></div>
    <button type="button" class="iconbtn" ${link('home')} aria-label="Đổi con đang xem">${icon('swap_horiz')}</button>
  </section>`;
}

export function tab([screen, name, label]: Entry, route: Route): Html {
  const current = trusted(screen === route.screen ? 'class="active" aria-current="page"' : '');
  return html`<button type="button" ${link(screen)} ${current}>${icon(name)}<span>${label}</span></button>`;
}
