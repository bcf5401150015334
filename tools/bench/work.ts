import type { Page } from 'playwright-core';
import { median, quantile, type Take } from './lab';
import { open, type Screen, staticCopy } from './start';

interface Typing {
  readonly screen: Screen;
  /** The way from that screen to the field. */
  readonly reach?: (page: Page) => Promise<void>;
  /** Several, such as the buttons of one choice, take the keys in turn. */
  readonly field: string;
  /** Pressed in turn, again and again. Each must change what the page shows around the field. */
  readonly keys: readonly string[];
  /** The page is drawn again for every key, but only the field shows it: a form, or a search that waits for a pause. */
  readonly showsInFieldAlone?: true;
}

const presses = 24;

/**
 * From a key until the page is free again: handlers, render, layout and, where the browser puts it first, the painting.
 * Beside it the same keys in a static copy of the screen: what the browser takes by itself.
 */
export function keystroke(typing: Typing): Take {
  const { screen, reach, field, showsInFieldAlone } = typing;
  return (lab) =>
    lab.visit(screen, async (page) => {
      await open(page, screen);
      await reach?.(page);
      const strokes = await type(page, typing);
      if (!showsInFieldAlone && !strokes.every(({ redrew }) => redrew))
        throw new Error(`A key in ${field} has redrawn nothing.`);
      await page.goto(lab.serveBeside(screen.path, await page.evaluate(staticCopy)));
      return { value: dearCost(strokes), floor: dearCost(await type(page, typing)) };
    });
}

async function type(page: Page, { field, keys }: Typing): Promise<Stroke[]> {
  const fields = page.locator(field);
  await fields.first().waitFor();
  const count = await fields.count();
  await page.evaluate(timeKeys);
  for (let press = 0; press < presses; press += 1) {
    await fields.nth(press % count).focus();
    await page.keyboard.press(keys[press % keys.length] ?? '');
    await page.waitForFunction(`strokes.length > ${press}`, null, { polling: 100 });
  }
  return page.evaluate<Stroke[]>('strokes');
}

/** The upper quartile, so that cheap keys do not hide dear ones. */
function dearCost(strokes: readonly Stroke[]): number {
  const costs = strokes.map(({ cost }) => cost);
  return quantile(costs, 0.75);
}

interface Stroke {
  readonly cost: number;
  readonly redrew: boolean;
}

function timeKeys(): void {
  const strokes: Stroke[] = [];
  Object.assign(globalThis, { strokes });
  let [begun, redrew] = [0, false];
  const everything = { subtree: true, childList: true, characterData: true, attributes: true };
  new MutationObserver(() => (redrew = true)).observe(document.body, everything);
  // A task that is asked for last comes behind the render that the page's handlers have asked for.
  const { port1, port2 } = new MessageChannel();
  port1.onmessage = () => {
    document.body.getBoundingClientRect();
    strokes.push({ cost: performance.now() - begun, redrew });
  };
  addEventListener('beforeinput', () => ([begun, redrew] = [performance.now(), false]), true);
  addEventListener('input', () => port2.postMessage(null));
  // A key on a button is a click.
  addEventListener('click', () => ([begun, redrew] = [performance.now(), false]), true);
  addEventListener('click', () => port2.postMessage(null));
}

/** One call of the provider over the full demo centre. `call` runs in the page and sees nothing around it but its turn. */
export function operation(screen: Screen, call: (turn: number) => Promise<unknown> | undefined): Take {
  return (lab) =>
    lab.visit(screen, async (page) => {
      await open(page, screen);
      const costs: number[] = [];
      for (let turn = 0; turn < 21; turn += 1) {
        const timed = `(async () => {
          const begun = performance.now();
          const answer = (${call})(${turn});
          if (!answer) throw new Error('The provider is missing.');
          await answer;
          return performance.now() - begun;
        })()`;
        costs.push(await page.evaluate<number>(timed));
      }
      return { value: median(costs) };
    });
}

/** What English adds to the paint of one of the phone's screens: from its markup in the page to its last text rewritten. */
export function translation(start: Screen, screenName: string): Take {
  return (lab) =>
    lab.visit(start, async (page) => {
      await open(page, start);
      await page.evaluate(`QuiloNavigation.go('${screenName}')`);
      await page.locator(`main[data-screen=${screenName}][aria-busy=false]`).waitFor();
      const markup = await page.locator('#app').innerHTML();
      await page.evaluate("QuiloNavigation.go('profile')");
      await page.locator('main[aria-busy=false]').getByRole('switch').click();
      await page.getByRole('heading', { name: 'Settings' }).waitFor();
      // Once only: from then on its texts are remembered.
      return { value: await page.evaluate(timeTranslation, markup) };
    });
}

async function timeTranslation(markup: string): Promise<number> {
  const screen = document.createElement('div');
  screen.innerHTML = markup;
  const source = screen.textContent;
  document.body.append(screen);
  const begun = performance.now();
  // The page's observers are told before this goes on.
  await Promise.resolve();
  const cost = performance.now() - begun;
  screen.remove();
  if (screen.textContent === source) throw new Error('Nothing was translated.');
  return cost;
}
