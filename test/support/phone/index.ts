import type { Locator, Page } from 'playwright-core';
import { password } from '../../../demo/settings';
import type { OperationName, Params } from '../../../src/runtime/phone';
import type { ScreenName } from '../../../src/runtime/phone-screens';
import { type Device, newPage, type Visit } from '../browser';

const accounts = {
  hv: 'hoc-vien-a',
  hvB: 'hoc-vien-b',
  ph: 'phu-huynh',
  gv: 'giao-vien',
  admin: 'quan-tri',
} as const;

export type PhoneRole = keyof typeof accounts;

export const emailOf = (role: PhoneRole): string => `${accounts[role]}@quilo.example`;

export interface PhoneVisit extends Visit {
  /** The heading of the screen once it is painted. */
  title(): Promise<string | null>;
}

/** A fresh phone on the sign-in screen; `before` runs in the page ahead of its scripts. */
export async function newPhone(before?: () => void, query = '', device: Device = {}): Promise<PhoneVisit> {
  const visit = await newPage({ width: 360, height: 740, ...device });
  if (before) await visit.page.addInitScript(before);
  await visit.page.goto(`/mobile/${query}`);
  return {
    ...visit,
    async title() {
      await painted(visit.page);
      return visit.page.locator('h1').textContent();
    },
  };
}

export async function submitSignIn(page: Page, email: string, secret: string): Promise<void> {
  await page.getByLabel('Email').fill(email);
  await page.getByLabel('Mật khẩu').fill(secret);
  await page.getByRole('button', { name: 'Đăng nhập' }).click();
}

export async function signIn(page: Page, role: PhoneRole): Promise<void> {
  await submitSignIn(page, emailOf(role), password);
  await painted(page);
}

export async function become(page: Page, role: PhoneRole): Promise<void> {
  await page.evaluate('OEAuth.signOut()');
  await signIn(page, role);
}

export async function open(page: Page, screen: ScreenName, params: Params = {}): Promise<void> {
  await page.evaluate(`QuiloNavigation.go('${screen}', ${JSON.stringify(params)})`);
  await painted(page);
}

/** For `newPhone`. Six in the morning in Vietnam: the lessons of the day are still to come. */
export function earlyMorning(): void {
  const [hour, day] = [3_600_000, 86_400_000];
  const now = Math.floor((Date.now() + 7 * hour) / day) * day - hour;
  Date.now = () => now;
}

/** From now on the provider's answer passes through `change`, a function's source that runs in the page. */
export async function changeAnswer(page: Page, operation: OperationName, change: string): Promise<void> {
  await page.evaluate(`{
    const ask = OEAuth.data.${operation};
    OEAuth.data.${operation} = (...given) => ask(...given).then(${change});
  }`);
}

export async function painted(page: Page): Promise<void> {
  await page.locator('main[aria-busy=false]').waitFor();
}

export function tab(page: Page, name: string) {
  return page.getByRole('navigation', { name: 'Điều hướng chính' }).getByRole('button', { name });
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

/** Taps one button after the other, each known by a part of its name. What is tapped must be there and uncovered. */
export async function tap(within: Locator, ...names: readonly string[]): Promise<void> {
  for (const name of names) {
    await within.getByRole('button', { name }).first().click();
    await painted(within.page());
  }
}
