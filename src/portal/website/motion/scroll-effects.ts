import { wantsNoMotion } from './reveals';

/** Beyond this distance from the window nothing is moved. */
const nearPx = 240;
const headerStaysPx = 340;
const farDownPx = 700;

interface Page {
  /** After every scroll, with whether the reader is far down. */
  readonly scrolled: (past: boolean) => void;
  readonly keepsHeader: () => boolean;
}

const header = () => document.querySelector<HTMLElement>('[data-nav]');

function showHeader(): void {
  const bar = header();
  if (bar) bar.style.translate = '';
}

/**
 * What follows the scroll: the header, the reading progress, decorations. It writes only `translate`, `rotate` and
 * `scale`, which cost no layout; `transform` holds an element's resting tilt.
 */
export class ScrollEffects {
  private moved: readonly HTMLElement[] = [];
  private lastY = 0;
  private velocity = 0;
  private runs = false;
  private readonly onScroll = () => this.follow();

  constructor(private readonly page: Page) {
    addEventListener('scroll', this.onScroll, { passive: true });
    addEventListener('resize', this.onScroll, { passive: true });
  }

  wire(root: Element): void {
    const isFirst = this.moved.length === 0;
    this.moved = [...root.querySelectorAll<HTMLElement>('[data-parallax], [data-fx]')];
    // Not at once: it measures the page, which the browser has yet to lay out.
    if (isFirst && this.moved.length > 0) requestAnimationFrame(this.onScroll);
  }

  restart(): void {
    this.moved = [];
    this.lastY = 0;
  }

  stop(): void {
    removeEventListener('scroll', this.onScroll);
    removeEventListener('resize', this.onScroll);
  }

  private follow(): void {
    this.page.scrolled(scrollY > farDownPx);
    if (wantsNoMotion()) {
      showProgress();
      showHeader();
    } else if (!this.runs) {
      this.runs = true;
      requestAnimationFrame(() => this.frame());
    }
  }

  /** Runs until the page has come to rest. */
  private frame(): void {
    const step = scrollY - this.lastY;
    this.lastY = scrollY;
    this.velocity += (step - this.velocity) * 0.22;
    this.moveHeader(step);
    showProgress();
    const speed = Math.max(-30, Math.min(30, this.velocity));
    // All places are read before anything moves, so that the browser lays the page out once.
    const places = this.moved.map((element) => element.getBoundingClientRect());
    this.moved.forEach((element, index) => {
      const place = places[index];
      if (place) move(element, place, speed);
    });
    this.runs = Math.abs(this.velocity) > 0.08;
    if (this.runs) requestAnimationFrame(() => this.frame());
  }

  /** Gives way while the reader goes down and comes back with the first move up. */
  private moveHeader(step: number): void {
    const bar = header();
    if (!bar) return;
    bar.style.transition ||= 'translate 0.38s cubic-bezier(0.22, 1, 0.36, 1)';
    const isNeeded = this.page.keepsHeader() || bar.querySelector(':focus-visible') !== null;
    if (!isNeeded && scrollY > headerStaysPx && step > 1.5) bar.style.translate = '0 -104%';
    else if (isNeeded || step < -1.5 || scrollY < headerStaysPx) bar.style.translate = '';
  }
}

function showProgress(): void {
  const bar = document.querySelector<HTMLElement>('[data-progress]');
  if (!bar) return;
  const length = Math.max(1, document.documentElement.scrollHeight - innerHeight);
  bar.style.scale = `${Math.min(1, Math.max(0, scrollY / length)).toFixed(4)} 1`;
}

function move(element: HTMLElement, place: DOMRect, speed: number): void {
  const { parallax, fx = '', fxAmount, reveal, shown } = element.dataset;
  const isNear = place.bottom >= -nearPx && place.top <= innerHeight + nearPx;
  if (fx) element.style.willChange = isNear ? 'translate, rotate, scale' : '';
  if (!isNear || (reveal !== undefined && !shown)) return;
  const fromMiddle = place.top + place.height / 2 - innerHeight / 2;
  if (parallax !== undefined)
    element.style.translate = `0 ${(fromMiddle * (Number(parallax) || 0)).toFixed(1)}px`;
  const strength = Number(fxAmount ?? 1) || 1;
  const distance = fromMiddle / innerHeight;
  if (fx.includes('drift')) element.style.translate = `0 ${(distance * -20 * strength).toFixed(1)}px`;
  if (fx.includes('grow'))
    element.style.scale = String(1 - Math.min(0.05, Math.abs(distance) * 0.05) * strength);
  if (fx.includes('sway')) element.style.rotate = `${(speed * 0.05 * strength).toFixed(2)}deg`;
}
