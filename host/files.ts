import { existsSync } from 'node:fs';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { extname, join } from 'node:path';
import type { Readable } from 'node:stream';
import compression from 'compression';
import sirv from 'sirv';
import { answer, type Handler, urlOf } from './mount';

/** Without a named character set a browser would guess at the Vietnamese in them. */
const textTypes: Readonly<Record<string, string>> = {
  '.js': 'text/javascript',
  '.mjs': 'text/javascript',
  '.css': 'text/css',
  '.txt': 'text/plain',
};

/** Serves the files of one folder as they are at that moment, so that a rebuilt site needs no restart. */
export function files(folder: string): Handler {
  const compress = compression();
  const send = sirv(folder, {
    dev: true,
    etag: true,
    setHeaders(response, path, { size }) {
      const type = textTypes[extname(path)];
      if (type) response.setHeader('content-type', `${type}; charset=utf-8`);
      response.setHeader('accept-ranges', 'bytes');
      settleRange(response.req, size);
    },
  });
  return (request, response, next) => {
    if (request.method !== 'GET' && request.method !== 'HEAD') {
      response.setHeader('allow', 'GET, HEAD');
      return answer(response, 405, 'Method not allowed');
    }
    const { pathname, search } = urlOf(request);
    if (!pathname.endsWith('/') && existsSync(join(folder, pathname, 'index.html'))) {
      // A page's own links begin below its folder.
      return response.writeHead(302, { location: `${pathname.replace(/^\/+/, '/')}/${search}` }).end();
    }
    request.url = pathname;
    response.on('pipe', (file) => tie(file, response));
    // A range counts the bytes of the file, not those of a compressed copy.
    if (request.headers.range) return send(request, response, next);
    return compress(request, response, () => send(request, response, next));
  };
}

/** sirv watches neither end: a file that a rebuild takes away would end the process, a reader who leaves would keep it open. */
function tie(file: Readable, response: ServerResponse): void {
  file.on('error', () => response.destroy());
  response.on('close', () => file.destroy());
}

/** sirv reads only `first-last` rightly. A file's tail is put in that form; for any other range the whole file is sent. */
function settleRange({ headers }: IncomingMessage, size: number): void {
  const [, from, to] = /^bytes=(\d{0,15})-(\d{0,15})$/.exec(headers.range ?? '') ?? [];
  const first = from ? Number(from) : Math.max(size - Number(to), 0);
  const last = from && to ? Number(to) : Math.max(size - 1, first);
  headers.range = (from || to) && first <= last ? `bytes=${first}-${last}` : undefined;
}
