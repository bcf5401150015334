import { type FSWatcher, readdirSync, watch } from 'node:fs';
import { join } from 'node:path';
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
let watchers: readonly FSWatcher[] = [];
followFolders();

/**
 * One by one, and anew before each build, for folders come and go. A recursive watch loses on Linux each file that is
 * replaced, as git and many editors do.
 */
function followFolders(): void {
  for (const watcher of watchers) watcher.close();
  watchers = ['src', 'demo', 'assets'].flatMap((root) => {
    const inside = readdirSync(root, { recursive: true, withFileTypes: true });
    const folders = inside
      .filter((entry) => entry.isDirectory())
      .map((entry) => join(entry.parentPath, entry.name));
    return [root, ...folders].map((folder) => watch(folder, noticed).on('error', () => noticed()));
  });
}

function noticed(_?: string, file?: string | null): void {
  if (file === 'globals.d.ts') return;
  clearTimeout(timer);
  timer = setTimeout(rebuild, 50);
}

async function rebuild(): Promise<void> {
  const started = performance.now();
  try {
    followFolders();
    await buildSite();
    console.log(`Rebuilt in ${Math.round(performance.now() - started)} ms`);
  } catch (error) {
    // The build has printed what is wrong; the last good site stays.
    if (!(error instanceof Error && 'errors' in error)) console.error(error);
  }
}
