import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { type IncomingMessage, type RequestOptions, request } from 'node:http';
import { createServer } from 'node:net';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { buffer } from 'node:stream/consumers';
import { gunzipSync } from 'node:zlib';
import { afterAll, expect, onTestFinished, test, vi } from 'vitest';
import { answer, type Mount, urlOf } from './mount';
import { listen, siteServer } from './server';

const root = mkdtempSync(join(tmpdir(), 'quilo-'));
const folder = join(root, 'dist');
const script = 'console.log("Xin chào");\n'.repeat(200);

function write(name: string, text: string): void {
  mkdirSync(dirname(join(folder, name)), { recursive: true });
  writeFileSync(join(folder, name), text);
}

write('../secret.json', 'secret');
write('../dist-old/secret.json', 'secret');
write('lms/index.html', 'portal');
write('lms/course-materials.html', 'materials');
write('lms/worker.mjs', script);
write('lms/bài nghe.mp3', '0123456789');
write('mobile/index.html', '<head></head>');
write('demo-auth.js', 'offline provider');

const cloud: Mount = {
  async handle(asked, response, next) {
    const { hostname, pathname } = urlOf(asked);
    if (hostname !== 'quilo.localhost') return next();
    if (pathname === '/broken') throw new Error('broken');
    return pathname === '/lms/auth.js' ? answer(response, 200, 'cloud provider') : next();
  },
};

const server = siteServer({ folder, mounts: [cloud] });
const { port } = new URL(await listen(server, 0));
afterAll(() => {
  server.close();
  rmSync(root, { recursive: true });
});

/** Sends the path letter for letter: `fetch` would tidy it first. */
async function get(path: string, options: RequestOptions = {}) {
  const response = await new Promise<IncomingMessage>((resolve, reject) => {
    request({ host: '127.0.0.1', port, path, agent: false, ...options }, resolve)
      .on('error', reject)
      .end();
  });
  const bytes = await buffer(response);
  return { status: response.statusCode, headers: response.headers, bytes, text: String(bytes) };
}

const audio = encodeURI('/lms/bài nghe.mp3');

test('listens for this machine alone', () => {
  expect(server.address()).toMatchObject({ address: '127.0.0.1' });
});

test.each([
  ['/lms/', 'text/html;charset=utf-8', 'portal'],
  ['/lms/course-materials?level=1', 'text/html;charset=utf-8', 'materials'],
  ['/lms/auth.js?v=2', 'text/javascript; charset=utf-8', 'offline provider'],
  ['/lms/worker.mjs', 'text/javascript; charset=utf-8', script],
  [audio, 'audio/mpeg', '0123456789'],
  ['/mobile/?host', 'text/html; charset=utf-8', '<head><script src="/host/android.js"></script></head>'],
])('serves %s as %s', async (path, type, text) => {
  expect(await get(path)).toMatchObject({ status: 200, headers: { 'content-type': type }, text });
});

test.each([
  ['/', '/lms/'],
  ['/mobile?host', '/mobile/?host'],
  ['//lms', '/lms/'],
])('leads from %s to %s', async (path, location) => {
  expect(await get(path)).toMatchObject({ status: 302, headers: { location } });
});

test.each([
  ['/../secret.json', 404],
  ['/..%5csecret.json', 404],
  ['/..%2fsecret.json', 404],
  ['/%2e%2e/secret.json', 404],
  ['/..\\secret.json', 404],
  ['/../dist-old/secret.json', 404],
  ['/demo-auth.js/x', 404],
  [`/${'a'.repeat(300)}`, 404],
  ['/%00', 404],
  ['/%E0%A4%A', 404],
  ['*', 400],
])('refuses %s and goes on serving', async (path, status) => {
  expect((await get(path)).status).toBe(status);
  expect((await get('/lms/')).text).toBe('portal');
});

test('files are only read', async () => {
  expect((await get('/lms/', { method: 'POST' })).status).toBe(405);
});

test('compresses text, but never a range of it', async () => {
  const whole = await get('/lms/worker.mjs', { headers: { 'accept-encoding': 'gzip' } });
  expect(String(gunzipSync(whole.bytes))).toBe(script);
  const part = await get('/lms/worker.mjs', { headers: { 'accept-encoding': 'gzip', range: 'bytes=0-' } });
  expect(part.text).toBe(script);
});

test.each([
  ['bytes=2-4', 206, 'bytes 2-4/10', '234'],
  ['bytes=7-', 206, 'bytes 7-9/10', '789'],
  ['bytes=8-99', 206, 'bytes 8-9/10', '89'],
  ['bytes=-3', 206, 'bytes 7-9/10', '789'],
  ['bytes=10-', 416, 'bytes */10', ''],
  ['bytes=5-2', 200, undefined, '0123456789'],
  ['bytes=0-1,4-5', 200, undefined, '0123456789'],
])('answers the range %s', async (range, ...expected) => {
  const { status, headers, text } = await get(audio, { headers: { range } });
  expect([status, headers['content-range'], text]).toEqual(expected);
});

test('a rebuilt file is served fresh, an unchanged one is not sent again', async () => {
  write('lms/new.js', 'first');
  const { headers } = await get('/lms/new.js');
  const again = { headers: { 'if-none-match': headers.etag } };
  expect(headers['cache-control']).toBe('no-cache');
  expect((await get('/lms/new.js', again)).status).toBe(304);
  write('lms/new.js', 'the second');
  expect((await get('/lms/new.js', again)).text).toBe('the second');
});

test.skipIf(process.platform === 'win32')('a file that cannot be read ends that answer only', async () => {
  // A socket is found like a file, and nobody can open it as one.
  const socket = createServer();
  await new Promise<void>((resolve) => socket.listen(join(folder, 'gone.js'), resolve));
  onTestFinished(() => void socket.close());
  await expect(get('/gone.js')).rejects.toThrow();
  expect((await get('/lms/')).text).toBe('portal');
});

test('a mount answers first, leaves the rest to the site, and may fail', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => logged.mockRestore());
  const asCloud = { headers: { host: 'quilo.localhost' } };
  expect((await get('/broken', asCloud)).status).toBe(500);
  expect((await get('/lms/auth.js', asCloud)).text).toBe('cloud provider');
  expect((await get('/lms/', asCloud)).text).toBe('portal');
});
