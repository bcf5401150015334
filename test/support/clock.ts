/** A journey's own calendar, for the backend and for every device alike. Its time runs on from wherever it is set. */
import type { BrowserContext, Page } from 'playwright-core';
import { onTestFinished, vi } from 'vitest';

const devices = new Set<BrowserContext>();

/** In Vietnam. The first call comes before the centre is seeded, which is written around its day. */
export async function itIs(date: string, time: string): Promise<void> {
  if (!vi.isFakeTimers()) {
    vi.useFakeTimers({ toFake: ['Date'], shouldAdvanceTime: true });
    onTestFinished(() => {
      vi.useRealTimers();
      devices.clear();
    });
  }
  vi.setSystemTime(new Date(`${date}T${time}+07:00`));
  await Promise.all([...devices].map(followClock));
}

export async function followClock(device: BrowserContext): Promise<void> {
  if (!vi.isFakeTimers()) return;
  devices.add(device);
  await device.clock.setSystemTime(Date.now());
}

/** The person looks at the page again, as after a night in which it stayed open. */
export async function comeBack(page: Page): Promise<void> {
  await page.evaluate(() => dispatchEvent(new Event('focus')));
}
