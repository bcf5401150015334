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

  /** What closes the topmost of all that lies over the page: Escape and the browser's Back take one at a time. */
  topLayer(this: Portal): (() => void) | undefined {
    const { modal, menuOpen, staffNavOpen } = this.state;
    if (modal) return () => this.closeModal();
    const closePanel = this.askFeatures(({ onEscape }) => onEscape?.(this)).find(Boolean);
    if (closePanel) return closePanel;
    if (staffNavOpen) return () => this.closeStaffNav();
    return menuOpen ? () => this.closeMenu() : undefined;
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
    // A dialog has keys of its own.
    if (event.key !== 'Escape' || page.state.modal || event.isComposing) return;
    const closeLayer = page.topLayer();
    if (closeLayer) event.preventDefault();
    closeLayer?.();
  };
  document.addEventListener('keydown', onKey, true);
  return () => document.removeEventListener('keydown', onKey, true);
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
