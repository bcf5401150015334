import { type Browser, chromium, type Page } from 'playwright-core';
import { afterAll, inject } from 'vitest';

let browser: Promise<Browser> | undefined;
afterAll(async () => (await browser)?.close());

export interface Visit {
  readonly page: Page;
  /** What the console and the page's own failures have said; a sound journey leaves it empty. */
  readonly errors: string[];
}

/** A fresh visitor with an empty device. Addresses are relative to the site: `page.goto('/lms/')`. */
export async function newPage({ width = 1440, height = 900 } = {}): Promise<Visit> {
  browser ??= chromium.connect(inject('browser'));
  const context = await (await browser).newContext({
    baseURL: inject('origin'),
    viewport: { width, height },
    locale: 'vi-VN',
    timezoneId: 'Asia/Ho_Chi_Minh',
  });
  const page = await context.newPage();
  const errors: string[] = [];
  page.on('pageerror', (error) => errors.push(String(error)));
  page.on('console', (message) => {
    if (message.type() === 'error') errors.push(`${message.text()} (${message.location().url})`);
  });
  return { page, errors };
}
