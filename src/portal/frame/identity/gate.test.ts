/*
 * Checks which of four answers the gate gives: `ok`, `wait`, `login` or `deny`. The table crosses
 * pages with sign-in states; the tests after it cover a start that failed and a provider that is
 * broken or absent.
 */
import { beforeAll, expect, test } from 'vitest';
import { loadScripts } from '../../../../test/fixtures/globals';
import { portalPage, rendered, signIn } from '../../../../test/fixtures/portal-page';
import type { Provider } from '../../../provider/contract';

beforeAll(() => loadScripts('auth-session-ops', 'site-host'));

const user = { uid: 'u1', email: 'u1@quilo.example', name: 'An', role: 'gv' } as const;

test.each([
  ['home', 'loading', null, 'ok'],
  ['adminHome', 'loading', null, 'wait'],
  ['adminHome', 'anon', null, 'login'],
  ['adminHome', 'signed', user, 'deny'],
  ['adminHome', 'norole', user, 'deny'],
  ['gvHome', 'signed', user, 'ok'],
  ['login', 'anon', null, 'ok'],
  ['login', 'blocked', user, 'deny'],
] as const)('%s with status %s', async (page, status, signed, gate) => {
  const portal = await portalPage({ page });
  signIn(signed);
  // Set after `signIn`, so that the status of the row is the one the gate reads.
  Object.assign(globalThis.OEAuth ?? {}, { state: { status, mode: 'emulator', user: signed, error: '' } });
  expect(portal.gate()).toBe(gate);
});

test('a user whose classes could not be read sees no page until they are', async () => {
  signIn(user);
  const portal = await portalPage({ page: 'gvHome', startError: 'Không kết nối được máy chủ.' });
  const before = portal.gate();
  // An empty list is enough: it means that the classes were read and there are none. The patch
  // leaves `startError` as it was, and the gate opens all the same.
  portal.setState({ fbClasses: [] });
  await rendered(portal);
  expect([before, portal.gate()]).toEqual(['deny', 'ok']);
});

test('a provider that failed to load, or is not there, opens no page of the portal', async () => {
  const portal = await portalPage({ page: 'adminHome' });
  const failed: Partial<Provider> = {
    state: { status: 'error', mode: 'offline', user: null, error: '' },
    pageRoles: {},
  };
  Object.assign(globalThis, { OEAuth: failed });
  // A failed provider leads to the login page, while a missing one keeps the visitor waiting.
  expect(portal.gate()).toBe('login');
  Object.assign(globalThis, { OEAuth: undefined });
  expect(portal.gate()).toBe('wait');
});
