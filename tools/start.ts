import { watch } from 'node:fs';
import { accounts } from '../demo/people';
import { password } from '../demo/settings';
import { localCloud } from '../host/backend/start';
import type { Address, Mount } from '../host/mount';
import { listen, siteServer } from '../host/server';
import { localSharedDemo } from '../host/shared-demo';
import { roleLabels } from '../src/provider/roles';
import { buildFreshSite, buildSite } from './build';

const pages = [
  ['/lms/', 'the website and the portal; take a role in the DEMO bar'],
  ['/lms/course-materials', 'the printable course materials'],
  ['/mobile/', 'the phone app'],
  ['/mobile/?host', 'the phone app as in its Android host'],
] as const;

await buildFreshSite();

/** What shares the site's server. */
const [cloud, sharedDemo] = [await localCloud(), localSharedDemo()];
const mounts = [...cloud, ...sharedDemo];

// QUILO_LISTEN=0.0.0.0 opens the site to the network, for a try on a real phone.
const { PORT, QUILO_LISTEN } = process.env;
const origin = await listen(siteServer({ mounts }), Number(PORT || 8080), QUILO_LISTEN || undefined).catch(
  (error: Error) => {
    console.error(`The site can't be served: ${error.message}. PORT names another port.`);
    process.exit(1);
  },
);
const addressesOf = (served: readonly Mount[]) =>
  served.flatMap(({ addresses }) => addresses?.(origin) ?? []);
print([
  ...pages.map(([path, title]): Address => [origin + path, title]),
  ...addressesOf(sharedDemo),
  ...accounts.map(
    ({ email, role, name }): Address => [`    ${email}  ${password}`, `${roleLabels[role]} ${name}`],
  ),
]);
print(addressesOf(cloud));

function print(rows: readonly Address[]): void {
  console.log(['', ...rows.map(([way, title]) => `${way.padEnd(48)}  ${title}`)].join('\n'));
}

let timer: NodeJS.Timeout | undefined;
for (const folder of ['src', 'demo', 'assets']) {
  watch(folder, { recursive: true }, (_, file) => {
    if (file?.endsWith('globals.d.ts')) return;
    clearTimeout(timer);
    timer = setTimeout(rebuild, 50);
  });
}

async function rebuild(): Promise<void> {
  const started = performance.now();
  try {
    await buildSite();
    console.log(`Rebuilt in ${Math.round(performance.now() - started)} ms`);
  } catch (error) {
    // The build has printed what is wrong; the last good site stays.
    if (!(error instanceof Error && 'errors' in error)) console.error(error);
  }
}
