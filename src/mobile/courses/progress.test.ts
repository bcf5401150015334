/*
 * Checks the store of reading positions against a Map that stands for the browser's storage. Each
 * test builds its own device, so nothing carries over, and the clock is fixed at 5. The signed-in
 * identity and the storage can be changed after the store is made, which shows that both are
 * consulted at each call.
 */
import { expect, test } from 'vitest';
import { createStore, type NewPosition } from './progress';

/**
 * The identity's bar is encoded as %7C.
 */
const key = 'quilo-course-position-v1:gv-1%7Cgv';
const position: NewPosition = { programId: 'P01', sessionNo: 12, itemId: 'book', kind: 'pdf' };

function device() {
  const stored = new Map<string, string>();
  const who = { identity: 'gv-1|gv' };
  const storage = {
    getItem: (name: string) => stored.get(name) ?? null,
    setItem: (name: string, value: string) => void stored.set(name, value),
  };
  return {
    stored,
    who,
    storage,
    store: createStore(
      storage,
      () => who.identity,
      () => 5,
    ),
  };
}

// Numbers out of bounds are brought within them, and a digest in capitals is dropped, without
// refusing the row. The session is asked for as text although it is kept as a number.
test.each([
  [{}, { page: 1, seconds: 0, sha256: '', updatedAt: 5 }],
  [
    { page: 3.7, seconds: -4, sessionNo: '12' },
    { page: 3, seconds: 0, sessionNo: 12 },
  ],
  [
    { page: 60_000, seconds: 90_000 },
    { page: 50_000, seconds: 86_400 },
  ],
  [
    { page: Number.NaN, sha256: 'A'.repeat(64) },
    { page: 1, sha256: '' },
  ],
  [{ sha256: 'a'.repeat(64) }, { sha256: 'a'.repeat(64) }],
])('saves %o within bounds', (given, kept) => {
  const { store } = device();
  expect(store.save({ ...position, ...given })).toBe(true);
  expect(store.get('P01', '12', 'book')).toMatchObject(kept);
});

test.each([{ programId: 'P1' }, { sessionNo: 0 }, { sessionNo: 1.5 }, { itemId: '' }])(
  'refuses %o',
  (wrong) => {
    const { store, stored } = device();
    expect([store.save({ ...position, ...wrong }), stored.size]).toEqual([false, 0]);
  },
);

// Item 1 falls out at the 41st save. Saving item 7 again moves it to the front; were its old row
// kept as well, item 2 would be pushed out.
test('keeps the forty newest, each item once', () => {
  const { store } = device();
  for (let item = 1; item <= 41; item += 1) store.save({ ...position, itemId: `item ${item}` });
  store.save({ ...position, itemId: 'item 7', page: 9 });
  expect(store.all()).toHaveLength(40);
  expect(store.last()).toMatchObject({ itemId: 'item 7', page: 9 });
  expect([store.get('P01', 12, 'item 1'), store.all().at(-1)?.itemId]).toEqual([null, 'item 2']);
});

test('follows whoever is signed in, and keeps nothing for nobody', () => {
  const { store, stored, who } = device();
  store.save(position);
  who.identity = 'gv-2|gv';
  expect(store.all()).toEqual([]);
  who.identity = '';
  expect([store.save(position), store.last(), [...stored.keys()]]).toEqual([false, null, [key]]);
});

test('survives damaged rows, damaged text and a full storage', () => {
  const { store, stored, storage } = device();
  store.save(position);
  const good = store.last();
  // Only the last of the four rows is sound; the damaged ones must not take it with them.
  stored.set(key, JSON.stringify([null, { ...good, kind: 'video' }, { ...good, sessionNo: 0 }, good]));
  expect(store.all()).toEqual([good]);
  stored.set(key, '[{');
  expect(store.all()).toEqual([]);
  storage.setItem = () => {
    throw new Error('full');
  };
  expect(store.save(position)).toBe(false);
});
