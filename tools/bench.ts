import { existsSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { gzipSync } from 'node:zlib';
import { type Browser, chromium as playwright } from 'playwright-core';
import { listen, siteServer } from '../host/server';
import { buildSite } from './build';
import { chromium } from './chromium';

type Figures = Record<string, number>;
const recorded = 'tools/bench.json';

await buildSite();
const server = siteServer();
const origin = await listen(server, 0);
const browser = await playwright.launch({ executablePath: chromium() });
const figures: Figures = {
  ...(await portalFigures(browser)),
  'portal size, KB compressed': pageSize('dist/lms'),
};
await browser.close();
server.close();

const last: Figures = existsSync(recorded) ? JSON.parse(readFileSync(recorded, 'utf8')) : {};
for (const [name, value] of Object.entries(figures)) {
  console.log(`${name.padEnd(44)}${String(value).padStart(8)}   last recorded ${last[name] ?? '–'}`);
}
if (process.argv.includes('--record')) writeFileSync(recorded, `${JSON.stringify(figures, null, 2)}\n`);
else console.log('npm run bench -- --record keeps these figures.');

/** Times on a slow phone: the processor slowed four times, the device empty. The median of five visits. */
async function portalFigures(browser: Browser): Promise<Figures> {
  const words: number[] = [];
  for (let visit = 0; visit < 5; visit += 1) {
    const context = await browser.newContext({ viewport: { width: 360, height: 740 } });
    const page = await context.newPage();
    const session = await context.newCDPSession(page);
    await session.send('Emulation.setCPUThrottlingRate', { rate: 4 });
    await page.goto(`${origin}/lms/`, { waitUntil: 'commit' });
    words.push(
      await page.evaluate(
        () =>
          new Promise<number>((resolve) => {
            const look = (): void => {
              if (document.querySelector('.sc-host')?.textContent?.trim()) {
                requestAnimationFrame(() => resolve(performance.now()));
              } else requestAnimationFrame(look);
            };
            look();
          }),
      ),
    );
    await context.close();
  }
  return { 'portal: first words, ms at 4× slowed': median(words) };
}

function median(values: readonly number[]): number {
  const sorted = [...values].sort((a, b) => a - b);
  return Math.round(sorted[Math.floor(sorted.length / 2)] ?? 0);
}

/** Everything the page loads before its first words, as it travels. */
function pageSize(folder: string): number {
  const files = readdirSync(folder).filter((name) => /\.(html|js|css)$/.test(name));
  return Math.round(
    files.reduce((sum, name) => sum + gzipSync(readFileSync(join(folder, name))).length, 0) / 1024,
  );
}
