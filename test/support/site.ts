import { chromium as playwright } from 'playwright-core';
import type { TestProject } from 'vitest/node';
import { listen, siteServer } from '../../host/server';
import { buildSite } from '../../tools/build';
import { chromium } from '../../tools/chromium';
import { plainHost } from './plain-http';

declare module 'vitest' {
  interface ProvidedContext {
    origin: string;
    browser: string;
  }
}

/** Builds and serves the site and starts one browser for all journeys. */
export default async function setup(project: TestProject): Promise<() => Promise<void>> {
  await buildSite();
  const server = siteServer();
  project.provide('origin', await listen(server, 0));
  const browser = await playwright.launchServer({
    executablePath: chromium(),
    args: [
      ...['--disable-gpu', '--disable-quic', '--no-first-run', '--disable-background-networking'],
      `--host-resolver-rules=MAP ${plainHost} 127.0.0.1`,
    ],
  });
  project.provide('browser', browser.wsEndpoint());
  return async () => {
    await browser.close();
    server.close();
  };
}
