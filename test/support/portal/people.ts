/** Steps on the pages of staff, learners and parents. */
import type { Locator, Page } from 'playwright-core';
import { expect } from 'vitest';
import { press, shown } from '../page';
import { dialogOf } from './index';

export const panelOf = (page: Page): Locator => page.locator('.record-panel');

/** By uid on the staff's page, by `u:` or `p:` key on the other. */
export const rowOf = (page: Page, key: string): Locator => page.locator(`[data-row="${key}"]`);

export async function choosePerson(page: Page, key: string, name: string): Promise<void> {
  await page.locator('#oe-people-q').fill(name);
  await rowOf(page, key).click();
}

export async function proposeLink(page: Page, key: string, name: string): Promise<void> {
  await press(panelOf(page), 'Liên kết phụ huynh');
  await dialogOf(page).getByLabel('Chọn phụ huynh').fill(name);
  await page.locator(`#oe-fam-pick-${key.replace(':', '_')}`).click();
  await press(dialogOf(page), 'Lưu chờ xác minh');
  await shown(panelOf(page), `Đã lưu chờ xác minh: ${name}`);
}

export async function approveLink(page: Page): Promise<void> {
  await press(panelOf(page), 'Xác minh và duyệt');
  expect(await dialogOf(page).getByRole('button', { name: 'Duyệt liên kết' }).isDisabled()).toBe(true);
  await dialogOf(page).getByRole('checkbox').check();
  await press(dialogOf(page), 'Duyệt liên kết');
  await shown(panelOf(page), 'Đã duyệt liên kết.');
}
