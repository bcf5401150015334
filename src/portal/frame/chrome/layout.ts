import type { Portal } from '../../portal';

export const state = {
  /** Below 1024 px: one column, menus in a drawer. */
  narrow: false,
  /** From 600 to 1023 px. */
  midWidth: false,
  /** From 1440 px. */
  extraWide: false,
};

function layout(width: number) {
  const narrow = width < 1024;
  return (
    globalThis.OELayoutOps?.fromWidth(width) ?? {
      narrow,
      midWidth: narrow && width >= 600,
      bpXl: width >= 1440,
    }
  );
}

export const fields = {
  /** The layout set last. The state can't tell: the window may change again before the next render. */
  _layout: '',
};

export const methods = {
  /** Takes the window's width, at the start and whenever it changes. */
  applyLayout(this: Portal): void {
    const { narrow, midWidth, bpXl: extraWide } = layout(globalThis.innerWidth);
    const { menuOpen, staffNavOpen } = this.state;
    const wanted = JSON.stringify({ narrow, midWidth, extraWide });
    if (this._layout !== wanted) {
      this._layout = wanted;
      this.setState({ narrow, midWidth, extraWide, menuOpen: false, staffNavOpen: false }, () => {
        if (!narrow && (menuOpen || staffNavOpen)) this.restoreOverlayFocus('oe-staff-nav-btn');
      });
    }
  },
};

export function bindings({ state: { narrow } }: Portal) {
  return { narrow, wide: !narrow };
}
