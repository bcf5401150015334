/*
 * Checks that the compiler knows the names of collections and fields, and that a core can run over
 * a `Store` other than the device's.
 */
import { expect, test } from 'vitest';
import { fixtureCore, memoryEnvironment } from '../../../../test/fixtures/local-provider';
import { offlineProvider } from '../provider';
import { Core } from './core';
import type { Change, Store } from './store';

// The type check does the real work here: each expected error fails it if the line below starts to
// compile. At run time the wrong names merely find nothing.
test('a misspelt collection or field does not compile', () => {
  const core = fixtureCore();
  // @ts-expect-error
  expect(core.rows('sesions')).toEqual([]);
  // @ts-expect-error
  expect(core.store.get('sessions', 's-past')?.stafUid).toBeUndefined();
  // @ts-expect-error
  expect(core.doc('grades', 'a-letter_demo-hv-a')?.scor).toBeUndefined();
  // @ts-expect-error
  core.write('classes', 'WAY-01', { capacty: 1 });
  // @ts-expect-error
  core.commit([{ collection: 'users', key: 'demo-gv', record: { score: 1 } }]);
});

test("a core runs over a server's own documents and leaves the device alone", async () => {
  const documents = fixtureCore('demo-admin');
  const committed: (readonly Change[])[] = [];
  const store: Store = {
    get: (collection, key) => documents.store.get(collection, key),
    entries: (collection) => documents.store.entries(collection),
    // Changes are recorded but not applied, so `documents` keeps its old records and can serve to
    // build the expected one.
    commit: (changes) => void committed.push(changes),
  };
  const environment = memoryEnvironment();
  const core = new Core(store, {}, environment, { accountKey: 'account' });
  core.state = documents.state;

  await offlineProvider(core).data.setClassCapacity('WAY-01', 9);
  const record = {
    ...documents.store.get('classes', 'WAY-01'),
    id: 'WAY-01',
    capacity: 9,
    updatedAtMs: environment.clock,
  };
  // The core merges before it commits, so the store receives the whole record with a new
  // `updatedAtMs`, not just the patch.
  expect(committed).toEqual([[{ collection: 'classes', key: 'WAY-01', record }]]);
  expect(environment.texts.size).toBe(0);
});
