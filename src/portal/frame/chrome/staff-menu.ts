import type { Role } from '../../../records';
import type { PageKey, Portal } from '../../portal';

interface Entry {
  readonly key: PageKey;
  readonly label: string;
  readonly roles: readonly Role[];
}

const teaching: readonly Role[] = ['gv', 'admin'];
const centre: readonly Role[] = ['admin'];

const STAFF_NAV: readonly Entry[] = [
  { key: 'gvHome', label: 'Cổng giáo viên', roles: teaching },
  { key: 'adminHome', label: 'Quản trị trung tâm', roles: centre },
  { key: 'adminClasses', label: 'Lớp & ghi danh', roles: centre },
  { key: 'adminSchedule', label: 'Lịch học', roles: teaching },
  { key: 'adminStaff', label: 'Nhân sự', roles: centre },
  { key: 'adminPeople', label: 'Học viên & phụ huynh', roles: centre },
  { key: 'adminCerts', label: 'Chứng nhận', roles: centre },
  { key: 'adminReports', label: 'Báo cáo', roles: centre },
  { key: 'adminAudit', label: 'Nhật ký thay đổi', roles: centre },
  { key: 'adminMaterials', label: 'Kho học liệu', roles: teaching },
  { key: 'adminContent', label: 'Nội dung website', roles: centre },
  { key: 'adminRoles', label: 'Phân quyền & người dùng', roles: centre },
  { key: 'adminSettings', label: 'Thiết lập', roles: centre },
];

/** A class and its sessions belong to the teachers' home. */
const parts: Partial<Record<PageKey, PageKey>> = { gvClass: 'gvHome', gvSession: 'gvHome' };

export function bindings(page: Portal) {
  const role = page.myRole();
  const now = parts[page.state.page] ?? page.state.page;
  const staffNavMenu = STAFF_NAV.filter(({ roles }) => roles.some((allowed) => allowed === role)).map(
    ({ key, label }) => ({ key, label, current: key === now ? 'page' : false, pick: page.goPage(key) }),
  );
  const { narrow, extraWide } = page.state;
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
