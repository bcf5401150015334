import { type Browser, chromium, type Page } from 'playwright-core';
import { afterAll, inject, onTestFinished } from 'vitest';
import { followClock } from './clock';

let browser: Promise<Browser> | undefined;
afterAll(async () => (await browser)?.close());

export interface Visit {
  readonly page: Page;
  /** What the console and the page's own failures have said; a sound journey leaves it empty. */
  readonly errors: string[];
}

export interface Device {
  readonly width?: number;
  readonly height?: number;
  readonly motion?: boolean;
  readonly origin?: string;
  /** Console errors that are no fault of the page. */
  readonly expected?: RegExp;
}

/**
 * A fresh visitor with an empty device, gone when the test ends. Addresses are relative to the site:
 * `page.goto('/lms/')`. Moving pictures would keep the processors busy, so they rest unless a test is about them.
 */
export async function newPage({
  width = 1440,
  height = 900,
  motion = false,
  origin = inject('origin'),
  expected,
}: Device = {}): Promise<Visit> {
  browser ??= chromium.connect(inject('browser'));
  const context = await (await browser).newContext({
    baseURL: origin,
    viewport: { width, height },
    locale: 'vi-VN',
    timezoneId: 'Asia/Ho_Chi_Minh',
    reducedMotion: motion ? 'no-preference' : 'reduce',
  });
  onTestFinished(async () => {
    await context.unrouteAll({ behavior: 'ignoreErrors' });
    await context.close();
  });
  await followClock(context);
  const page = await context.newPage();
  const errors: string[] = [];
  page.on('pageerror', (error) => errors.push(String(error)));
  page.on('console', (message) => {
    const said = `${message.text()} (${message.location().url})`;
    if (message.type() === 'error' && !expected?.test(said)) errors.push(said);
  });
  return { page, errors };
}
