import { readFile } from 'node:fs/promises';
import type { IncomingMessage, ServerResponse } from 'node:http';
import { transform } from 'esbuild';

/** Answers the request, or calls `next` to leave it to whoever comes after. What it throws is answered with a 500. */
export type Handler = (request: IncomingMessage, response: ServerResponse, next: () => void) => unknown;

export type Address = readonly [url: string, title: string];

/**
 * Something that shares the site's server and sees every request before the site's files do. To have another file
 * served, it changes `request.url` and calls `next`. Its own answers go out as it writes them, uncompressed.
 */
export interface Mount {
  readonly handle: Handler;
  /** What `npm start` prints for it, given the site's own address, such as `http://localhost:8080`. */
  readonly addresses?: (origin: string) => readonly Address[];
}

/** The address that was asked for, with the host name that the browser used. The server lets only readable ones in. */
export function urlOf({ url = '/', headers }: IncomingMessage): URL {
  // Joined as text: as a relative address, `//name/…` would be taken for another host.
  return new URL(url.startsWith('/') ? `http://${headers.host ?? 'localhost'}${url}` : url);
}

export function answer(response: ServerResponse, status: number, body: string, type = 'text/plain'): void {
  response
    .writeHead(status, { 'content-type': `${type}; charset=utf-8`, 'cache-control': 'no-cache' })
    .end(body);
}

/** The page with one more script, ahead of all its own. */
export function withFirstScript(html: string, source: string): string {
  return html.replace('<head>', `<head><script src="${source}"></script>`);
}

/** A source file of the host, without imports, as a script for a page. */
export async function compiledScript(source: URL): Promise<string> {
  return (await transform(await readFile(source, 'utf8'), { loader: 'ts', format: 'iife' })).code;
}
