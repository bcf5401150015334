import type { Portal } from '../../portal';
import { keepTabInside, onceDrawn } from '../dialog/focus';

export const state = {
  /** The website's menu on narrow screens. */
  menuOpen: false,
  /** The staff's menu on narrow screens. */
  staffNavOpen: false,
};

export const fields = { _shownDrawer: '' };

const MENU_BUTTON = 'oe-mkt-nav-btn';
const STAFF_BUTTON = 'oe-staff-nav-btn';

/** The drawer that lies over the page; a dialog comes before it. */
function openDrawer({ modal, menuOpen, staffNavOpen }: Portal['state']): string {
  if (modal) return '';
  if (staffNavOpen) return 'oe-staff-drawer';
  return menuOpen ? 'oe-mkt-drawer' : '';
}

export const methods = {
  toggleMenu(this: Portal): void {
    if (this.state.menuOpen) this.closeMenu();
    else if (!this.state.modal) this.setState({ menuOpen: true, staffNavOpen: false });
  },

  closeMenu(this: Portal): void {
    if (this.state.menuOpen) this.setState({ menuOpen: false }, () => this.restoreOverlayFocus(MENU_BUTTON));
  },

  toggleStaffNav(this: Portal): void {
    if (this.state.staffNavOpen) this.closeStaffNav();
    else if (!this.state.modal) this.setState({ staffNavOpen: true, menuOpen: false });
  },

  closeStaffNav(this: Portal): void {
    if (this.state.staffNavOpen)
      this.setState({ staffNavOpen: false }, () => this.restoreOverlayFocus(STAFF_BUTTON));
  },

  restoreOverlayFocus(id: string): void {
    onceDrawn(() => document.getElementById(id)?.focus());
  },

  /** After every render: leads the keyboard into a drawer that has opened. */
  syncOverlay(this: Portal): void {
    const id = openDrawer(this.state);
    if (id === this._shownDrawer) return;
    this._shownDrawer = id;
    // For styles outside the page. `html:has(.drawer)` would have the whole document searched at every change.
    document.documentElement.toggleAttribute('data-drawer', id !== '');
    if (id) onceDrawn(() => document.querySelector<HTMLElement>(`#${id} :is(a, button)`)?.focus());
  },
};

export function mounted(page: Portal): () => void {
  const onKey = (event: KeyboardEvent) => {
    const drawer = document.getElementById(openDrawer(page.state));
    if (drawer && event.key === 'Tab') keepTabInside(drawer, event);
    if (event.key === 'Escape' && !page.state.modal && !event.isComposing && closeFirst(page))
      event.preventDefault();
  };
  document.addEventListener('keydown', onKey, true);
  return () => document.removeEventListener('keydown', onKey, true);
}

/** Escape closes one thing at a time, the topmost first. */
function closeFirst(page: Portal): boolean {
  const { staffNavOpen, menuOpen } = page.state;
  const closePanel = page.askFeatures(({ onEscape }) => onEscape?.(page)).find(Boolean);
  if (closePanel) closePanel();
  else if (staffNavOpen) page.closeStaffNav();
  else if (menuOpen) page.closeMenu();
  else return false;
  return true;
}

export function bindings(page: Portal) {
  const { menuOpen, staffNavOpen } = page.state;
  return {
    menuOpen,
    staffNavOpen,
    toggleMenu: () => page.toggleMenu(),
    closeMenu: () => page.closeMenu(),
    toggleStaffNav: () => page.toggleStaffNav(),
    closeStaffNav: () => page.closeStaffNav(),
    stopStaffNavBubble: (event: Event) => event.stopPropagation(),
  };
}
