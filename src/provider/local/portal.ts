/*
 * Starts the offline provider in a web page and exports it, or exports unavailable when there is
 * no demo data. start builds the file store, the core and the provider in that order, since each
 * needs the one before. It then publishes the globals, signs the remembered account in and builds
 * the role picker.
 */
import type { Unread } from '../../common/record';
import { portalKeys as settings } from '../device-keys';
import { rememberedAccount } from './accounts/accounts';
import { rolePicker } from './accounts/role-picker';
import { keepChangeLog } from './centre/change-log';
import { browserEnvironment, loadDemoData, unavailable } from './core/browser';
import { deviceCore } from './core/device-core';
import { deviceFiles } from './files/device-files';
import { offlineProvider } from './provider';

declare global {
  /** For the host of the page. */
  var QuiloDemo: { showPicker(): void; reset(): Promise<void> } | undefined;
}

function start(shipped: Unread) {
  const store = deviceFiles('quilo-android-demo-files');
  const core = deviceCore(shipped, browserEnvironment(store.files), settings);
  const provider = offlineProvider(core);
  keepChangeLog(core);

  const reset = async () => {
    for (const key of Object.values(settings)) core.environment.device.remove(key);
    await store.clear();
    // Comes last, because leaving the page could cut the clearing of the files short.
    location.reload();
  };
  // Passed as a function, so the global is looked up when it is needed and may be set after this.
  const picker = rolePicker(core, { navigation: () => globalThis.QuiloNavigation, reset });

  // Set before the sign-in below, whose listeners read this global at once.
  globalThis.OEAuth = provider;
  globalThis.QuiloDemo = { showPicker: picker.show, reset };

  const account = rememberedAccount(core);
  if (account) provider.signIn(account.email, account.password).catch(() => {});

  // After DOMContentLoaded has fired a listener for it would never run, so the picker is then
  // built at once.
  if (document.readyState === 'loading') {
    document.addEventListener('DOMContentLoaded', () => picker.build(), { once: true });
  } else {
    picker.build();
  }
  // Announces the state again, for scripts that begin to listen after this one.
  setTimeout(() => core.emit());
  return provider;
}

const shipped = loadDemoData();

export default shipped ? start(shipped) : unavailable;
