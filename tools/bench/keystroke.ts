import { setTimeout as pause } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { quantile, type Take } from './lab';
import { recordKeys, replayKeys } from './replay';
import { open, type Screen } from './start';
import { type Stroke, strokesOf } from './strokes';

interface Typing {
  readonly screen: Screen;
  /** The way from that screen to the field. */
  readonly reach?: (page: Page) => Promise<void>;
  /** Several, such as the buttons of one choice, take the keys in turn. */
  readonly field: string;
  /** Pressed in turn, again and again. Each must change what the page shows around the field. */
  readonly keys: readonly string[];
  /** Every key is rendered, but only the field shows it: a form, or a search that waits for a pause. */
  readonly showsInFieldAlone?: true;
}

const presses = 48;
/** A quick typist's, so the one whole render after the typing is in no figure. Asking the page is work for it too, so nothing is asked meanwhile. */
const gapMs = 120;

/**
 * A key keeps the page busy twice: until its letter is painted, and until what it has redrawn is. The figure is the longer
 * stretch. Beside it their sum, and the longer stretch that the browser takes by itself for the same changes.
 */
export function keystroke(typing: Typing): Take {
  const { screen, reach, field, keys, showsInFieldAlone } = typing;
  return (lab) =>
    lab.visit(screen, async (page) => {
      await open(page, screen);
      await reach?.(page);
      await page.locator(field).first().waitFor();
      await page.evaluate(markKeys);
      const strokes = await timed(page, typing);

      const recording = await page.evaluateHandle(recordKeys);
      await type(page, typing, 2 * keys.length);
      await recording.evaluate(replayKeys);
      const replayed = await timed(page, typing);
      if (!showsInFieldAlone && ![...strokes, ...replayed].every(({ redrew }) => redrew))
        throw new Error(`A key in ${field} has redrawn nothing.`);
      return {
        value: dear(strokes.map(longer)),
        sum: dear(strokes.map(({ letter, redraw }) => letter + redraw)),
        floor: dear(replayed.map(longer)),
      };
    });
}

const longer = ({ letter, redraw }: Stroke): number => Math.max(letter, redraw);

/** The upper quartile, so that cheap keys do not hide dear ones. */
const dear = (costs: readonly number[]): number => quantile(costs, 0.75);

async function timed(page: Page, typing: Typing): Promise<Stroke[]> {
  const browser = page.context().browser();
  await browser?.startTracing(page, { categories: ['toplevel', 'blink.user_timing'] });
  await type(page, typing, presses);
  const strokes = strokesOf(JSON.parse(String(await browser?.stopTracing())).traceEvents);
  if (strokes.length !== presses)
    throw new Error(`Of ${presses} keys, ${strokes.length} have reached ${typing.field}.`);
  return strokes;
}

async function type(page: Page, { field, keys }: Typing, times: number): Promise<void> {
  const fields = page.locator(field);
  const count = await fields.count();
  for (let press = 0; press < times; press += 1) {
    if (press === 0 || count > 1) {
      await fields.nth(press % count).focus();
      await pause(gapMs);
    }
    await page.keyboard.press(keys[press % keys.length] ?? '');
    await pause(gapMs);
  }
}

/** Runs in the page, and leaves in its trace the marks that `strokesOf` reads. */
function markKeys(): void {
  const mark = (name: string) => () => performance.mark(name);
  const onKey = () => {
    performance.mark('key');
    requestAnimationFrame(() => {
      performance.mark('frame');
      // It comes when the page has done all that it had put behind this frame.
      void scheduler.postTask(mark('rest'), { priority: 'background' });
    });
  };
  // A key on a button is a click.
  for (const type of ['beforeinput', 'click']) addEventListener(type, onKey, true);
  const everything = { subtree: true, childList: true, characterData: true, attributes: true };
  new MutationObserver(() => requestAnimationFrame(mark('redrawn'))).observe(document.body, everything);
}
