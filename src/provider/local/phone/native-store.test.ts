/*
 * Tests the shim that ties one key of the browser's local storage to a store kept by the host:
 * what it takes over at the start, when it refuses to start, and how later changes reach both
 * stores or neither. Browser and host are small fakes. `saved` lists in order what the host kept,
 * where null stands for no text.
 */
import { expect, test } from 'vitest';
import { browserStorage } from '../../../../test/fixtures/phone-provider';
import { installNativeStoreShim } from './native-store';

const key = 'store';

/**
 * `answer` is what `save` gives back, or throws if it is an error. Only for `true` does the fake
 * keep the value, so a refused one never shows in `saved`.
 */
function host(envelope: unknown) {
  const native = {
    saved: [] as unknown[],
    answer: true as unknown,
    read: () => envelope,
    save(value: unknown) {
      if (native.answer instanceof Error) throw native.answer;
      if (native.answer === true) native.saved.push(value);
      return native.answer;
    },
  };
  return native;
}

// Null or undefined from the host is a first run: it is given the browser's text, or null if there
// is none. An envelope decides by itself, even with a null value, which then removes the browser's
// text. Its version may be 1 or '1'.
test.each<[string, unknown, string | null, { local: string | null; saved: unknown[] }]>([
  ['first run keeps what the browser has', null, 'old', { local: 'old', saved: ['old'] }],
  ['first run with nothing', undefined, null, { local: null, saved: [null] }],
  ['the host wins', { version: 1, value: 'new' }, 'old', { local: 'new', saved: [] }],
  ['the host was cleared', { version: '1', value: null }, 'old', { local: null, saved: [] }],
])('start: %s', (_, envelope, kept, expected) => {
  const { local, place } = browserStorage(kept === null ? {} : { [key]: kept });
  const native = host(envelope);
  installNativeStoreShim(native, key, place);
  expect({ local: local.getItem(key), saved: native.saved }).toEqual(expected);
});

test('refuses to start from a store that it can not trust', () => {
  const unsupported = 'Unsupported native store envelope';
  const { place } = browserStorage();
  // Each row spoils one thing: a bridge without `save`, no local storage, a first save answered
  // with 1 in place of true, a wrong version, a value that is no text, fields that are only
  // inherited, and an envelope that is no object.
  const refusals: [unknown, typeof place, string][] = [
    [{ read: () => null }, place, 'QuiloDemoStore bridge is incomplete'],
    [host(null), { ...place, local: () => null }, 'localStorage is unavailable'],
    [{ ...host(null), save: () => 1 }, place, 'Native initialization was not committed'],
    [host({ version: 2, value: null }), place, unsupported],
    [host({ version: 1, value: 5 }), place, unsupported],
    [host(Object.create({ version: 1, value: 'x' })), place, unsupported],
    [host('text'), place, unsupported],
  ];
  for (const [native, where, cause] of refusals) {
    // Both storages share these methods, so a start that fails must leave them as they were.
    const before = place.methods.setItem;
    expect(() => installNativeStoreShim(native, key, where)).toThrow(
      expect.objectContaining({
        code: 'demo-storage-failed',
        message:
          'Không thể khôi phục dữ liệu demo đã lưu an toàn trên thiết bị. Vui lòng thử mở lại ứng dụng.',
        cause: expect.objectContaining({ message: cause }),
      }),
    );
    expect(place.methods.setItem).toBe(before);
  }
});

test('both stores change together, and only for this key of this storage', () => {
  const { local, session, place } = browserStorage({ other: 'x' });
  const native = host({ version: 1, value: 'one' });
  installNativeStoreShim(native, key, place);

  local.setItem(key, 'two');
  local.setItem('other', 'y');
  // The session storage runs through the same replaced methods, so the key alone isn't enough: the
  // shim must also tell which storage is called.
  session.setItem(key, 'mine');
  session.removeItem(key);
  session.clear();
  local.removeItem('other');
  expect([native.saved, local.getItem(key), local.getItem('other')]).toEqual([['two'], 'two', null]);

  // Removing a text that is already gone is not told to the host again, and neither is clearing an
  // empty storage: each pair of calls adds a single null.
  local.removeItem(key);
  local.removeItem(key);
  local.setItem(key, 'three');
  local.clear();
  local.clear();
  expect([native.saved, local.length]).toEqual([['two', null, 'three', null], 0]);
});

test('a change that the host does not keep is undone in the browser', () => {
  const { local, place, refused } = browserStorage({ other: 'x' });
  const native = host({ version: 1, value: 'one' });
  installNativeStoreShim(native, key, place);
  // Copies the whole storage, because undoing `clear` must bring back the other key too.
  const texts = () => Object.fromEntries(local.texts);
  const before = texts();
  const failure = { code: 'demo-storage-failed' };

  // Only `true` itself means kept, so 1 and 'true' are refusals just like false or an error.
  for (const answer of [false, 1, 'true', undefined, new Error('disk')]) {
    native.answer = answer;
    for (const change of [
      () => local.setItem(key, 'two'),
      () => local.removeItem(key),
      () => local.clear(),
    ]) {
      expect(change).toThrow(expect.objectContaining(failure));
      expect(texts()).toEqual(before);
    }
  }

  // Now the old text finds no room either. The host still answers with the last error of the loop,
  // so the change must be undone, and putting 'one' back fails too. The error then carries that
  // second failure along.
  refused.add('one');
  expect(() => local.setItem(key, 'two')).toThrow(
    expect.objectContaining({ ...failure, rollbackError: new Error('QuotaExceededError') }),
  );
});
