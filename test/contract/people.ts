import { vi } from 'vitest';
import type { DataOperations, Provider } from '../../src/provider/contract';

/** What the suite may use: the phone's own operations are not for every provider. */
type Operations = Omit<DataOperations, 'mobileClassSummary' | 'rosterForSession'>;
type AnyProvider = Omit<Provider, 'data' | 'signIn'> & {
  readonly data: Operations;
  signIn(email: string, password: string): Promise<unknown>;
};

/** Gives a fresh provider over the small centre of `fixtures/local-provider.ts`, with nobody signed in. */
export type CreateProvider = () => AnyProvider | Promise<AnyProvider>;

export type Uid = 'demo-admin' | 'demo-gv' | 'demo-hv-a' | 'demo-hv-b' | 'demo-ph';

/** Answers once the provider knows the account's role, which in the cloud is a moment after the sign-in. */
export async function signIn(provider: AnyProvider, uid: Uid): Promise<Operations> {
  const account = provider.seedAccounts.find((row) => row.uid === uid);
  await provider.signIn(account?.email ?? '', provider.seedPassword);
  await vi.waitUntil(() => provider.state.user?.uid === uid, { interval: 5, timeout: 20_000 });
  return provider.data;
}

export const ids = (rows: readonly { readonly id?: string }[]) => rows.map((row) => row.id).sort();
export const uids = (rows: readonly { readonly uid?: string }[]) => rows.map((row) => row.uid).sort();
export const titles = (rows: readonly { readonly title?: string }[]) => rows.map((row) => row.title).sort();
