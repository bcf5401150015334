/** What the journeys through the office's classes have in common. */
import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import { accessibilityFaults } from './axe';

export const dialogOf = (page: Page) => page.locator('#oe-modal');

export const button = (within: Page | Locator, name: string | RegExp) =>
  within.getByRole('button', { name, exact: true });

/** Waits until the text shows, as part of some element's. */
export const shown = (within: Page | Locator, text: string | RegExp) =>
  within.getByText(text).first().waitFor();

export async function chooseClass(page: Page, code: string): Promise<void> {
  await button(page, new RegExp(`^${code}`)).click();
  await shown(page.locator('#oe-class-panel'), `Lớp ${code}: `);
}

/** Types into a picker and takes the suggestion with Enter. */
export async function pick(page: Page, id: string, name: string): Promise<void> {
  const search = page.locator(`#${id}-search`);
  await search.fill(name);
  await button(page.locator('.picker', { has: search }), new RegExp(`^${name}`))
    .first()
    .waitFor();
  await search.press('Enter');
}

export async function expectSound(page: Page, within?: string): Promise<void> {
  expect(await accessibilityFaults(page, within)).toEqual([]);
  expect(await page.evaluate(() => document.documentElement.scrollWidth <= innerWidth)).toBe(true);
}
