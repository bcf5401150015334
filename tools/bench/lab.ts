import { type Page, chromium as playwright } from 'playwright-core';
import type { Mount } from '../../host/mount';
import { listen, siteServer } from '../../host/server';
import { staffHosts } from '../../src/settings';
import { chromium } from '../chromium';

const slowness = 4;

export interface Figure {
  readonly value: number;
  /** For a start: what the same screen takes as plain HTML. */
  readonly floor?: number;
}

export type Take = (lab: Lab) => Promise<Figure>;

export interface Device {
  /** The demo account that the device remembers; without one, a visitor. */
  readonly account?: string;
  /** A phone's, unless given. */
  readonly width?: number;
}

interface Lab {
  /** Runs the steps on a slowed device of their own with an empty cache. Fails when the page does. */
  visit<T>(device: Device, steps: (page: Page) => Promise<T>): Promise<T>;
  /** Serves the markup in the folder of a page, where its styles and pictures are, and answers its path. */
  serveBeside(path: string, html: string): string;
  close(): Promise<void>;
}

/** The built site on our own host, and a real browser. */
export async function openLab(): Promise<Lab> {
  const copies = new Map<string, string>();
  const server = siteServer({ mounts: [served(copies)] });
  const baseURL = await listen(server, 0);
  const browser = await playwright.launch({
    executablePath: chromium(),
    args: [`--host-resolver-rules=MAP ${staffHosts[0]} ${new URL(baseURL).host}`, '--no-proxy-server'],
  });
  return {
    async visit({ account, width = 360 }, steps) {
      const context = await browser.newContext({ baseURL, viewport: { width, height: 740 } });
      const page = await context.newPage();
      const faults = faultsOf(page);
      // The functions given to the page were compiled with this helper, which only this process has.
      await page.addInitScript('globalThis.__name = (named) => named');
      if (account) await page.addInitScript(remember, account);
      const session = await context.newCDPSession(page);
      await session.send('Emulation.setCPUThrottlingRate', { rate: slowness });
      const result = await steps(page);
      if (faults.length > 0) throw new Error(`A page that fails is not measured:\n${faults.join('\n')}`);
      await context.close();
      return result;
    },
    serveBeside(path, html) {
      const place = path.replace(/[^/]*$/, 'static-copy');
      copies.set(new URL(place, baseURL).pathname, html);
      return place;
    },
    async close() {
      await browser.close();
      server.close();
    },
  };
}

function served(copies: ReadonlyMap<string, string>): Mount {
  return {
    handle(request, response, next) {
      const html = copies.get(request.url ?? '');
      return html
        ? response.writeHead(200, { 'content-type': 'text/html; charset=utf-8' }).end(html)
        : next();
    },
  };
}

function remember(account: string): void {
  for (const key of ['quiloAndroidDemo-account', 'quiloMobileDemo-account'])
    localStorage.setItem(key, account);
}

function faultsOf(page: Page): readonly string[] {
  const faults: string[] = [];
  page.on('pageerror', (error) => faults.push(String(error)));
  page.on('console', (message) => {
    if (message.type() === 'error') faults.push(`${message.text()} (${message.location().url})`);
  });
  return faults;
}

/** The value that this share of the values does not exceed. */
export function quantile(values: readonly number[], share: number): number {
  const value = values.toSorted((a, b) => a - b)[Math.floor(values.length * share)];
  if (value === undefined) throw new Error('Nothing was measured.');
  return value;
}

export const median = (values: readonly number[]): number => quantile(values, 0.5);
