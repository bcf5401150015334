import { existsSync, watch } from 'node:fs';
import { localCloud } from '../host/backend/start';
import type { Mount } from '../host/mount';
import { listen, siteServer } from '../host/server';
import { localSharedDemo } from '../host/shared-demo';
import { buildFreshSite, buildSite } from './build';

const pages = [
  ['lms/index.html', '/lms/', 'the website and the portal'],
  ['lms/course-materials.html', '/lms/course-materials', 'the printable course materials'],
  ['mobile/index.html', '/mobile/', 'the phone app'],
  ['mobile/index.html', '/mobile/?host', 'the phone app as in its Android host'],
] as const;

await buildFreshSite();

/** What shares the site's server. */
const mounts: readonly Mount[] = [...(await localCloud()), ...localSharedDemo()];

// QUILO_LISTEN=0.0.0.0 opens the site to the network, for a try on a real phone.
const { PORT, QUILO_LISTEN } = process.env;
const origin = await listen(siteServer({ mounts }), Number(PORT || 8080), QUILO_LISTEN || undefined).catch(
  (error: Error) => {
    console.error(`The site can't be served: ${error.message}. PORT names another port.`);
    process.exit(1);
  },
);
for (const [file, path, title] of pages) {
  if (existsSync(`dist/${file}`)) console.log(`${origin}${path}  ${title}`);
}
for (const [url, title] of mounts.flatMap(({ addresses }) => addresses?.(origin) ?? [])) {
  console.log(`${url}  ${title}`);
}

let timer: NodeJS.Timeout | undefined;
for (const folder of ['src', 'demo', 'assets'].filter((name) => existsSync(name))) {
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
