/** The page's one script. Each step waits for the one before, and nothing of the shell runs until the provider is read-only. */
import { fields, type Unread } from '../../common/record';
import { text } from '../../common/text';
import { logo } from '../../mobile/ui/brand';
import { html } from '../../mobile/ui/html';
import { isLocalHost } from '../../provider/cloud/platform/emulators';
import type { Installation } from '../../provider/read-only/install';
import { cloudProject, localAppHost } from '../../settings';
import { productionPath, validateConfig, validateLoadOrder, validateSettings } from './configuration';
import { fetchJson, loadScript, recordLoadFailures } from './loading';
import { shellOrder } from './shell-order';

/**
 * `status` goes from `loading` over `provider-ready` to `ready`, and `fail` can turn it to `error`
 * at any step. `authStatus`, `role` and `signedIn` move apart from it, with the provider's
 * subscription.
 */
interface Boot {
  status: 'loading' | 'provider-ready' | 'ready' | 'error';
  readonly policy: 'read-only';
  providerReady: boolean;
  authStatus: string;
  readonly firebaseProject: string;
  capabilities: Installation['capabilities'];
  keyReferenceProof: unknown;
  error: string;
  role?: string;
  signedIn?: boolean;
}

declare global {
  /** For those who watch the page from outside. Nothing in it reads these back. */
  var QuiloOperationalBoot: Boot | undefined;
  var QuiloOperationalSettings: Unread | undefined;
  var QuiloOperational: Installation | undefined;
}

const boot: Boot = {
  status: 'loading',
  policy: 'read-only',
  providerReady: false,
  authStatus: 'loading',
  firebaseProject: cloudProject,
  capabilities: { materialReferenceKeyReady: false },
  keyReferenceProof: null,
  error: '',
};
globalThis.QuiloOperationalBoot = boot;
// Must come before `start`, or a script that fails early would be missing from the list that the
// sign-in screen shows.
recordLoadFailures();
// A throw in any awaited step ends here, `checkAddress` included, since `start` is async. A thrown
// value without a message is turned into text itself.
start().catch((error: unknown) => fail(text(fields(error).message ?? error)));

async function start(): Promise<void> {
  checkAddress();
  globalThis.OE_FIREBASE_CONFIG = validateConfig(await fetchJson('./firebase-config.json'));
  // One script at a time, in the order of the list, whose last entry is known to be `auth.js`. An
  // entry `main.js` is loaded as `production/main.js`. The Firebase configuration is already in
  // its global when the first one runs.
  for (const entry of validateLoadOrder(await fetchJson('./production-load-order.json'))) {
    await loadScript(productionPath(entry));
  }
  await installProvider(await readSettings());
  await loadMobileShell();
}

/**
 * Runs before anything is fetched, so a refused address loads no script.
 */
function checkAddress(): void {
  const query = new URLSearchParams(location.search);
  if (query.has('qaMock') || query.has('qaLoadError')) {
    throw new Error('Tham số kiểm thử chỉ dùng trong bản QA, không dùng trong gói phát hành.');
  }
  if (isLocalHost(location.hostname.toLowerCase())) {
    throw new Error(
      `Tên miền này kích hoạt nhánh Firebase Emulator. Mở cổng vận hành bằng ${localAppHost} hoặc origin đã cấu hình.`,
    );
  }
}

async function readSettings(): Promise<Unread> {
  const settings = validateSettings(await fetchJson('./operational-settings.json'));
  globalThis.QuiloOperationalSettings = settings;
  // Holds only until `installProvider` puts the installation's own capabilities in its place.
  boot.capabilities = Object.freeze({
    materialReferenceKeyReady: fields(settings.capabilities).materialReferenceKeyReady === true,
  });
  boot.keyReferenceProof = settings.keyReferenceProof ?? null;
  return settings;
}

/**
 * Needs the production scripts to have run, for they must have left `OEAuth` behind. The
 * provider's script is loaded only if its `install` isn't there yet.
 */
async function installProvider({ capabilities }: Unread): Promise<void> {
  const auth = globalThis.OEAuth;
  if (!auth?.data || typeof auth.subscribe !== 'function') {
    throw new Error('Không khởi tạo được OEAuth production. Kiểm tra lỗi tải SDK và cấu hình Firebase.');
  }
  if (typeof globalThis.QuiloOperationalProvider?.install !== 'function')
    await loadScript('operational-provider.js');
  const installation = globalThis.QuiloOperationalProvider?.install(auth, { capabilities, permanent: true });
  // Also catches a provider that is still absent after loading: the optional call then gives
  // undefined, whose mode doesn't match. The throw comes before the global is set and before any
  // shell script loads.
  if (installation?.mode !== 'read-only') throw new Error('Provider không xác nhận chính sách chỉ đọc.');
  globalThis.QuiloOperational = installation;
  boot.capabilities = installation.capabilities;
  boot.providerReady = true;
  boot.status = 'provider-ready';
  // From here on each change of sign-in is copied to the boot record; without a user the role
  // becomes empty again.
  auth.subscribe(({ status, user }) => {
    boot.authStatus = status || 'unknown';
    boot.role = user?.role ?? '';
    boot.signedIn = status === 'signed';
  });
}

async function loadMobileShell(): Promise<void> {
  // Waiting inside the loop keeps the order, and a script that fails stops those after it. `ready`
  // is therefore set only when all have loaded.
  for (const name of shellOrder) await loadScript(`${name}.js`);
  boot.status = 'ready';
  Object.assign(document.documentElement.dataset, { operationalReady: 'true', readOnly: 'true' });
}

/**
 * Withdraws `providerReady` even when the provider was installed and a later step failed. On a
 * page without `#app` the boot record alone tells of the error.
 */
function fail(message: string): void {
  boot.status = 'error';
  boot.providerReady = false;
  boot.error = message || 'Không thể khởi động cổng vận hành.';
  const app = document.getElementById('app');
  if (!app) return;
  app.innerHTML = html`<main class="operational-boot-error"><section class="card" role="alert">
    ${logo}
    <h1>Chưa mở được cổng vận hành</h1>
    <p class="error">${boot.error}</p>
    <p class="muted">Kiểm tra các tệp đã đồng bộ, kết nối mạng và cấu hình Firebase của trung tâm, rồi thử lại.</p>
    <button type="button" id="operational-retry" class="btn full">Thử lại</button>
  </section></main>`.toString();
  app.querySelector('#operational-retry')?.addEventListener('click', () => location.reload());
}
