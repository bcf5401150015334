import { median, type Take } from './lab';
import { open, type Screen } from './start';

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
