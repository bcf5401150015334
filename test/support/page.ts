/** What journeys do and look for on any of the three pages. */
import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import { accessibilityFaults } from './axe';

export const button = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true });

export const press = (within: Page | Locator, name: string) => button(within, name).click();

/** Waits until the text shows, as part of some element's. */
export const shown = (within: Page | Locator, text: string | RegExp) =>
  within.getByText(text).first().waitFor();

/** What a tap has changed stands on the page by the second frame. */
export const drawn = (page: Page) =>
  page.evaluate(() => new Promise((done) => requestAnimationFrame(() => requestAnimationFrame(done))));

/** By how many pixels the page is wider than its window. */
export const overflow = (page: Page) =>
  page.evaluate(() => Math.max(0, document.documentElement.scrollWidth - innerWidth));

/** axe-core finds nothing, and nothing scrolls sideways. */
export async function expectSound(page: Page, within?: string): Promise<void> {
  expect(await accessibilityFaults(page, within)).toEqual([]);
  expect(await overflow(page)).toBe(0);
}
