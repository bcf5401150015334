import type { Patch, Portal } from '../../portal';

export const state = {
  /** Below 1024 px: one column, menus in a drawer. */
  narrow: false,
  /** From 600 to 1023 px. */
  midWidth: false,
  /** From 1440 px. */
  extraWide: false,
};

function layoutOfWindow(): typeof state {
  const width = globalThis.innerWidth;
  const isNarrow = width < 1024;
  const withoutRules = { narrow: isNarrow, midWidth: isNarrow && width >= 600, bpXl: width >= 1440 };
  const { narrow, midWidth, bpXl } = globalThis.OELayoutOps?.fromWidth(width) ?? withoutRules;
  return { narrow, midWidth, extraWide: bpXl };
}

export const fields = {
  /** The layout set last. The state can't tell: the window may change again before the next render. */
  _layout: '',
};

export function opening(page: Portal): Patch {
  const layout = layoutOfWindow();
  page._layout = JSON.stringify(layout);
  return layout;
}

export const methods = {
  /** Takes the window's width whenever it changes. */
  applyLayout(this: Portal): void {
    const layout = layoutOfWindow();
    const { menuOpen, staffNavOpen } = this.state;
    const wanted = JSON.stringify(layout);
    if (this._layout === wanted) return;
    this._layout = wanted;
    this.setState({ ...layout, menuOpen: false, staffNavOpen: false }, () => {
      if (!layout.narrow && (menuOpen || staffNavOpen)) this.restoreOverlayFocus('oe-staff-nav-btn');
    });
  },
};

export function bindings({ state: { narrow } }: Portal) {
  return { narrow, wide: !narrow };
}
