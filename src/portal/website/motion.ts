import type { Portal } from '../portal';
import { Reveals } from './motion/reveals';
import { ScrollEffects } from './motion/scroll-effects';

export const state = {
  /** Scrolled so far down that a way back to the top helps. */
  past: false,
};

interface Fields {
  _reveals: Reveals | null;
  _scrollEffects: ScrollEffects | null;
}

export const fields: Fields = { _reveals: null, _scrollEffects: null };

/**
 * What moves on the pages is written in their templates: `data-reveal`, `data-bar`, `data-parallax` and their like. Every
 * page works without it, and whoever wants no motion sees everything at once.
 */
export const methods = {
  /** Takes in what has come to the page. Runs after every render, so it marks what it has seen. */
  wire(this: Portal): void {
    // Nothing moves on the portal's pages, and searching them would cost every keystroke there.
    if (this.chrome().hideMktChrome) return;
    const root = document.getElementById('dc-root') ?? document.body;
    this._reveals?.wire(root);
    this._scrollEffects?.wire(root);
  },

  /** Below the header, as soon as the element stands there. */
  scrollToId(this: Portal, id: string, tries = 12): void {
    const target = document.getElementById(id);
    if (target) {
      const header = document.querySelector<HTMLElement>('[data-nav]')?.offsetHeight ?? 0;
      scrollTo({ top: Math.max(0, target.getBoundingClientRect().top + scrollY - header - 12) });
      this.focusNew(target);
    } else if (tries > 0) {
      if (!this.state.isPainted) this.setState({ isPainted: true });
      requestAnimationFrame(() => this.scrollToId(id, tries - 1));
    }
  },
};

export function mounted(page: Portal): () => void {
  const reveals = new Reveals();
  const effects = new ScrollEffects({
    scrolled: (past) => {
      reveals.safetyNet();
      if (past !== page.state.past) page.setState({ past });
    },
    keepsHeader: () => page.state.menuOpen || page.state.staffNavOpen,
  });
  page._reveals = reveals;
  page._scrollEffects = effects;
  return () => {
    reveals.stop();
    effects.stop();
  };
}

/** Another page has come into view. */
export function entered(page: Portal): void {
  page._reveals?.restart();
  page._scrollEffects?.restart();
}

export function bindings({ state }: Portal) {
  return {
    showTop: state.past,
    scrollTop: () => scrollTo({ top: 0 }),
  };
}
