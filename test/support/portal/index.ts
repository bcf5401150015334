/** What the journeys through the portal have in common. */
import type { Page } from 'playwright-core';
import { button, shown } from '../page';

/** Takes a role of the offline demo in its bar, which loads the page anew. */
export async function takeRole(page: Page, role: string): Promise<void> {
  await page.waitForFunction(() => !!globalThis.QuiloDemo);
  await page.evaluate(() => globalThis.QuiloDemo?.showPicker());
  await Promise.all([page.waitForEvent('load'), page.getByLabel('Vai trải nghiệm').selectOption(role)]);
}

/** By way of the offline demo's website to the role's home page. */
export async function enterAs(page: Page, role: string): Promise<void> {
  await page.goto('/lms/');
  await takeRole(page, role);
  await page.locator('#oe-go-portal').click();
}

export const dialogOf = (page: Page) => page.locator('#oe-modal');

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

/** By the row of links that staff have on a wide screen. */
export const goTo = (page: Page, name: string) =>
  page.locator('.lms-staff-nav-inner').getByRole('link', { name, exact: true }).click();

/** Fields by the last word of their ids: `fill(page, 'sess', { date })` writes into `#oe-sess-date`. */
export async function fill(page: Page, form: string, values: object): Promise<void> {
  for (const [name, value] of Object.entries(values)) await page.locator(`#oe-${form}-${name}`).fill(value);
}

export const pdf = (name: string) => ({ name, mimeType: 'application/pdf', buffer: Buffer.from('%PDF-1.4') });

export async function closeDialog(page: Page): Promise<void> {
  await page.keyboard.press('Escape');
  await dialogOf(page).waitFor({ state: 'detached' });
}
