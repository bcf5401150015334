/*
 * Builds the staff's menu from a fixed list, keeping the entries whose page roles include the
 * user's role. The same filtered list serves the whole menu and the few pills, so the pills never
 * offer a page that the menu lacks. The order of `STAFF_NAV` is the order shown.
 */
import { rolesOf } from '../../../common/centre/page-roles';
import { isStaffRole } from '../../../common/centre/staff-role';
import type { PageKey, Portal } from '../../portal';
import { pageRoles } from '../identity/gate';

interface Entry {
  readonly key: PageKey;
  readonly label: string;
}

const STAFF_NAV: readonly Entry[] = [
  { key: 'gvHome', label: 'Cổng giáo viên' },
  { key: 'adminHome', label: 'Quản trị trung tâm' },
  { key: 'adminClasses', label: 'Lớp & ghi danh' },
  { key: 'adminSchedule', label: 'Lịch học' },
  { key: 'adminStaff', label: 'Nhân sự' },
  { key: 'adminPeople', label: 'Học viên & phụ huynh' },
  { key: 'adminCerts', label: 'Chứng nhận' },
  { key: 'adminReports', label: 'Báo cáo' },
  { key: 'adminAudit', label: 'Nhật ký thay đổi' },
  { key: 'adminMaterials', label: 'Kho học liệu' },
  { key: 'adminContent', label: 'Nội dung website' },
  { key: 'adminRoles', label: 'Phân quyền & người dùng' },
  { key: 'adminSettings', label: 'Thiết lập' },
];

/** A class and its sessions belong to the teachers' home. */
const parts: Partial<Record<PageKey, PageKey>> = { gvClass: 'gvHome', gvSession: 'gvHome' };

export function bindings(page: Portal) {
  const role = page.myRole();
  // On `gvSession` this gives `gvHome`, so the teachers' entry is marked as current although its
  // own page is not open.
  const now = parts[page.state.page] ?? page.state.page;
  const roles = pageRoles();
  // Both tests count: a role that is not staff gets an empty menu even where a page lists it.
  const staffNavMenu = STAFF_NAV.filter(
    ({ key }) => isStaffRole(role) && rolesOf(roles, key).includes(role),
  ).map(({ key, label }) => ({ key, label, current: key === now ? 'page' : false, pick: page.goPage(key) }));
  const { narrow, extraWide } = page.state;
  // Narrow screens get no pills, and neither does a page without `OELayoutOps`.
  const pills = extraWide ? 5 : 4;
  return {
    staffNavMenu,
    /** The first few again, as pills on some of the administrators' pages. */
    staffNav: narrow ? [] : (globalThis.OELayoutOps?.splitNav(staffNavMenu, pills).primary ?? []),
    staffNavAria:
      globalThis.OESiteHost?.staffMenuLabel(role) ?? (role === 'admin' ? 'Mục quản trị' : 'Cổng giáo viên'),
    goGvHome: page.goPage('gvHome'),
    goAdminHome: page.goPage('adminHome'),
    goAdminSchedule: page.goPage('adminSchedule'),
  };
}
