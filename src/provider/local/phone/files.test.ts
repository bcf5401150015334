/*
 * Tests how opening a file is given up or goes stale, and where the bytes come from. The tests
 * change the signal, the record or the signed-in user between two steps and expect the error that
 * belongs to that cause.
 */
import { expect, test, vi } from 'vitest';
import { phoneOf } from '../../../../test/fixtures/phone-provider';

const aborted = { name: 'AbortError', message: 'Đã hủy mở học liệu.' };
/**
 * This and the next share their code. Only the message tells a changed right or record from a
 * caller whose `still` answers false.
 */
const stale = { code: 'stale', message: 'Quyền hoặc nội dung đã thay đổi — mở lại tệp.' };
const context = { code: 'stale', message: 'Ngữ cảnh mở tệp đã thay đổi.' };

test('an open that is given up reads nothing more', async () => {
  const { data, environment } = await phoneOf('demo-gv');
  const fetchFile = vi.spyOn(environment, 'fetchFile');
  const open = (signal: AbortSignal) => data.openMaterial({ id: 'm-greetings', signal });
  await expect(open(AbortSignal.abort())).rejects.toMatchObject(aborted);
  expect(fetchFile).not.toHaveBeenCalled();

  const controller = new AbortController();
  // The abort falls in the middle of the read, so the read itself rejects with the platform's
  // error. The expectation below shows that the app's own message takes its place.
  fetchFile.mockImplementationOnce(async (_, signal) => {
    controller.abort();
    signal?.throwIfAborted();
    return new Blob();
  });
  await expect(open(controller.signal)).rejects.toMatchObject(aborted);
  expect(environment.blobUrls.size).toBe(0);
});

test('an open file is confirmed until the user or its record changes', async () => {
  const { core, data, provider, signIn } = await phoneOf('demo-gv');
  const open = async () => {
    const opened = await data.openMaterial({ id: 'm-greetings' });
    return opened.mode === 'file' ? opened : undefined;
  };
  const file = await open();
  expect(await file?.revalidate?.()).toBe(true);
  await expect(file?.revalidate?.(AbortSignal.abort())).rejects.toMatchObject(aborted);
  await expect(file?.revalidate?.(null, () => false)).rejects.toMatchObject(context);

  const sync = provider.demoSync;
  // The refresh changes the record while the check is running, so the first pass still succeeds
  // and only the pass after the refresh can notice it.
  if (sync) sync.refreshFileScope = async () => void core.write('materials', 'm-greetings', { title: 'Mới' });
  await expect(file?.revalidate?.()).rejects.toMatchObject(stale);
  const again = await open();
  // The same user signs in again, and that is enough: an open file belongs to one sign-in, not to
  // a uid.
  await signIn('demo-gv');
  await expect(again?.revalidate?.()).rejects.toMatchObject(stale);
});

test('a shared centre’s reader takes the place of the device’s files', async () => {
  const { core, data, provider } = await phoneOf('demo-gv');
  // The file is marked as local, but the test puts no bytes on the device, so the text can only
  // come from the reader.
  core.write('demoFiles', 'remote/a', { local: true, mime: 'text/plain', name: 'a.txt' });
  core.write('materials', 'm-greetings', { storagePath: 'remote/a' });
  const reader = vi.fn(async () => new Blob(['từ xa']));
  provider.demoSync?.remoteFile(reader);
  const { signal } = new AbortController();
  // The five characters of 'từ xa' make 7 bytes, because 'ừ' takes 3 in UTF-8.
  expect(await data.openMaterial({ id: 'm-greetings', signal })).toMatchObject({
    fileName: 'a.txt',
    fileSize: 7,
  });
  expect(reader).toHaveBeenCalledWith('remote/a', signal);
  expect(await data.readStorageText('remote/a')).toBe('từ xa');
});
