/** The shared demo: one centre for every phone that opens `/mobile/?shared`. */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import compression from 'compression';
import { scriptAddress as androidScript } from '../android';
import { answer, type Mount, urlOf, withFirstScript } from '../mount';
import { Centre } from './centre';
import { Folder } from './folder';
import { serve } from './server';

export const endpoint = '/shared-demo';
const configScript = '/host/shared-demo.js';

/** Keeps its records and files in `folder`, and takes the accounts and the rules from the built `site`. */
export function sharedDemo(folder: string, site = 'dist'): Mount {
  const centre = new Centre(new Folder(folder), site);
  const compress = compression();
  return {
    async handle(request, response, next) {
      const { pathname, searchParams } = urlOf(request);
      if (pathname.startsWith(`${endpoint}/`)) {
        const path = pathname.slice(endpoint.length);
        // Every write is answered with the whole centre.
        return compress(request, response, () => serve(centre, path, request, response));
      }
      if (pathname === configScript) {
        const config = `globalThis.QuiloSharedDemoConfig = ${JSON.stringify({ endpoint })};`;
        return answer(response, 200, config, 'text/javascript');
      }
      if (pathname !== '/mobile/' || !searchParams.has('shared')) return next();
      const page = await readFile(join(site, 'mobile/index.html'), 'utf8');
      const scripts = searchParams.has('host') ? [androidScript, configScript] : [configScript];
      return answer(response, 200, scripts.reduce(withFirstScript, page), 'text/html');
    },
    addresses: (origin) => [
      [
        `${origin}/mobile/?shared`,
        `the phone app on one centre for all devices; delete ${folder}/ to begin anew`,
      ],
    ],
  };
}

/** For `npm start`. If it cannot start it says so in one line, and the rest runs. */
export function localSharedDemo(folder = '.shared-demo'): Mount[] {
  try {
    return [sharedDemo(folder)];
  } catch (error) {
    console.error(`No shared demo: ${folder}/ can't be opened (${error}).`);
    return [];
  }
}
