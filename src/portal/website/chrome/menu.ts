/*
 * Shows the marketing menu and drops its links on a narrow page.
 */
import type { Portal } from '../../portal';

export function shows(page: Portal): boolean {
  return page.chrome().showMktNav;
}

export function bindings({ state: { narrow } }: Portal) {
  return { showMktLinks: !narrow };
}
