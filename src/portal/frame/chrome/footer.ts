/*
 * Labels the portal's footer by role, with the administration's label for roles not listed;
 * `chrome()` decides whether it shows.
 */
import type { Portal } from '../../portal';

const labels: Readonly<Record<string, string>> = {
  ph: 'Cổng phụ huynh',
  gv: 'Cổng giáo viên',
  hv: 'Cổng học viên',
};

export function shows(page: Portal): boolean {
  return page.chrome().showPortalFooter;
}

export function bindings(page: Portal) {
  return { portalFooterLabel: labels[page.myRole()] ?? 'Khu vực quản trị' };
}
