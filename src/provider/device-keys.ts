/** Where the portal's offline provider keeps its changed records and the account that is signed in. */
export const portalKeys = { storeKey: 'quiloAndroidDemo-v1', accountKey: 'quiloAndroidDemo-account' };

/** The cloud's client keeps its sign-in under a key that begins so. */
const cloudAccount = 'firebase:authUser:';

/** Whether the portal's provider will find an account or records of its own under one of a device's keys. */
export function isKnownDevice(keys: readonly string[]): boolean {
  return keys.some((key) =>
    EDITION === 'production' ? key.startsWith(cloudAccount) : Object.values(portalKeys).includes(key),
  );
}
