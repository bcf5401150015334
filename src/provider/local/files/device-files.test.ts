/*
 * Stubs `indexedDB` with a connection whose `transaction` throws at once, to show that reading and
 * writing both turn the exception into a Vietnamese message, and that reading keeps it as `cause`.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { deviceFiles } from './device-files';

test('a database that is closing fails in words that can be shown', async () => {
  const cause = new DOMException('The database connection is closing.', 'InvalidStateError');
  const connection = {
    transaction() {
      throw cause;
    },
    close() {},
  };
  vi.stubGlobal('indexedDB', {
    open() {
      const request = { result: connection, onsuccess() {} };
      // Waits until `open` has returned, because the caller puts its own `onsuccess` on the
      // request after that.
      queueMicrotask(() => request.onsuccess());
      return request;
    },
  });
  onTestFinished(() => void vi.unstubAllGlobals());

  const { files } = deviceFiles('files');
  await expect(files.read('a')).rejects.toMatchObject({ message: 'Không đọc được tệp demo.', cause });
  await expect(files.write('a', new Blob())).rejects.toThrow(
    'Không lưu được tệp demo. Kiểm tra dung lượng thiết bị.',
  );
});
