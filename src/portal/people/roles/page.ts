/** The four roles and what each may do. It only describes: no check reads these tables. */
import { PERM_MODULES, ROLES } from '../../kit/tables/roles';
import type { Pages } from '../../portal';

export const pages: Pages = ['adminRoles'];

const LEGEND = [
  { level: 'manage', label: 'Quản lý — thêm, sửa, xóa, phân quyền' },
  { level: 'edit', label: 'Sửa — cập nhật nội dung' },
  { level: 'own', label: 'Lớp mình — chỉ lớp được phân công' },
  { level: 'read', label: 'Xem — chỉ đọc' },
  { level: 'none', label: 'Không có quyền' },
] as const;

function levelOf(right: string): (typeof LEGEND)[number]['level'] {
  if (right === 'Quản lý') return 'manage';
  if (right === 'Sửa') return 'edit';
  if (['Lớp mình', 'Con trong lớp', 'Của mình', 'Của con'].includes(right)) return 'own';
  return right.startsWith('Xem') ? 'read' : 'none';
}

export function bindings() {
  const matrix = PERM_MODULES.map(({ name, p: rights }) => ({
    name,
    cells: rights.map((right) => ({ level: levelOf(right), label: levelOf(right) === 'none' ? '—' : right })),
  }));
  return { roleGuide: { roles: ROLES, matrix, legend: LEGEND } };
}
