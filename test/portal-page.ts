import type { Portal, PortalState } from '../src/portal/portal';
import type { Provider, ProviderState, SignedUser } from '../src/provider/contract';
import { pageRoles, roleLabels } from '../src/provider/roles';
import { DCLogic } from '../src/runtime/logic';

Object.assign(globalThis, { DCLogic, addEventListener() {} });
const { Component } = await import('../src/portal/component');

/**
 * The portal's page object with all its features, for tests that need no document. As on the page, a change of its state
 * shows after the next render; `rendered` waits for that.
 */
export async function portalPage(state: Partial<PortalState> = {}): Promise<Portal> {
  const page: Portal = Object.assign(new Component(), { componentDidMount() {}, componentDidUpdate() {} });
  DCLogic.mount(page, () => {});
  page.setState(state);
  await rendered(page);
  return page;
}

export function rendered(page: Portal): Promise<void> {
  return new Promise((done) => page.forceUpdate(done));
}

/** Signs the user in, or nobody, at a provider that has just the given data operations. */
export function signIn(user: Partial<SignedUser> | null, data: Partial<Provider['data']> = {}): void {
  const state: Partial<ProviderState> = { status: user ? 'signed' : 'anon', mode: 'emulator', error: '' };
  const provider = { state: { ...state, user }, data, pageRoles, roleLabels };
  Object.assign(globalThis, { OEAuth: provider });
}
