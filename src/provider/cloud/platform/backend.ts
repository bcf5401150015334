import type { FirebaseOptions } from 'firebase/app';
import type { Address, LocalBackend } from './emulators';
import { loadLibrary } from './load';

export const region = 'asia-southeast1';

/** Left alone, the client tries a file for ten minutes before it says that there is no network. */
const storagePatienceMs = 30_000;

export const httpAddress = ({ host, port }: Address) => `http://${host}:${port}`;

/** Loads the client and binds it to a project, or to its emulators. */
export async function bindBackend(config: FirebaseOptions, emulators?: LocalBackend) {
  const library = await loadLibrary();
  const { apps, auth, firestore, storage } = library;
  const app = apps.initializeApp(config);
  // Not `getAuth`: on phones that fetches a foreign script, for kinds of sign-in that the centre doesn't use.
  const accounts = auth.initializeAuth(app, { persistence: auth.browserLocalPersistence });
  const store = firestore.initializeFirestore(app, {
    ignoreUndefinedProperties: true,
    // The cache outlives a sign-out, so it keeps nothing that is no longer being read.
    localCache: firestore.memoryLocalCache({ garbageCollector: firestore.memoryEagerGarbageCollector() }),
  });
  const bucket = storage.getStorage(app);
  bucket.maxUploadRetryTime = storagePatienceMs;
  bucket.maxOperationRetryTime = storagePatienceMs;

  if (emulators) {
    auth.connectAuthEmulator(accounts, httpAddress(emulators.auth), { disableWarnings: true });
    firestore.connectFirestoreEmulator(store, emulators.firestore.host, emulators.firestore.port);
    if (emulators.storage)
      storage.connectStorageEmulator(bucket, emulators.storage.host, emulators.storage.port);
  }
  return {
    library,
    app,
    accounts,
    store,
    bucket,
    storageBlocked: emulators?.storage === null,
  };
}

export type Backend = Awaited<ReturnType<typeof bindBackend>>;
