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
      hourH: narrow ? 96 : 112,
    }
  );
}

export const fields = {
  _hourH: 0,
  /** The layout asked for last. The state may still be on its way there when the window changes again. */
  _layout: '',
};

export const methods = {
  /** Takes the window's width, at the start and whenever it changes. */
  applyLayout(this: Portal): void {
    const { narrow, midWidth, bpXl: extraWide, hourH } = layout(globalThis.innerWidth);
    const { menuOpen, staffNavOpen } = this.state;
    const wanted = JSON.stringify({ narrow, midWidth, extraWide });
    if (this._layout !== wanted) {
      this._layout = wanted;
      this.setState({ narrow, midWidth, extraWide, menuOpen: false, staffNavOpen: false }, () => {
        if (!narrow && (menuOpen || staffNavOpen)) this.restoreOverlayFocus('oe-staff-nav-btn');
      });
    }
    if (this._hourH && this._hourH !== hourH) keepHour(hourH / this._hourH);
    this._hourH = hourH;
  },
};

/** The timetable's hours change their height; the same hour stays at the top. */
function keepHour(scale: number): void {
  const grid = document.getElementById('oe-sched-scroller');
  const top = (grid?.scrollTop ?? 0) * scale;
  if (grid && top > 0) requestAnimationFrame(() => grid.scrollTo({ top, behavior: 'instant' }));
}

export function bindings({ state: { narrow } }: Portal) {
  return { narrow, wide: !narrow };
}

type State = typeof state;
type Members = typeof methods & typeof fields;
declare module '../../portal' {
  interface PortalState extends State {}
  interface PortalMembers extends Members {}
}
