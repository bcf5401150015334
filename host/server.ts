import { createReadStream, readFileSync, statSync } from 'node:fs';
import { createServer, type Server, type ServerResponse } from 'node:http';
import { extname, join, normalize } from 'node:path';
import { transform } from 'esbuild';

const types: Readonly<Record<string, string>> = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.txt': 'text/plain; charset=utf-8',
  '.svg': 'image/svg+xml',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.webp': 'image/webp',
  '.woff2': 'font/woff2',
  '.pdf': 'application/pdf',
};

/** What the Android host answers under another name: the packaged page gets the offline provider as its `auth`. */
const standIns: Readonly<Record<string, string>> = { '/lms/auth.js': '/demo-auth.js' };

/** The site of `dist/` on one origin, as the Android host serves it. */
export function siteServer(folder = 'dist'): Server {
  return createServer((request, response) => {
    const path = pathOf(request.url ?? '/');
    if (path === '/') {
      response.writeHead(302, { location: '/lms/' }).end();
      return;
    }
    if (path === '/host/android.js') {
      respondWithAndroidHost(response);
      return;
    }
    const place = join(folder, standIns[path] ?? path);
    if (path && !path.endsWith('/') && isFolder(place)) {
      // The page's own links begin below its folder.
      response.writeHead(302, { location: `${encodeURI(path)}/` }).end();
      return;
    }
    const file = path && fileAt(place);
    if (!file) {
      response.writeHead(404, { 'content-type': 'text/plain; charset=utf-8' }).end('Not found');
      return;
    }
    response.writeHead(200, {
      'content-type': types[extname(file)] ?? 'application/octet-stream',
      'cache-control': 'no-cache',
    });
    if (request.method === 'HEAD') response.end();
    else if (path === '/mobile/' && /\?host\b/.test(request.url ?? '')) response.end(withAndroidHost(file));
    else createReadStream(file).pipe(response);
  });
}

/** The page as the Android host shows it: with the host's own script ahead of all others. */
function withAndroidHost(file: string): string {
  return readFileSync(file, 'utf8').replace('<head>', '<head><script src="/host/android.js"></script>');
}

async function respondWithAndroidHost(response: ServerResponse): Promise<void> {
  const { code } = await transform(readFileSync(new URL('./android.ts', import.meta.url), 'utf8'), {
    loader: 'ts',
    format: 'iife',
  });
  response.writeHead(200, { 'content-type': types['.js'] }).end(code);
}

/** The decoded path without dots that lead out of the folder; empty when it can't be read. */
function pathOf(url: string): string {
  try {
    const path = decodeURIComponent(url.split(/[?#]/)[0] ?? '');
    return path.includes('\0') ? '' : normalize(`/${path}`).replaceAll('\\', '/').replace(/^\/+/, '/');
  } catch {
    return '';
  }
}

function isFolder(path: string): boolean {
  return statSync(path, { throwIfNoEntry: false })?.isDirectory() ?? false;
}

function fileAt(path: string): string | undefined {
  const entry = statSync(path, { throwIfNoEntry: false });
  if (entry?.isDirectory()) return fileAt(join(path, 'index.html'));
  if (entry?.isFile()) return path;
  return extname(path) ? undefined : fileAt(`${path}.html`);
}

/** Listens on the port (0: any free one) and answers the site's address. */
export function listen(server: Server, port: number): Promise<string> {
  return new Promise((resolve, reject) => {
    server.once('error', reject);
    server.listen(port, () => {
      const address = server.address();
      resolve(`http://localhost:${typeof address === 'object' && address ? address.port : port}`);
    });
  });
}
