import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { answer, compiledScript, type Mount, urlOf, withFirstScript } from '../mount';

export const scriptAddress = '/host/android.js';

/** What the Android app does beyond serving files. */
export function androidHost(folder: string): Mount {
  return {
    async handle(request, response, next) {
      const { pathname, searchParams } = urlOf(request);
      if (pathname === scriptAddress) return answer(response, 200, await pageScript(), 'text/javascript');
      if (pathname === '/mobile/' && searchParams.has('host')) {
        const page = await readFile(join(folder, 'mobile/index.html'), 'utf8');
        return answer(response, 200, withFirstScript(page, scriptAddress), 'text/html');
      }
      // The packaged portal gets the offline provider as its `auth`.
      if (pathname === '/lms/auth.js') request.url = '/demo-auth.js';
      return next();
    },
  };
}

const pageScript = () => compiledScript(new URL('./page-script.ts', import.meta.url));
