/** Journeys in the read-only window, on a backend of `cloud.ts`. `open`, `painted` and `tab` of `phone.ts` work here too. */
import type { Page } from 'playwright-core';
import { seedPassword } from '../../src/provider/cloud/seed-accounts';
import type { Visit } from './browser';
import type { Cloud } from './cloud';
import { painted } from './phone';

export async function submitSignIn(page: Page, email: string, password = seedPassword): Promise<void> {
  await page.getByLabel('Email').fill(email);
  await page.getByLabel('Mật khẩu').fill(password);
  await page.getByRole('button', { name: 'Đăng nhập' }).click();
}

export async function signInToWindow(cloud: Cloud, uid: string, width = 360): Promise<Visit> {
  const visit = await cloud.visit({ width, height: 740 });
  await visit.page.goto('/operational/');
  await submitSignIn(visit.page, cloud.services.accounts.get(uid)?.email ?? uid);
  await painted(visit.page);
  return visit;
}

/** Presses the button and answers what the next screen says. */
export async function follow(page: Page, name: string | RegExp): Promise<string> {
  await page.locator('main').getByRole('button', { name, exact: true }).first().click();
  return said(page);
}

export async function said(page: Page): Promise<string> {
  await painted(page);
  return page.locator('main').innerText();
}
