import { setTimeout as pause } from 'node:timers/promises';
import { type Page, chromium as playwright } from 'playwright-core';
import type { Mount } from '../../host/mount';
import { listen, siteServer } from '../../host/server';
import { fields } from '../../src/common/record';
import { staffHosts } from '../../src/settings';
import { chromium } from '../chromium';
import { inBareTab, type Tell } from './bare-tab';

const slowness = 4;
const height = 740;

export interface Figure {
  readonly value: number;
  /** What the browser takes for the same without the page's scripts. */
  readonly floor?: number;
  /** All of a work that comes in several stretches, of which the value is the longest. */
  readonly sum?: number;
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
  /** Opens the path on such a device with nothing watching but the script, and answers the time that it leaves in `seen.at`. */
  time(device: Device, path: string, script: string): Promise<number>;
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
      const context = await browser.newContext({ baseURL, viewport: { width, height } });
      const page = await context.newPage();
      const faults = faultsOf(page);
      await page.addInitScript(preparation(account));
      const session = await context.newCDPSession(page);
      await session.send('Emulation.setCPUThrottlingRate', { rate: slowness });
      const result = await steps(page);
      if (faults.length > 0) throw new Error(`A page that fails is not measured:\n${faults.join('\n')}`);
      await context.close();
      return result;
    },
    time: ({ account, width = 360 }, path, script) =>
      inBareTab(browser, async (tell) => {
        await tell('Emulation.setDeviceMetricsOverride', {
          width,
          height,
          deviceScaleFactor: 1,
          mobile: false,
        });
        await tell('Emulation.setCPUThrottlingRate', { rate: slowness });
        await tell('Page.enable');
        await tell('Page.addScriptToEvaluateOnNewDocument', { source: `${preparation(account)};${script}` });
        await tell('Page.navigate', { url: new URL(path, baseURL).href });
        return timeSeen(tell);
      }),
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

async function timeSeen(tell: Tell): Promise<number> {
  for (let look = 0; look < 120; look += 1) {
    await pause(250);
    const { result } = await tell('Runtime.evaluate', { expression: 'globalThis.seen?.at' });
    const { value } = fields(result);
    if (typeof value === 'number') return value;
  }
  throw new Error('The screen has not come in half a minute.');
}

/** What runs in a page before its own scripts. */
function preparation(account: string | undefined): string {
  // The functions given to the page were compiled with this helper, which only this process has.
  const helper = 'globalThis.__name = (named) => named';
  return account ? `${helper};(${remember})('${account}')` : helper;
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
