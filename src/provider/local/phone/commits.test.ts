/*
 * Tests the count of kept changes through a whole provider: a kept change raises it, closes the
 * open files and tells the page, while a change that finds no room does none of this. It also
 * tests which stored counts are taken over at the start.
 */
import { expect, test } from 'vitest';
import { memoryEnvironment } from '../../../../test/fixtures/local-provider';
import { phoneCentre, phoneOf } from '../../../../test/fixtures/phone-provider';

test('every kept change counts, closes the open files and is told', async () => {
  const { core, data, provider, environment, fileScopes } = await phoneOf('demo-admin');
  await data.openMaterial({ id: 'm-greetings' });
  const epoch = provider.fileContextEpoch?.();
  await data.updatePerson('pe-dung', { name: 'Vũ Thị Dung' });
  expect([provider.fileDataRevision?.(), fileScopes.told, environment.blobUrls.size]).toEqual([1, 1, 0]);
  // The epoch stays: a change of the records raises the revision only.
  expect([provider.fileContextEpoch?.(), core.openFiles.size]).toEqual([epoch, 0]);

  await data.openMaterial({ id: 'm-greetings' });
  environment.full = true;
  const kept = core.store.text();
  await expect(data.updatePerson('pe-dung', { name: 'Khác' })).rejects.toMatchObject({
    code: 'demo-storage-failed',
  });
  expect([provider.fileDataRevision?.(), fileScopes.told, environment.blobUrls.size]).toEqual([1, 1, 1]);
  expect(core.store.text()).toBe(kept);
  // A second provider over the same environment is the app opened again, and finds the stored 1.
  expect(phoneCentre(environment).provider.fileDataRevision?.()).toBe(1);
});

// Only a whole number from 0 up is taken over. The text '7' is not converted, so it starts at 0 as
// a missing count does.
test.each([
  [7, 7],
  [-1, 0],
  [1.5, 0],
  ['7', 0],
  [undefined, 0],
])('a kept count of %s is %s', (kept, count) => {
  const environment = memoryEnvironment();
  const text = JSON.stringify({ schemaVersion: 2, collections: {}, fileRevision: kept });
  environment.texts.set('store', text);
  expect(phoneCentre(environment).provider.fileDataRevision?.()).toBe(count);
});
