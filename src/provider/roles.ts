/*
 * Decides whether the signed-in person may open a page. `canOpen` looks the page key up in
 * `pageRoles` and compares the roles found there with the role in the provider's state; the labels
 * and the list of roles serve display and checks elsewhere.
 */
import { isListed, rolesOf } from '../common/centre/page-roles';
import type { Role } from '../records';
import type { ProviderState } from './contract';

export const roleLabels: Readonly<Record<Role, string>> = {
  hv: 'Học viên',
  ph: 'Phụ huynh',
  gv: 'Giáo viên',
  admin: 'Quản trị',
};

export const knownRoles: readonly Role[] = ['hv', 'ph', 'gv', 'admin'];

const everyRole = knownRoles;
const staff: readonly Role[] = ['gv', 'admin'];
const admins: readonly Role[] = ['admin'];

/** Page key to the roles that may open it. A page that is missing here belongs to the website and is open to all. */
export const pageRoles = {
  lms: ['hv', 'admin'],
  lmsCourses: ['hv', 'admin'],
  lmsProgress: everyRole,
  lmsPath: everyRole,
  lmsLevel: everyRole,
  lmsLesson: ['hv', 'gv', 'admin'],
  phHome: ['ph', 'admin'],
  gvHome: staff,
  gvClass: staff,
  gvSession: staff,
  adminSchedule: everyRole,
  adminMaterials: staff,
  adminHome: admins,
  adminClasses: admins,
  adminContent: admins,
  adminStaff: admins,
  adminPeople: admins,
  adminCerts: admins,
  adminReports: admins,
  adminAudit: admins,
  adminSettings: admins,
  adminClass: admins,
  adminRoles: admins,
} satisfies Readonly<Record<string, readonly Role[]>>;

export function canOpen(state: ProviderState, page: string): boolean {
  // This comes before the sign-in test, so a visitor without an account can open an unlisted page.
  if (!isListed(pageRoles, page)) return true;
  // Any status but 'signed' closes a listed page, even if a user is still in the state.
  return state.status === 'signed' && rolesOf(pageRoles, page).includes(state.user?.role);
}
