import { existsSync, watch } from 'node:fs';
import { buildFreshSite, buildSite } from '../tools/build';
import { listen, siteServer } from './server';

const pages = [
  ['lms/index.html', '/lms/', 'the website and the portal'],
  ['lms/course-materials.html', '/lms/course-materials', 'the printable course materials'],
  ['mobile/index.html', '/mobile/', 'the phone app'],
  ['mobile/index.html', '/mobile/?host', 'the phone app as in its Android host'],
  ['operational/index.html', '/operational/', 'the read-only window on production'],
] as const;

await buildFreshSite();
const origin = await listen(siteServer(), Number(process.env.PORT || 8080)).catch((error: Error) => {
  console.error(`The site can't be served: ${error.message}. PORT names another port.`);
  process.exit(1);
});
for (const [file, path, title] of pages) {
  if (existsSync(`dist/${file}`)) console.log(`${origin}${path}  ${title}`);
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
