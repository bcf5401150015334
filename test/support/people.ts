/** Steps on the pages of staff, learners and parents. */
import type { Locator, Page } from 'playwright-core';
import { button } from './classes';

export const press = (within: Page | Locator, name: string): Promise<void> => button(within, name).click();

export const panelOf = (page: Page): Locator => page.locator('.record-panel');

/** By uid on the staff's page, by `u:` or `p:` key on the other. */
export const rowOf = (page: Page, key: string): Locator => page.locator(`[data-row="${key}"]`);
