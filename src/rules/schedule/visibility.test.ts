/*
 * Checks which sessions a user sees, how they are filtered, which fields are held back and when
 * cached classes must be read again. The tests on lists share sessions that include an empty row
 * and one without class, teacher or room. The cache tests compare keys made of role and id.
 */
import { expect, test } from 'vitest';
import {
  classIdsKey,
  filterSessions,
  mapPublicSession,
  sessionClassesStale,
  sessionClassKey,
  sessionsAllowed,
  staffUidsOf,
} from './visibility';

const sessions = [
  { id: 'a', classId: 'K1', staffUid: 'u1', room: 'P1' },
  { id: 'b', classId: 'K2', staffUid: 'u2', room: 'P1' },
  null,
  { id: 'c', classId: '', staffUid: '', room: '' },
  { id: 'd', classId: 'K3', staffUid: 'u1', room: 'P2' },
];
const ids = (rows: readonly { id: string }[]) => rows.map(({ id }) => id).join('');

// The own uid adds to the classes: K2 gives `b`, and `u1` adds `a` and `d`. For nobody, the empty
// values must not match the empty fields of `c`.
test.each([
  ['a learner', ['K1', 'K2'], undefined, 'ab'],
  ['a teacher who also substitutes', ['K2'], 'u1', 'abd'],
  ['a teacher without a class', [], 'u1', 'ad'],
  ['nobody', ['', null], '', ''],
])('%s sees', (_, classIds, ownUid, expected) => {
  expect(ids(sessionsAllowed(sessions, classIds, ownUid))).toBe(expected);
});

// An empty filter value sets no limit, and the case of a class id counts.
test.each([
  [{}, 'abcd'],
  [{ room: 'P1' }, 'ab'],
  [{ room: 'P1', staffUid: 'u2', classId: '' }, 'b'],
  [{ classId: 'k1' }, ''],
])('the filter %j keeps %j', (filter, expected) => {
  expect(ids(filterSessions(sessions, filter))).toBe(expected);
});

test('the private part stays behind, and the stored session keeps it', () => {
  const stored = { id: 'a', history: [], byUid: 'u9', cancelReason: 'x' };
  // Even `admin` gets the session without these fields.
  expect(mapPublicSession('admin', stored)).toEqual({ id: 'a' });
  expect(stored).toHaveProperty('history');
  expect(mapPublicSession('admin', undefined)).toEqual({});
});

test('the cached classes belong to the selected child or to the user', () => {
  expect([sessionClassKey('ph', 'p1', 'c1'), sessionClassKey('gv', 'g1', 'c1')]).toEqual(['ph:c1', 'gv:g1']);
  // The `code` goes before the `id`, and sorting without duplicates makes the key independent of
  // the order of the rows.
  expect(classIdsKey([{ code: 'K2' }, { id: 'K1' }, {}, { code: 'K2', id: 'x' }])).toBe('K1\nK2');
});

test('the cached classes are read again', () => {
  const keys: [string, string] = ['gv:g1', 'gv:g1'];
  // An empty list is a usable cached result, unlike `null`. A class key that was unknown before
  // also calls for a new read.
  expect({
    none: sessionClassesStale(null, ...keys),
    sameUser: sessionClassesStale([], ...keys),
    otherUser: sessionClassesStale([], 'gv:g1', 'gv:g2'),
    sameClasses: sessionClassesStale([], ...keys, 'K1', 'K1'),
    firstClass: sessionClassesStale([], ...keys, undefined, 'K1'),
  }).toEqual({ none: true, sameUser: false, otherUser: true, sameClasses: false, firstClass: true });
});

test('each teacher is named once', () => {
  // The empty uid of `c` names nobody and is left out.
  expect(staffUidsOf(sessions)).toEqual(['u1', 'u2']);
});
