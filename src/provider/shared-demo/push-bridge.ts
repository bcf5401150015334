/** The Android host's side of push notifications. Its texts are JSON. */
export interface PushBridge {
  /** Whose messages this device may show; two empty texts for nobody's. */
  bind(uid: string, scope: string): void;
  /** `{enabled, allowed, token}` */
  status(): string;
  /** `{eventId, uid, scope}` of a tapped notification, once. */
  takeIntent(): string;
  enable(): void;
  disable(): void;
  /** Reads the permission and the token anew. */
  refresh(): void;
}

declare global {
  var QuiloAndroidPush: PushBridge | undefined;
}
