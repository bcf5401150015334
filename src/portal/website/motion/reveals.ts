import { numberText } from '../../../common/number';

/** Past this, whatever stands in the window is shown even if the browser has never reported it. */
const patienceMs = 2500;

export const wantsNoMotion = () => matchMedia('(prefers-reduced-motion: reduce)').matches;

/**
 * Blocks that come into view as the reader reaches them. The poses are in `motion.css`; here an element is only marked:
 * `data-obs` when it waits for the reader, `data-shown` when it stands.
 */
export class Reveals {
  private observer: IntersectionObserver | null = null;
  private timer = 0;
  private root: Element = document.body;

  wire(root: Element): void {
    this.root = root;
    const observer = this.observer ?? this.observe();
    this.observer = observer;
    for (const group of root.querySelectorAll<HTMLElement>('[data-stagger]:not([data-stag])')) stagger(group);
    for (const block of root.querySelectorAll<HTMLElement>('[data-reveal]:not([data-obs])')) {
      const tilt = Number(block.dataset.tilt);
      block.dataset.rest = tilt ? `rotate(${tilt}deg)` : 'none';
      if (tilt) {
        block.style.transform = block.dataset.rest;
        block.style.setProperty('--tilt', `${tilt}deg`);
      }
      block.dataset.obs = '1';
      if (wantsNoMotion()) show(block);
      else observer.observe(seenBy(block));
    }
    // Figures may reach a block that stands already.
    fill(root.querySelectorAll(`[data-shown] :is(${figures})`));
    this.safetyNet();
  }

  /** The page has changed: what comes now is observed afresh. */
  restart(): void {
    this.observer?.disconnect();
    this.observer = null;
  }

  safetyNet(): void {
    clearTimeout(this.timer);
    this.timer = window.setTimeout(() => {
      for (const block of this.root.querySelectorAll<HTMLElement>('[data-reveal]:not([data-shown])'))
        if (seenBy(block).getBoundingClientRect().top < innerHeight) show(block);
    }, patienceMs);
  }

  stop(): void {
    this.restart();
    clearTimeout(this.timer);
  }

  private observe(): IntersectionObserver {
    const observer = new IntersectionObserver(
      (entries) => {
        for (const { isIntersecting, target } of entries) {
          if (!isIntersecting) continue;
          observer.unobserve(target);
          for (const block of blocksIn(target))
            setTimeout(() => show(block), Number.parseInt(block.dataset.delay ?? '', 10) || 0);
        }
      },
      { rootMargin: '0px 0px -6% 0px', threshold: 0.06 },
    );
    return observer;
  }
}

/** A block that rises out of a frame is cut off by it at first, so the browser would never report it. */
function seenBy(block: HTMLElement): Element {
  return (block.dataset.reveal === 'rise' && block.parentElement) || block;
}

function blocksIn(seen: Element): HTMLElement[] {
  if (seen instanceof HTMLElement && seen.dataset.obs) return [seen];
  return [...seen.querySelectorAll<HTMLElement>(':scope > [data-reveal="rise"]')];
}

/** The children of a group follow one another. */
function stagger(group: HTMLElement): void {
  group.dataset.stag = '1';
  const step = Number.parseInt(group.dataset.stagger ?? '', 10) || 70;
  [...group.children].forEach((child, place) => {
    if (child instanceof HTMLElement && child.dataset.reveal !== undefined)
      child.dataset.delay ??= String(place * step);
  });
}

function show(block: HTMLElement): void {
  block.dataset.shown = '1';
  fill(block.querySelectorAll(figures));
}

const figures = '[data-bar], [data-grow], [data-count]';

/** Bars and figures take their value when their block stands. */
function fill(parts: NodeListOf<HTMLElement>): void {
  for (const part of parts) {
    const { bar, grow, count, done } = part.dataset;
    if (bar !== undefined) part.style.width = `${bar}%`;
    if (grow !== undefined) part.style.height = `${grow}%`;
    if (count === undefined || done) continue;
    part.dataset.done = '1';
    countUp(part, Number.parseInt(count, 10) || 0, wantsNoMotion() ? 0 : countMs);
  }
}

const countMs = 1500;

function countUp(part: HTMLElement, target: number, duration: number): void {
  const start = performance.now();
  const suffix = part.dataset.suffix ?? '';
  const step = (now: number) => {
    const time = duration ? Math.min(1, Math.max(0, now - start) / duration) : 1;
    const figure = numberText(Math.round(target * (1 - (1 - time) ** 3))) + suffix;
    // The page keeps hold of its text node and writes there when the figure changes.
    if (part.firstChild) part.firstChild.nodeValue = figure;
    else part.textContent = figure;
    if (time < 1) requestAnimationFrame(step);
  };
  requestAnimationFrame(step);
}
