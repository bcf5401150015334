/*
 * Starts the phone's script afresh in a stubbed page and checks which stored records it opens. The
 * script does its work while it is imported, so `answer`, the kept texts and the host's objects
 * must be in place before `openApp` imports it. The name of the signed-in user tells which store
 * was read.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { demoData } from '../../../test/fixtures/local-provider';
import { browserStorage } from '../../../test/fixtures/phone-provider';

let answer = '';

/**
 * Takes `answer` at creation and has the response ready at once, so nothing has to be awaited
 * after `send`.
 */
class Request {
  status = 200;
  responseText = answer;
  open() {}
  send() {}
}

beforeEach(() => {
  // A cached module would not run again on the next import.
  vi.resetModules();
  answer = JSON.stringify(demoData());
});

afterEach(() => {
  vi.unstubAllGlobals();
  // The script assigns this global itself, so removing the stubs does not clear it.
  globalThis.OEAuth = undefined;
});

/** Runs the phone's script as its page does, with what the host has set before. */
async function openApp(kept: Record<string, string>, host: Record<string, unknown> = {}) {
  const { local, WebStorage } = browserStorage(kept);
  const page = {
    XMLHttpRequest: Request,
    localStorage: local,
    Storage: WebStorage,
    window: new EventTarget(),
  };
  // The host's values are spread last and would win over the page's own.
  for (const [name, value] of Object.entries({ ...page, ...host })) vi.stubGlobal(name, value);
  await import('./phone');
  // The script speaks once more when the page has its turn.
  await new Promise((resolve) => setTimeout(resolve));
  return local;
}

/**
 * Records with a single user whose name marks the store they came from.
 */
const kept = (name: string) => {
  const data = demoData();
  const users = { 'demo-gv': { role: 'gv', name } };
  return JSON.stringify({ schemaVersion: data.schemaVersion, collections: { users }, fileRevision: 4 });
};

const signedName = () => globalThis.OEAuth?.state.user?.name;

test('the app goes on with the records that the host kept, and keeps new ones there', async () => {
  const saved: unknown[] = [];
  const native = {
    read: () => ({ version: 1, value: kept('Của máy') }),
    save: (value: unknown) => saved.push(value) > 0,
  };
  const account = { read: () => 'demo-gv', save: () => true };
  const local = await openApp(
    { 'quiloMobileDemo-v1': kept('Cũ') },
    { QuiloDemoStore: native, QuiloDemoAccount: account },
  );
  expect(signedName()).toBe('Của máy');
  globalThis.OEAuth?.demoSync?.applyState({ schemaVersion: 2, revision: 5, collections: {} });
  // The change reached the host exactly once, as the same text that the browser's storage now
  // holds.
  expect(saved).toEqual([local.getItem('quiloMobileDemo-v1')]);
});

test('with a shared centre the phone’s own records stay apart', async () => {
  // A host store with this answer stops the start, as the next test shows. Signing in here
  // therefore proves that it is not consulted for a shared centre.
  const native = { read: () => ({ version: 9 }), save: () => false };
  const texts = {
    'quiloMobileDemo-v1': kept('Riêng'),
    'quiloMobileSharedDemo-v1': kept('Chung'),
    'quiloMobileSharedDemo-account': 'demo-gv',
  };
  await openApp(texts, { QuiloSharedDemoConfig: { endpoint: 'x' }, QuiloDemoStore: native });
  expect(signedName()).toBe('Chung');
});

test('a host that can not give the records back ends the start', async () => {
  const native = { read: () => ({ version: 9 }), save: () => true };
  await expect(openApp({}, { QuiloDemoStore: native })).rejects.toThrow('Không thể khôi phục dữ liệu demo');
  // The failure comes before the provider is published, so no half-started app is visible.
  expect(globalThis.OEAuth).toBeUndefined();
});

test('without the demo data there is nothing to sign in to', async () => {
  answer = '<html>';
  await openApp({});
  // Gives the instance that `openApp` loaded, since the modules are not reset in between.
  const { default: provider } = await import('./phone');
  expect(provider.state).toMatchObject({ status: 'error', mode: 'offline' });
});
