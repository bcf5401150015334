/*
 * Checks the stores of reading and listening positions against an in-memory storage: how long a
 * row lives, which reader and document it belongs to, how many rows are kept, and what remains
 * without a usable storage. A store holds no rows between calls but reads the storage anew, so the
 * first test can make one store per call, each with its own clock, and have them share their rows.
 */
import { expect, test } from 'vitest';
import { memoryStorage } from '../../../../test/fixtures/memory-storage';
import { createAudioStore, createPageStore } from './memory';

const digest = (number: number) => number.toString(16).padStart(64, '0');
const [book, set, sound] = [digest(1), digest(2), digest(3)];
const day = 86_400_000;

test('a page is remembered for its reader and its very document, for ninety days', () => {
  const storage = memoryStorage();
  const at = (days: number, owner = 'an|hv|') => createPageStore(storage, owner, () => days * day);
  at(1).save(book, 4, 10, true);
  // Page 11 of 10 makes no valid row, so this save must leave page 4 in place.
  at(1).save(book, 11, 10);
  expect([at(90).get(book, 10), at(90).getMode(book, 10)]).toEqual([4, true]);
  expect(storage.getItem('quilo.material-pages.v1.an%7Chv%7C')).toBe(
    JSON.stringify([{ sha: book, page: 4, pages: 10, allPages: true, at: day }]),
  );
  // In turn: another page count, exactly ninety days after day 1, a clock that stands before the
  // saving, and another reader.
  const forgotten = [
    at(1).get(book, 11),
    at(91).get(book, 10),
    at(0).get(book, 10),
    at(1, 'binh|hv|').get(book, 10),
  ];
  expect(forgotten).toEqual([null, null, null, null]);
});

test('of 51 documents the one read longest ago is forgotten', () => {
  const store = createPageStore(memoryStorage(), 'an');
  for (let number = 1; number <= 51; number += 1) store.save(digest(number), 2, 3);
  expect([store.get(digest(1), 3), store.get(digest(2), 3)]).toEqual([null, 2]);
});

test('a position holds while its track keeps its place in the set', () => {
  const store = createAudioStore(memoryStorage(), 'an');
  store.save(set, 1, 'b', sound, 12.39);
  store.save(set, 1, 'b', sound, Number.NaN);
  expect(store.get(set, [{ id: 'a' }, { id: 'b' }])).toMatchObject({ index: 1, seconds: 12.3 });
  // Track `b` was saved at index 1, where this order has `a`.
  expect(store.get(set, [{ id: 'b' }, { id: 'a' }])).toBeNull();
  store.remove(set);
  expect(store.get(set, [{ id: 'a' }, { id: 'b' }])).toBeNull();
  store.saveGap('4');
  // No gap of 3 is offered, so the stored 4 stays.
  store.saveGap('3');
  expect(store.getGap()).toBe('4');
});

test.each([
  ['nobody signed in', memoryStorage(), ''],
  ['no storage', undefined, 'an'],
  ['a full storage with damaged text', { getItem: () => '[{', setItem: () => JSON.parse('') }, 'an'],
])('with %s, listening goes on without memory', (_, storage, owner) => {
  const store = createAudioStore(storage, owner);
  store.save(set, 0, 'a', sound, 1);
  store.saveGap('2');
  expect([store.get(set, [{ id: 'a' }]), store.getGap()]).toEqual([null, 'auto']);
});
