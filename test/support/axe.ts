import axe from 'axe-core';
import type { Page } from 'playwright-core';

declare global {
  interface Window {
    readonly axe: typeof axe;
  }
}

const wcag22AA = ['wcag2a', 'wcag2aa', 'wcag21a', 'wcag21aa', 'wcag22aa'];

/**
 * What axe-core holds against the page as it stands now, or against the part that the selector names: one line for each
 * element at fault. `expect(await accessibilityFaults(page)).toEqual([])`.
 */
export async function accessibilityFaults(page: Page, within = 'html'): Promise<string[]> {
  if (!(await page.evaluate(() => 'axe' in window))) await page.evaluate(axe.source);
  const violations = await page.evaluate(
    async ({ selector, tags }) => {
      // What is still fading in has not its true contrast yet.
      const ending = document
        .getAnimations()
        .filter(
          ({ effect, playState }) =>
            playState === 'running' && effect?.getComputedTiming().endTime !== Infinity,
        );
      await Promise.allSettled(ending.map(({ finished }) => finished));
      // Until its font has come, an icon is a word that the button's name lacks. A layout asks for the fonts.
      document.body.getBoundingClientRect();
      await document.fonts.ready;
      return (await window.axe.run(selector, { runOnly: tags, resultTypes: ['violations'] })).violations;
    },
    { selector: within, tags: wcag22AA },
  );
  return violations.flatMap(({ id, help, nodes }) =>
    nodes.map(({ target, failureSummary = help }) => {
      const reasons = failureSummary.replace(/Fix \w+ of the following:/g, '').trim();
      return `${id} at ${target.join(' ')}: ${reasons.replace(/\s*\n\s*/g, '; ')}`;
    }),
  );
}
