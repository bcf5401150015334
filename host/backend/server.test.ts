import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs';
import { createServer } from 'node:http';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, onTestFinished, test, vi } from 'vitest';
import { listen } from '../server';
import { freshServices, openServices } from './open';
import { backendServer } from './server';
import type { Functions } from './services';
import { serverTime } from './store/values';
import { ownerOf, tokenFor } from './tokens';

const functions: Functions = {
  call(name, _, { caller }) {
    if (name === 'broken') throw new Error('a secret of the server');
    return { uid: caller?.uid };
  },
  file: () => ({ json: {} }),
  derive: () => [],
};

const services = await freshServices();
const server = createServer(backendServer(services, functions).handle);
const origin = (await listen(server, 0)).replace('localhost', '127.0.0.1');
afterAll(() => void server.close());

const admin = { uid: 'demo-admin', email: '' };
const root = 'projects/any/databases/(default)/documents';

async function post(path: string, body: unknown, headers: Record<string, string> = {}) {
  const response = await fetch(origin + path, {
    method: 'POST',
    headers: { authorization: `Bearer ${tokenFor(services, admin)}`, ...headers },
    body: typeof body === 'string' ? body : JSON.stringify(body),
  });
  return { status: response.status, text: await response.text() };
}

const nested = (depth: number): object =>
  depth ? { arrayValue: { values: [nested(depth - 1)] } } : { nullValue: null };
const write = (path: string, fields: object) => ({
  writes: [{ update: { name: `${root}/${path}`, fields } }],
});
const appendedAt = (fieldPath: string, value: object) => ({
  writes: [
    {
      update: { name: `${root}/users/a` },
      updateTransforms: [{ fieldPath, appendMissingElements: { values: [value] } }],
    },
  ],
});
const longAgo = '-000001-01-01T00:00:00Z';
const accountName = `${root}/_accounts/demo-gv`;
const many = <T>(count: number, item: T) => Array.from({ length: count }, () => item);
const counted = (where?: object, orderBy?: object[]) => ({
  structuredAggregationQuery: { structuredQuery: { from: [{ collectionId: 'users' }], where, orderBy } },
});
const roleIs = (op: string, value: object) => ({ fieldFilter: { field: { fieldPath: 'role' }, op, value } });
const manyRoles = { arrayValue: { values: many(31, { stringValue: 'gv' }) } };
const manyOrders = counted(undefined, many(101, { field: { fieldPath: 'role' } }));
const manyFilters = counted({
  compositeFilter: { op: 'AND', filters: many(101, roleIs('EQUAL', { stringValue: 'gv' })) },
});
const manyFields = {
  writes: [{ update: { name: `${root}/users/a` }, updateMask: { fieldPaths: many(501, 'name') } }],
};

test.each<[string, string, unknown, number]>([
  ['a body that is no JSON', '/any', '{', 400],
  ['a body beyond the limit', '/v1/accounts:lookup', `{"idToken":"${'x'.repeat(20_000)}"}`, 400],
  ['signing up', '/v1/accounts:signUp', {}, 501],
  ['a path that is no document', `/v1/${root}:commit`, write('users', {}), 400],
  ['a value without end', `/v1/${root}:commit`, write('users/a', { deep: nested(30) }), 400],
  ['a value that its path makes too deep', `/v1/${root}:commit`, appendedAt('a.b.c.d', nested(19)), 400],
  ['a year of six digits', `/v1/${root}:commit`, write('users/a', { at: { timestampValue: longAgo } }), 400],
  ['asking whether an account exists', `/v1/${root}:commit`, { writes: [{ verify: accountName }] }, 403],
  ['a write to the accounts', `/v1/${root}:commit`, write('_accounts/demo-gv', {}), 403],
  ['a read of the signing key', `/v1/${root}:batchGet`, { documents: [`${root}/_keys/tokens`] }, 403],
  ['31 alternatives', `/v1/${root}:runAggregationQuery`, counted(roleIs('IN', manyRoles)), 400],
  ['orders without end', `/v1/${root}:runAggregationQuery`, manyOrders, 400],
  ['filters without end', `/v1/${root}:runAggregationQuery`, manyFilters, 400],
  ['fields without end', `/v1/${root}:commit`, manyFields, 400],
  ['one document again and again', `/v1/${root}:batchGet`, { documents: many(101, `${root}/users/a`) }, 400],
  ['an unknown filter', `/v1/${root}:runAggregationQuery`, counted(roleIs('constructor', manyRoles)), 400],
  ['a stream that nobody opened', '/Listen/channel?SID=none', '', 400],
  ['a file outside its folder', '/v0/b/any/o?name=site%2F..%2Fa', '', 400],
  ['a file with a broken name', '/v0/b/any/o/%E0%A4%A', '', 400],
  ['an upload without its parts', '/v0/b/any/o?name=draft%2Fa', 'bytes', 400],
  ['an unknown address', '/a/b.c', '', 404],
])('refuses %s and goes on serving', async (_, path, body, status) => {
  expect((await post(path, body)).status).toBe(status);
  expect((await post('/any', {})).text).toBe('{"result":{"uid":"demo-admin"}}');
});

test('a long request that makes no sense is not read over and over', async () => {
  const openQuote = counted(undefined, [{ field: { fieldPath: `\`${'\\`'.repeat(200_000)}` } }]);
  const started = performance.now();
  expect((await post(`/v1/${root}:runAggregationQuery`, openQuote)).status).toBe(400);
  expect((await post('/Listen/channel', `${'a&'.repeat(200_000)}ofs=0`)).status).toBe(200);
  expect(performance.now() - started).toBeLessThan(5000);
});

/** Opens a stream with these messages, and answers how to listen to it once. */
async function streamOf(messages: readonly object[]): Promise<() => Promise<string>> {
  const form = messages.map((message, index) => [`req${index}___data__`, JSON.stringify(message)]);
  const opened = await post('/Listen/channel', String(new URLSearchParams([['ofs', '0'], ...form])));
  const id = /"c","([\w-]+)"/.exec(opened.text)?.[1];
  return async () => (await fetch(`${origin}/Listen/channel?CI=1&SID=${id}`)).text();
}

test('a GET opens no stream, and messages that make no sense or come in a flood end only their own', async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => logged.mockRestore());
  expect((await fetch(`${origin}/Listen/channel`)).status).toBe(400);

  const senseless = await streamOf([{ addTarget: { targetId: { valueOf: 1, toString: 1 } } }]);
  expect(await senseless()).toContain('INTERNAL');
  const flood = await streamOf(many(1001, { removeTarget: 1 }));
  expect(await flood()).toContain('Too many messages');
});

test('a stream that asks and asks without reading is closed', async () => {
  const rows = Array.from({ length: 200 }, (_, index) => `siteContent/many-${index}`);
  services.documents.commit(rows.map((path) => ({ path, data: { status: 'published' } })));
  const published = { field: { fieldPath: 'status' }, op: 'EQUAL', value: { stringValue: 'published' } };
  const structuredQuery = { from: [{ collectionId: 'siteContent' }], where: { fieldFilter: published } };
  const addTarget = (targetId: number) => ({ targetId, query: { parent: root, structuredQuery } });
  const greedy = await streamOf(Array.from({ length: 600 }, (_, id) => ({ addTarget: addTarget(id) })));
  expect(await greedy()).toBe('Error: Unknown SID');
});

test('only an unchanged, running ID token names a caller, and no foreign page gets in', async () => {
  const [header, , signature] = tokenFor(services, { uid: 'demo-hv-a', email: '' }).split('.');
  const forged = [header, tokenFor(services, admin).split('.')[1], signature].join('.');
  const clock = vi.spyOn(Date, 'now').mockReturnValue(Date.now() - 3_700_000);
  const expired = tokenFor(services, admin);
  clock.mockRestore();
  for (const token of [forged, expired, tokenFor(services, admin, 'refresh'), 'owner']) {
    expect((await post('/any', {}, { authorization: `Bearer ${token}` })).status).toBe(401);
  }
  expect((await post('/any', {}, { origin: 'https://localhost.example' })).status).toBe(403);
});

test("a function's own fault is logged, and not told", async () => {
  const logged = vi.spyOn(console, 'error').mockImplementation(() => {});
  onTestFinished(() => logged.mockRestore());
  expect(await post('/broken', {})).toEqual({ status: 500, text: expect.not.stringContaining('secret') });
  expect(logged).toHaveBeenCalledOnce();
});

function newFolder(): string {
  const folder = mkdtempSync(join(tmpdir(), 'quilo-'));
  onTestFinished(() => rmSync(folder, { recursive: true }));
  return folder;
}

test('a restart loses nothing: documents with their times, files and sign-ins', async () => {
  const folder = newFolder();
  const first = await openServices(folder);
  first.documents.commit([
    { path: 'people/p1', data: { name: 'Hà 🙂', at: serverTime, marks: [7.5, null, { late: true }] } },
    { path: 'classes/WAY-01', data: null },
  ]);
  first.files.put({ path: 'draft/a', bytes: Buffer.from([0, 255]), contentType: 'image/png' });
  const token = tokenFor(first, admin);

  const second = await openServices(folder);
  expect([...second.documents.all()]).toEqual([...first.documents.all()]);
  expect(second.files.get('draft/a')?.bytes).toEqual(Buffer.from([0, 255]));
  expect(ownerOf(second, token)).toEqual(admin);
});

test('a commit that cannot be kept is taken back, and nobody hears of it', async () => {
  const folder = newFolder();
  const { documents } = await openServices(folder);
  const heard = vi.fn();
  documents.watch(heard);
  mkdirSync(join(folder, 'documents.json.new'));
  expect(() => documents.commit([{ path: 'enrollments/WAY-01_hv-01', data: null }])).toThrow();
  expect(heard).not.toHaveBeenCalled();
  expect(new Map(documents.all())).toEqual(new Map((await openServices(folder)).documents.all()));
});

test('a folder that is damaged, or that another backend has written to, is left as it is', async () => {
  const [shared, damaged] = [newFolder(), newFolder()];
  const [first, second] = [await openServices(shared), await openServices(shared)];
  second.documents.commit([{ path: 'people/p1', data: {} }]);
  expect(() => first.documents.commit([{ path: 'people/p2', data: {} }])).toThrow('Another process');
  writeFileSync(join(damaged, 'documents.json'), '[{"name":');
  await expect(openServices(damaged)).rejects.toThrow(SyntaxError);
});
