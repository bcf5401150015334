import type { Unread } from '../../common/record';
import { browserEnvironment, loadDemoData, unavailable } from './core/browser';
import { deviceCore } from './core/device-core';
import { deviceFiles } from './files/device-files';
import type { AccountMemory } from './phone/accounts';
import { installNativeStoreShim } from './phone/native-store';
import { phoneProvider } from './phone/provider';

declare global {
  /** The Android host sets these before the page's scripts run. */
  var QuiloSharedDemoConfig: unknown;
  var QuiloDemoStore: unknown;
  var QuiloDemoAccount: AccountMemory | null | undefined;
}

const alone = { storeKey: 'quiloMobileDemo-v1', accountKey: 'quiloMobileDemo-account' };
/** A shared centre's records come from its server, and never mix with the phone's own. */
const shared = { storeKey: 'quiloMobileSharedDemo-v1', accountKey: 'quiloMobileSharedDemo-account' };

function start(shipped: Unread) {
  const isShared = (globalThis.QuiloSharedDemoConfig ?? null) !== null;
  const settings = isShared ? shared : alone;
  const nativeStore = isShared ? null : (globalThis.QuiloDemoStore ?? null);
  if (nativeStore !== null) {
    const place = { methods: Storage.prototype, local: () => localStorage };
    installNativeStoreShim(nativeStore, settings.storeKey, place);
  }

  const { files } = deviceFiles('quilo-mobile-demo-files');
  const core = deviceCore(shipped, browserEnvironment(files), settings);
  const { provider, accounts } = phoneProvider(core, {
    get accountMemory() {
      return globalThis.QuiloDemoAccount ?? undefined;
    },
    announceFileScope: () => void window.dispatchEvent(new CustomEvent('quilo-file-scope')),
  });

  // Set before the sign-in below, whose listeners read this global at once.
  globalThis.OEAuth = provider;
  void accounts.resume();
  // Announces the state again, for scripts that begin to listen after this one.
  setTimeout(() => core.emit());
  return provider;
}

const shipped = loadDemoData();

export default shipped ? start(shipped) : unavailable;
