/*
 * Checks the core over a memory environment whose `texts` plays the device's storage: which
 * records it starts from, how writes persist or fail, and what reads add or protect. Building a
 * second core on the same environment acts as a reload of the page.
 */
import { describe, expect, test } from 'vitest';
import {
  demoData,
  fixtureCore,
  fixtureNow,
  memoryEnvironment,
} from '../../../../test/fixtures/local-provider';
import { deviceCore } from './device-core';

const kept = (schemaVersion: number, collections: object) => JSON.stringify({ schemaVersion, collections });

// Kept text is used only if it parses, has this schema version and holds collections; otherwise
// the shipped records return. Usable text is taken as it stands, so missing classes stay missing,
// and entries that are no records are dropped one by one.
describe('the records at the start', () => {
  test.each([
    ['an older edition', kept(1, { classes: { old: {} } }), ['WAY-01', 'KID-01']],
    ['text that is no JSON', '{', ['WAY-01', 'KID-01']],
    ['no collections', '{"schemaVersion":2}', ['WAY-01', 'KID-01']],
    ['this edition', kept(2, { classes: { mine: {} } }), ['mine']],
    [
      'entries that are no records',
      kept(2, { classes: { a: null, b: 7, c: [], mine: {} }, users: null }),
      ['mine'],
    ],
    ['this edition without classes', kept(2, { users: {} }), []],
  ])('the device keeps %s', (_, text, classes) => {
    const environment = memoryEnvironment();
    environment.texts.set('store', text);
    expect(
      fixtureCore('', environment)
        .rows('classes')
        .map((row) => row.id),
    ).toEqual(classes);
  });

  test('a change survives a reload, and the first one stores the shipped records too', () => {
    const environment = memoryEnvironment();
    fixtureCore('', environment).write('classes', 'WAY-01', { room: 'Sân' });
    // This core shares only the environment with the first, so the new room can reach it only
    // through the kept text.
    const core = fixtureCore('', environment);
    expect(core.doc('classes', 'WAY-01')).toMatchObject({
      room: 'Sân',
      code: 'WAY-01',
      updatedAtMs: fixtureNow,
    });
    expect(core.rows('users')).toHaveLength(7);
  });
});

test('a full device loses nothing and gains nothing', () => {
  const environment = memoryEnvironment();
  const core = fixtureCore('', environment);
  const before = core.store.text();
  environment.full = true;
  const refused = expect.objectContaining({ code: 'demo-storage-failed', cause: expect.any(Error) });
  expect(() => core.write('classes', 'WAY-01', { room: 'Sân' })).toThrow(refused);
  // A record that did not exist before is tried as well: after the failure it must read as null,
  // not linger in memory.
  expect(() => core.write('aggSessions', 'x', {})).toThrow(refused);
  expect([core.doc('aggSessions', 'x'), core.doc('classes', 'WAY-01')?.room]).toEqual([null, undefined]);
  environment.full = false;
  // A later write that succeeds would carry the refused patch to the device if memory still held
  // it, so `WAY-01` is compared with its earlier state.
  core.write('classes', 'KID-01', {});
  expect(JSON.parse(core.store.text()).collections.classes['WAY-01']).toEqual(
    JSON.parse(before).collections.classes['WAY-01'],
  );
});

test('records whose keys every object knows are records like any other', () => {
  const core = fixtureCore();
  expect([
    core.doc('users', 'constructor'),
    core.doc('users', '__proto__'),
    core.doc('users', 'toString'),
  ]).toEqual([null, null, null]);
  core.write('users', '__proto__', { name: 'Ẩn' });
  expect(core.doc('users', '__proto__')).toMatchObject({ uid: '__proto__', name: 'Ẩn' });
  // The write under `__proto__` must become an ordinary entry; had it reached the shared
  // prototype, every plain object would now have a `name`.
  expect(Reflect.get({}, 'name')).toBeUndefined();
});

test('older records get the fields that lists are read by', () => {
  // '8:30' gives 8 * 60 + 30 = 510 and '09:05' gives 545, while '24:00' and '08:75' are out of
  // range and add nothing. A finite `startMin` is kept, even 0, and so is an existing
  // `createdAtMs`; otherwise 7 seconds become 7000.
  const data = {
    schemaVersion: 2,
    collections: {
      sessions: {
        a: { start: '8:30', end: '24:00' },
        b: { startTime: '08:75', end: '09:05', startMin: 'x' },
        c: { start: '10:00', startMin: 0, createdAt: { seconds: 7 } },
        d: { createdAt: { seconds: 7 }, createdAtMs: 5 },
      },
    },
  };
  const core = deviceCore(data, memoryEnvironment(), { storeKey: 'store', accountKey: 'account' });
  expect(core.rows('sessions')).toEqual([
    { id: 'a', start: '8:30', end: '24:00', startMin: 510 },
    { id: 'b', startTime: '08:75', end: '09:05', startMin: 'x', endMin: 545 },
    { id: 'c', start: '10:00', startMin: 0, createdAt: { seconds: 7 }, createdAtMs: 7000 },
    { id: 'd', createdAt: { seconds: 7 }, createdAtMs: 5 },
  ]);
  // Only `rows` adds these derived fields; `doc` answers the record without them.
  expect(core.doc('sessions', 'c')).not.toHaveProperty('createdAtMs');
});

test('what is handed out is a copy', () => {
  const core = fixtureCore();
  const shipped = demoData();
  // Both the row and its nested teacher list are changed, because a shallow copy would still share
  // the list with the store.
  for (const row of [core.doc('classes', 'WAY-01'), ...core.rows('classes')]) {
    Object.assign(row ?? {}, { code: 'x' });
    Reflect.set(Object(row?.staffUids), 0, 'x');
  }
  expect(JSON.parse(core.store.text()).collections).toEqual(JSON.parse(JSON.stringify(shipped.collections)));
});

test('new ids hold the time', () => {
  // The middle part is the clock in base 36. Each of the five last characters is a random number
  // from 0 to 35 in the same base, so 0.5 would give 18, written `i`.
  expect(fixtureCore().id('session')).toMatch(new RegExp(`^session-${fixtureNow.toString(36)}-[0-9a-z]{5}$`));
});
