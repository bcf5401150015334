import type { Page } from 'playwright-core';
import { type Device, median, type Take } from './lab';

export interface Screen extends Device {
  readonly path: string;
  /** Pressed in turn, each as soon as it is there: the way to the screen. */
  readonly press?: readonly string[];
  /** What has words once the screen can be read. */
  readonly words: string;
}

const turns = 5;

/** From the address to the frame that shows the screen's words, taking turns with a static copy of that frame. */
export function start(screen: Screen): Take {
  return async (lab) => {
    const html = await lab.visit(screen, async (page) => (await open(page, screen, true)).html);
    const copy = { ...screen, path: lab.serveBeside(screen.path, html), press: [] };
    const time = (shown: Screen) => lab.time(shown, shown.path, watcherOf(shown));
    const [times, floors]: [number[], number[]] = [[], []];
    for (let turn = 0; turn < turns; turn += 1) {
      times.push(await time(screen));
      floors.push(await time(copy));
    }
    return { value: median(times), floor: median(floors) };
  };
}

/** The kilobytes that have travelled, compressed as the host sends them. The document always counts whole. */
export function weight(screen: Screen, until: 'first words' | 'rest'): Take {
  return (lab) =>
    lab.visit(screen, async (page) => {
      const { at } = await open(page, screen);
      const files = await filesAtRest(page);
      const unread = files.find(({ bytes }) => bytes === 0);
      if (unread) throw new Error(`The size of ${unread.name} cannot be read.`);
      const counted = files.filter(({ end }) => until === 'rest' || end <= at);
      return { value: counted.reduce((sum, { bytes }) => sum + bytes, 0) / 1024 };
    });
}

async function filesAtRest(page: Page, known = 0): Promise<ReturnType<typeof loadedFiles>> {
  await page.waitForTimeout(1000);
  const files = await page.evaluate(loadedFiles);
  return files.length === known ? files : filesAtRest(page, files.length);
}

function loadedFiles() {
  return performance
    .getEntries()
    .filter((entry) => entry instanceof PerformanceResourceTiming)
    .map(({ name, entryType, encodedBodySize, responseEnd }) => ({
      name,
      bytes: encodedBodySize,
      end: entryType === 'navigation' ? 0 : responseEnd,
    }));
}

interface Seen {
  readonly at: number;
  readonly html: string;
}

export function watcherOf({ press = [], words }: Screen, copies = false): string {
  return `(${watch})(${JSON.stringify(press)}, ${JSON.stringify(words)}, ${copies ? staticCopy : null})`;
}

export async function open(page: Page, screen: Screen, copies = false): Promise<Seen> {
  await page.addInitScript(watcherOf(screen, copies));
  await page.goto(screen.path);
  // By the clock: a look at every frame would be work for the page that is measured.
  await page.waitForFunction('globalThis.seen', null, { polling: 250 });
  return page.evaluate<Seen>('seen');
}

/** Runs in the page: its markup as it stands, without the scripts. */
function staticCopy(): string {
  return `<!doctype html>${document.documentElement.outerHTML.replace(/<script[\s\S]*?<\/script>/g, '')}`;
}

/** Runs in the page. Words behind the splash are none, and their time is taken once their frame has been painted. */
function watch(press: readonly string[], words: string, copy?: () => string): void {
  const way = [...press];
  // The browser tells when a marked element has reached the screen: a dot that comes in the same frame.
  const timeFrame = (html: string) => {
    const dot = Object.assign(document.createElement('p'), { textContent: '.' });
    dot.setAttribute('elementtiming', 'words');
    dot.style.cssText = 'position:fixed;top:0;left:0;z-index:99999';
    document.body.append(dot);
    new PerformanceObserver((entries) => {
      Object.assign(globalThis, { seen: { at: entries.getEntries()[0]?.startTime, html } });
    }).observe({ type: 'element' });
  };
  const look = (): void => {
    const isUncovered = !document.getElementById('quilo-boot');
    if (isUncovered && way.length === 0 && document.querySelector(words)?.textContent?.trim()) {
      timeFrame(copy?.() ?? '');
      return;
    }
    const next = isUncovered && way[0] && document.querySelector<HTMLElement>(way[0]);
    if (next) {
      way.shift();
      next.click();
    }
    requestAnimationFrame(look);
  };
  requestAnimationFrame(look);
}
