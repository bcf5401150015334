import type { IncomingMessage, ServerResponse } from 'node:http';
import { isRecord, type Unread } from '../../src/common/record';
import { UPLOAD_MAX_BYTES } from '../../src/common/upload';
import { malformed } from './refusal';
import type { Caller, Services } from './services';

const mebibyte = 1024 * 1024;
/** A file travels with its description. */
export const limits = {
  signIn: 16 * 1024,
  records: 10 * mebibyte,
  file: UPLOAD_MAX_BYTES + mebibyte,
} as const;

/** One thing that a client asks for. */
export interface Exchange {
  readonly kind: 'sign-in' | 'call' | 'read' | 'write' | 'file';
  /** The function; the collections, each by its last name; or the first folder of a stored file. */
  readonly names: readonly string[];
  readonly uid: string | undefined;
  /** What a callable was sent. */
  readonly input?: Unread;
}

/** Thrown by a probe: the work is done, and the connection breaks before the client hears of it. */
export class LostAnswer extends Error {}

/** Where a test watches the traffic and gets in its way. */
export interface Probe {
  around<T>(exchange: Exchange, work: () => T | Promise<T>): Promise<T>;
  recordsSent(collection: string, count: number): void;
}

export interface Backend extends Services {
  readonly probe: Probe;
}

export interface Asked {
  readonly request: IncomingMessage;
  readonly response: ServerResponse;
  readonly url: URL;
  readonly caller: Caller | null;
}

export function readBody(request: IncomingMessage, limit: number): Promise<Buffer> {
  return new Promise((resolve, reject) => {
    const chunks: Buffer[] = [];
    let size = 0;
    request.on('data', (chunk: Buffer) => {
      size += chunk.length;
      if (size <= limit) chunks.push(chunk);
      else reject(malformed('The request is too large.'));
    });
    request.on('end', () => resolve(Buffer.concat(chunks)));
    request.on('error', () => reject(new LostAnswer()));
  });
}

export function parseJson(text: string): Unread {
  try {
    const value: unknown = JSON.parse(text);
    if (isRecord(value)) return value;
  } catch {
    // Refused below, like any other text that is no object.
  }
  throw malformed('The request is not a JSON object.');
}

export async function readJson(request: IncomingMessage, limit: number = limits.records): Promise<Unread> {
  return parseJson(String(await readBody(request, limit)));
}

export async function readForm(request: IncomingMessage, limit: number): Promise<URLSearchParams> {
  return new URLSearchParams(String(await readBody(request, limit)));
}

export function sendJson(response: ServerResponse, body: unknown, status = 200): void {
  const text = JSON.stringify(body);
  response.writeHead(status, { 'content-type': 'application/json; charset=utf-8' }).end(text);
}

/** The backend may share the page's origin, so an uploaded file is kept from running in it. */
export function sendBytes(response: ServerResponse, bytes: Uint8Array, contentType: string): void {
  const type = /^[\w.+-]+\/[\w.+-]+$/.test(contentType) ? contentType : 'application/octet-stream';
  // Chromium shows no PDF in a sandbox, and its viewer runs nothing in the origin.
  if (type !== 'application/pdf')
    response.setHeader('content-security-policy', "sandbox; default-src 'none'");
  response.writeHead(200, { 'content-type': type, 'content-length': bytes.length }).end(bytes);
}
