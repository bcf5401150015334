import type { Environment } from '../core/environment';

const STORE = 'files';

interface DeviceFiles {
  readonly files: Environment['files'];
  /** Deletes the database with all its files. */
  clear(): Promise<void>;
}

/** The files that were saved on this device, in an IndexedDB database under their storage paths. */
export function deviceFiles(database: string): DeviceFiles {
  const failedWrite = 'Không lưu được tệp demo. Kiểm tra dung lượng thiết bị.';
  return {
    files: {
      async read(path) {
        const request = await inStore(
          database,
          'readonly',
          (store) => store.get(path),
          'Không đọc được tệp demo.',
        );
        return request.result instanceof Blob ? request.result : undefined;
      },
      async write(path, bytes) {
        await inStore(database, 'readwrite', (store) => store.put(bytes, path), failedWrite);
      },
      async remove(path) {
        await inStore(database, 'readwrite', (store) => store.delete(path), failedWrite);
      },
    },
    clear: () =>
      new Promise((resolve) => {
        const request = indexedDB.deleteDatabase(database);
        // A second page may hold the database open; the browser then deletes it when that page closes.
        for (const event of ['success', 'error', 'blocked']) request.addEventListener(event, () => resolve());
      }),
  };
}

/** Each operation has its own connection, so that none stands in the way of a deletion. */
async function inStore<T>(
  database: string,
  mode: IDBTransactionMode,
  act: (store: IDBObjectStore) => IDBRequest<T>,
  failure: string,
): Promise<IDBRequest<T>> {
  const connection = await demoDb(database);
  try {
    return await new Promise((resolve, reject) => {
      const transaction = connection.transaction(STORE, mode);
      const request = act(transaction.objectStore(STORE));
      transaction.oncomplete = () => resolve(request);
      transaction.onabort = () => reject(transaction.error);
    });
  } catch (cause) {
    // Also for a connection that the browser is closing: that throws at once, in the browser's own language.
    throw new Error(failure, { cause });
  } finally {
    connection.close();
  }
}

function demoDb(database: string): Promise<IDBDatabase> {
  return new Promise((resolve, reject) => {
    const fail = (cause: unknown) =>
      reject(new Error('Không mở được kho tệp demo trên thiết bị.', { cause }));
    try {
      const request = indexedDB.open(database, 1);
      request.onupgradeneeded = () => request.result.createObjectStore(STORE);
      request.onsuccess = () => resolve(request.result);
      request.onerror = () => fail(request.error);
    } catch (error) {
      fail(error);
    }
  });
}
