import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { gzipSync } from 'node:zlib';
import { type BrowserContextOptions, type Page, chromium as playwright } from 'playwright-core';
import { listen, siteServer } from '../host/server';
import { buildFreshSite } from './build';
import { chromium } from './chromium';

/** What a person on a cheap phone waits for: a real browser, its processor slowed four times. */
const slowness = 4;
const phone: BrowserContextOptions = { viewport: { width: 360, height: 740 } };
const recorded = 'tools/bench.json';

await buildFreshSite();
const server = siteServer();
const origin = await listen(server, 0);
const browser = await playwright.launch({ executablePath: chromium() });

const figures: Record<string, number> = {
  'portal: first words, ms': await firstWords('/lms/', '#dc-root .sc-host'),
  'phone app: first words, ms': await firstWords('/mobile/', '#app > :not([aria-busy])'),
  'portal: a keystroke in a form, ms': await keystroke(),
  ...(await provider()),
  'portal: size of the page, KB compressed': await size('/lms/'),
  'phone app: size of the page, KB compressed': await size('/mobile/'),
};
await browser.close();
server.close();

const last: typeof figures = existsSync(recorded) ? JSON.parse(readFileSync(recorded, 'utf8')) : {};
for (const [name, value] of Object.entries(figures)) {
  console.log(`${name.padEnd(46)}${String(value).padStart(7)}    last recorded ${last[name] ?? '–'}`);
}
if (process.argv.includes('--record')) writeFileSync(recorded, `${JSON.stringify(figures, null, 2)}\n`);
else console.log('Keep these figures: npm run bench -- --record');

/** Runs a visit on a device of its own. */
async function visit<T>(
  steps: (page: Page) => Promise<T>,
  options: BrowserContextOptions = phone,
): Promise<T> {
  const page = await newPage(options);
  const session = await page.context().newCDPSession(page);
  await session.send('Emulation.setCPUThrottlingRate', { rate: slowness });
  const result = await steps(page);
  await page.context().close();
  return result;
}

async function newPage(options?: BrowserContextOptions): Promise<Page> {
  const page = await (await browser.newContext(options)).newPage();
  // The functions given to the page were compiled with this helper, which only this process has.
  await page.addInitScript('globalThis.__name = (named) => named');
  return page;
}

async function firstWords(path: string, place: string): Promise<number> {
  const times: number[] = [];
  for (let turn = 0; turn < 5; turn += 1) {
    times.push(
      await visit(async (page) => {
        await page.addInitScript((selector) => {
          const look = (): void => {
            if (document.querySelector(selector)?.textContent?.trim()) performance.mark('words');
            else requestAnimationFrame(look);
          };
          look();
        }, place);
        await page.goto(origin + path);
        await page.waitForFunction(() => performance.getEntriesByName('words').length > 0);
        return page.evaluate(() => performance.getEntriesByName('words')[0]?.startTime ?? 0);
      }),
    );
  }
  return median(times);
}

/** The work of the page from a key to its next rest, in the form of a dialog over the full demo centre. */
async function keystroke(): Promise<number> {
  return visit(
    async (page) => {
      await page.addInitScript(() => localStorage.setItem('quiloAndroidDemo-account', 'demo-admin'));
      await page.goto(`${origin}/lms/`);
      await page.locator('#oe-go-portal').click();
      await page.getByRole('link', { name: 'Nội dung website', exact: true }).first().click();
      await page.locator('[data-site-row]').first().waitFor();
      await page.locator('[id^=oe-site-edit]').first().click();
      const field = page.locator('#oe-modal input[type=text], #oe-modal input:not([type])').first();
      await field.focus();
      await page.evaluate(() => {
        const costs: number[] = [];
        Object.assign(window, { costs });
        document.addEventListener(
          'beforeinput',
          () => {
            const start = performance.now();
            // Behind the field's own handlers, the render that they ask for, and style and layout.
            setTimeout(() =>
              setTimeout(() => costs.push(document.body.offsetHeight && performance.now() - start)),
            );
          },
          true,
        );
      });
      await page.keyboard.type('Mot cau moi moi ngay', { delay: 60 });
      await page.waitForTimeout(200);
      return median(await page.evaluate(() => (window as unknown as { costs: number[] }).costs));
    },
    { viewport: { width: 1440, height: 900 } },
  );
}

/** The offline provider over the full demo centre, on this machine as it is. */
async function provider(): Promise<typeof figures> {
  const page = await newPage();
  await page.addInitScript(() => localStorage.setItem('quiloAndroidDemo-account', 'demo-admin'));
  await page.goto(`${origin}/lms/`);
  const [read = [], write = []] = await page.evaluate(async () => {
    const data = globalThis.OEAuth?.data;
    const times = async (step: () => Promise<unknown> | undefined) => {
      const costs: number[] = [];
      for (let turn = 0; turn < 50; turn += 1) {
        const start = performance.now();
        await step();
        costs.push(performance.now() - start);
      }
      return costs;
    };
    return [
      await times(() => data?.listSessionsRange('2000-01-01', '2100-01-01')),
      await times(() => data?.updatePerson('cm-hv-001', { phone: '0900000000' })),
    ];
  });
  await page.context().close();
  return {
    'provider: a read of the whole timetable, ms*': median(read),
    'provider: a write, kept on the device, ms*': median(write),
  };
}

/** Everything that the page loads from the site, as it travels. */
async function size(path: string): Promise<number> {
  return visit(async (page) => {
    const sizes: Promise<number>[] = [];
    page.on('response', (response) => {
      if (response.ok())
        sizes.push(
          response.body().then(
            (body) => gzipSync(body).length,
            () => 0,
          ),
        );
    });
    await page.goto(origin + path, { waitUntil: 'networkidle' });
    return Math.round((await Promise.all(sizes)).reduce((sum, bytes) => sum + bytes, 0) / 1024);
  });
}

function median(values: readonly number[]): number {
  const sorted = [...values].sort((a, b) => a - b);
  return Math.round((sorted[Math.floor(sorted.length / 2)] ?? 0) * 10) / 10;
}
