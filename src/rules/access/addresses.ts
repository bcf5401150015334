/** Which pages and which people belong on the public address and which on the staff's. */

import { isListed, rolesOf } from '../../common/centre/page-roles';
import { isStaffRole } from '../../common/centre/staff-role';
import { text } from '../../common/text';
import { publicHosts, staffHosts } from '../../settings';

export const PUBLIC_ORIGIN: string = `https://${publicHosts[0]}`;
export const STAFF_ORIGIN: string = `https://${staffHosts[0]}`;

const LOCAL_HOSTS: readonly string[] = ['localhost', '127.0.0.1'];

export function kind(host: unknown): 'local' | 'staff' | 'public' | 'other' {
  const name = text(host).toLowerCase();
  const isNamed = (other: string) => other === name;
  if (LOCAL_HOSTS.some(isNamed)) return 'local';
  if (staffHosts.some(isNamed)) return 'staff';
  return publicHosts.some(isNamed) ? 'public' : 'other';
}

export function staffRole(role: unknown): boolean {
  return isStaffRole(role);
}

export function portalChip(role: unknown): string {
  if (role === 'gv') return 'Cổng giáo viên';
  if (role === 'admin') return 'Quản trị';
  return role === 'ph' ? 'Cổng phụ huynh' : 'Cổng học viên';
}

export function staffMenuLabel(role: unknown): string {
  return role === 'admin' ? 'Mục quản trị' : 'Cổng giáo viên';
}

export function staffOnly(page: unknown, pageRoles: unknown): boolean {
  const roles = rolesOf(pageRoles, page);
  return roles.length > 0 && roles.every(staffRole);
}

export function marketingPage(page: unknown, pageRoles: unknown): boolean {
  if (!page || page === 'home') return true;
  return page !== 'login' && !isListed(pageRoles, page);
}

/** The page that an address names. `#lop/…` names a class, whose workspace reads it after sign-in. */
export function hashPage(hash: unknown): string {
  const link = text(hash).replace(/^#/, '');
  return link.startsWith('lop/') ? '' : link.replace(/[/?].*$/s, '');
}

/** Where to go for a page or a person that belongs to the other address; empty to stay. */
export function crossOrigin(host: unknown, page: unknown, pageRoles: unknown, role?: unknown): string {
  const here = kind(host);
  if (here === 'public' && staffOnly(page, pageRoles)) return `${STAFF_ORIGIN}/#${text(page)}`;
  if (here === 'public' && staffRole(role)) return `${STAFF_ORIGIN}/#adminSchedule`;
  if (here !== 'staff') return '';
  if (role && !staffRole(role)) return `${PUBLIC_ORIGIN}/#${role === 'ph' ? 'phHome' : 'lms'}`;
  if (!marketingPage(page, pageRoles)) return '';
  return page && page !== 'home' ? `${PUBLIC_ORIGIN}/#${text(page)}` : `${PUBLIC_ORIGIN}/`;
}
