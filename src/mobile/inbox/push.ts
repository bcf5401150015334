/** Links the device's Android notifications to whoever is signed in. */
import { fields, type Unread } from '../../common/record';
import { inboxScope } from '../../provider/shared-demo/protocol';
import { identityKey, isSignedIn, signedUser } from './identity';
import { tell } from './requests';

const renewAfterMs = 86_400_000;
/** Time for the host to ask for the permission and get a token. */
const enablingMs = 1000;

/** What the bridge answers, as JSON; nothing where it can't be read. */
export function fromBridge(member: 'status' | 'takeIntent'): Unread {
  try {
    return fields(JSON.parse(globalThis.QuiloAndroidPush?.[member]() ?? '{}'));
  } catch {
    return {};
  }
}

export class Push {
  busy = false;
  /** Stands in place of the usual line. */
  private message = '';
  private registered: { readonly identity: string; readonly token: unknown; readonly at: number } | undefined;

  constructor(private readonly paint: () => void) {}

  get line(): string {
    if (this.message) return this.message;
    const { enabled, allowed } = fromBridge('status');
    if (!enabled || !allowed) return 'Nhận cập nhật học tập khi app ở nền.';
    return signedUser()?.role === 'ph'
      ? 'Đang bật thông báo Android cho con đang chọn.'
      : 'Đang bật thông báo Android.';
  }

  forgetRegistration(): void {
    this.registered = undefined;
  }

  async synchronise({ force = false } = {}): Promise<void> {
    const bridge = globalThis.QuiloAndroidPush;
    const user = signedUser();
    if (!bridge || this.busy) return;
    if (!user || !isSignedIn()) return bridge.bind('', '');
    bridge.bind(user.uid, inboxScope(user));
    const { enabled, allowed, token } = fromBridge('status');
    if (!enabled || !allowed || !token) return this.paint();

    const identity = identityKey();
    const last = this.registered;
    if (!force && last?.identity === identity && last.token === token && Date.now() - last.at < renewAfterMs)
      return;
    this.busy = true;
    this.paint();
    const isRegistered = await tell('/push-device', { token, enabled: true }).then(
      () => true,
      () => false,
    );
    this.busy = false;
    // A child that was chosen meanwhile found this busy, and would go on getting the other child's messages.
    if (identity !== identityKey()) return this.synchronise();
    if (isRegistered) this.registered = { identity, token, at: Date.now() };
    this.message = isRegistered ? '' : 'Chưa kết nối nhận Android. Mở lại thông báo để thử lại.';
    this.paint();
  }

  async toggle(): Promise<void> {
    const { enabled, token } = fromBridge('status');
    if (enabled) {
      globalThis.QuiloAndroidPush?.disable();
      this.forgetRegistration();
      this.message = 'Đã tắt nhận thông báo trên thiết bị này.';
      this.paint();
      return withdraw(token);
    }
    this.message = '';
    globalThis.QuiloAndroidPush?.enable();
    setTimeout(() => this.synchronise({ force: true }).then(this.paint), enablingMs);
  }

  async beforeSignOut(): Promise<void> {
    const { token } = fromBridge('status');
    globalThis.QuiloAndroidPush?.disable();
    globalThis.QuiloAndroidPush?.bind('', '');
    if (signedUser()) await withdraw(token);
  }
}

/** The device has stopped showing them already, so a failure here harms nobody. */
async function withdraw(token: unknown): Promise<void> {
  if (token) await tell('/push-device', { token, enabled: false }).catch(() => {});
}
