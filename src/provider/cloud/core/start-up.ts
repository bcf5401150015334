import type { FirebaseOptions } from 'firebase/app';
import { isRecord } from '../../../common/record';
import { bindBackend, httpAddress } from '../platform/backend';
import { type LocalBackend, localBackend } from '../platform/emulators';
import type { Cloud } from './cloud';
import { followSignIn } from './sign-in';

declare global {
  /** For a page whose hosting tells no configuration. */
  var OE_FIREBASE_CONFIG: Readonly<FirebaseOptions> | undefined;
}

const unreachable =
  'Hiện chưa kết nối được hệ thống đăng nhập. Vui lòng thử lại sau ít phút hoặc báo bộ phận học vụ.';
const unconfigured =
  'Chưa cấu hình Firebase cho tên miền này (thiếu Web app / init.json). Liên hệ quản trị — chưa phải hệ thống hoàn tất.';

/** Chooses the backend: a page on this machine never reaches the centre's real data. */
export async function startUp(cloud: Cloud): Promise<void> {
  try {
    await (cloud.isLocal ? startOnEmulators(cloud) : startHosted(cloud));
  } catch (error) {
    console.error('[OEAuth]', error);
    giveUp(cloud, 'offline', cloud.isLocal ? unreachable : 'Không tải được hệ thống đăng nhập.');
  }
}

function giveUp(cloud: Cloud, backendHint: string, error: string): void {
  cloud.state.set({ status: 'error', mode: 'offline', backendHint, error });
}

async function startHosted(cloud: Cloud): Promise<void> {
  const config = (await hostingConfig()) ?? globalThis.OE_FIREBASE_CONFIG;
  if (!config) return giveUp(cloud, 'missing-config', unconfigured);
  cloud.backend = await bindBackend(config);
  cloud.state.bind('firebase');
  followSignIn(cloud, cloud.backend);
}

async function hostingConfig(): Promise<FirebaseOptions | null> {
  try {
    const response = await fetch('/__/firebase/init.json', { cache: 'no-store' });
    const config: unknown = response.ok ? await response.json() : null;
    return isRecord(config) ? config : null;
  } catch {
    return null;
  }
}

async function startOnEmulators(cloud: Cloud): Promise<void> {
  const emulators = localBackend(globalThis.OE_ENROLL_EMU, globalThis.OE_PEOPLE_EMU);
  if (!(await answers(emulators)) || !emulators) {
    console.warn('[OEAuth]', 'No emulator answers at 127.0.0.1. Start it and load the seed data first.');
    return giveUp(cloud, 'offline', unreachable);
  }
  const { projectId } = emulators;
  const config = {
    apiKey: projectId,
    projectId,
    appId: projectId,
    authDomain: 'localhost',
    storageBucket: `${projectId}.appspot.com`,
  };
  cloud.backend = await bindBackend(config, emulators);
  cloud.state.bind('emulator');
  followSignIn(cloud, cloud.backend);
  cloud.state.set({ backendHint: 'emulator', error: '' });
}

/** Any answer will do, also one that another origin doesn't let this page read. */
async function answers(emulators: LocalBackend | null): Promise<boolean> {
  if (!emulators) return false;
  return fetch(httpAddress(emulators.auth), { mode: 'no-cors' }).then(
    () => true,
    () => false,
  );
}
