/** The folder for hosting, served under a name of its own as the cloud's hosting would serve it, against the local backend. */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { localAppHost } from '../../src/settings';
import { files } from '../files';
import { answer, compiledScript, type Mount, urlOf, withFirstScript } from '../mount';
import { localOperationalSettings } from './operational-settings';
import type { BackendServer } from './server';

/** The provider counts only `localhost` itself as local, so under this name it takes the road of a real installation. */
const hostedName = localAppHost;
export const hostedFolder = 'dist/hosting/public';

export const hostedOrigin = (origin: string) => `http://${hostedName}:${new URL(origin).port}`;

export const localProject = 'demo-quilo';

const scriptAddress = '/__/page-script.js';
const webConfig = {
  apiKey: localProject,
  appId: localProject,
  projectId: localProject,
  authDomain: hostedName,
  storageBucket: `${localProject}.appspot.com`,
};

export async function hostedPage(path: string, script = scriptAddress): Promise<string> {
  return withFirstScript(await readFile(join(hostedFolder, path, 'index.html'), 'utf8'), script);
}

export function hostedSite(backend: Pick<BackendServer, 'handle'>): Mount {
  const serveFile = files(hostedFolder);
  return {
    async handle(request, response, next) {
      const { hostname, pathname } = urlOf(request);
      if (hostname !== hostedName || pathname === '/') return next();
      if (pathname.startsWith('/__/backend/')) return backend.handle(request, response);
      if (pathname === '/__/firebase/init.json') {
        return answer(response, 200, JSON.stringify(webConfig), 'application/json');
      }
      if (pathname === '/operational/operational-settings.json') {
        return answer(response, 200, JSON.stringify(localOperationalSettings), 'application/json');
      }
      if (pathname === scriptAddress) {
        const script = await compiledScript(new URL('./page-script.ts', import.meta.url));
        return answer(response, 200, script, 'text/javascript');
      }
      const page = /^\/(lms|operational)\/(index\.html)?$/.exec(pathname)?.[1];
      const html = page && (await hostedPage(page).catch(() => ''));
      if (html) return answer(response, 200, html, 'text/html');
      return serveFile(request, response, () => answer(response, 404, 'Not found'));
    },
  };
}
