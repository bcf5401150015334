import type { Core } from '../core';
import { fixtureCore, type MemoryEnvironment, memoryEnvironment } from '../fixture';
import type { AccountMemory, PhoneAccounts } from './accounts';
import { type PhoneHost, phoneProvider } from './provider';

type Provider = ReturnType<typeof phoneProvider>['provider'];

export interface PhoneCentre {
  readonly core: Core;
  readonly environment: MemoryEnvironment;
  readonly provider: Provider;
  readonly data: Provider['data'];
  readonly accounts: PhoneAccounts;
  /** How often the page was told that its files may be out of date. */
  readonly fileScopes: { told: number };
  signIn(uid: string): Promise<void>;
}

/** The phone's provider over the small centre. A second one over the same environment is the app opened again. */
export function phoneCentre(
  environment: MemoryEnvironment = memoryEnvironment(),
  accountMemory?: AccountMemory,
): PhoneCentre {
  const core = fixtureCore(undefined, environment);
  const fileScopes = { told: 0 };
  const host: PhoneHost = {
    accountMemory,
    announceFileScope() {
      fileScopes.told += 1;
    },
  };
  const { provider, accounts } = phoneProvider(core, host);
  return {
    core,
    environment,
    provider,
    data: provider.data,
    accounts,
    fileScopes,
    signIn: (uid) => provider.signIn(`${uid}@quilo.example`, provider.seedPassword),
  };
}

export async function phoneOf(uid: string): Promise<PhoneCentre> {
  const centre = phoneCentre();
  await centre.signIn(uid);
  return centre;
}

/** The browser's storage: two objects that share their methods. A text in `refused` finds no room. */
export function browserStorage(kept: Record<string, string> = {}) {
  const refused = new Set<string>();
  class WebStorage {
    readonly texts = new Map<string, string>();
    get length() {
      return this.texts.size;
    }
    key(index: number) {
      return [...this.texts.keys()][index] ?? null;
    }
    getItem(name: string) {
      return this.texts.get(`${name}`) ?? null;
    }
    setItem(name: string, value: string) {
      if (refused.has(`${value}`)) throw new Error('QuotaExceededError');
      this.texts.set(`${name}`, `${value}`);
    }
    removeItem(name: string) {
      this.texts.delete(`${name}`);
    }
    clear() {
      this.texts.clear();
    }
  }
  const local = new WebStorage();
  for (const [name, value] of Object.entries(kept)) local.setItem(name, value);
  const place = { methods: WebStorage.prototype, local: (): WebStorage | null => local };
  return { WebStorage, local, session: new WebStorage(), place, refused };
}
