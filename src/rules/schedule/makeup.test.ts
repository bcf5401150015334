/*
 * Covers how a make-up session is told apart from a regular one: in its record ids, in the search
 * from the cancelled session, and in its label. It also tests reading one content number out of
 * several records.
 */
import { expect, test } from 'vitest';
import { attIdFor, contentNoFromRecords, l11Label, liveMakeupOf, logIdFor } from './makeup';

const makeup = { id: 'mk9', makeupOf: 's1', status: 'scheduled' };

// The suffix needs both makeupOf and an id; without either the regular ids are used.
test.each([
  ['a make-up', makeup, ['K1_3_mmk9', 'K1_3_mmk9_u1']],
  ['a regular session', { id: 's2', makeupOf: '' }, ['K1_3', 'K1_3_u1']],
  ['a make-up without an id', { makeupOf: 's1' }, ['K1_3', 'K1_3_u1']],
  ['no session', undefined, ['K1_3', 'K1_3_u1']],
])('record ids of %s', (_, session, ids) => {
  // The number passes through Number, so '03' and 3 give the same id.
  expect([logIdFor('K1', '03', session), attIdFor('K1', 3, 'u1', session)]).toEqual(ids);
});

test('only a make-up that takes place counts', () => {
  const sessions = [{ ...makeup, id: 'off', status: 'cancelled' }, makeup];
  const of = (makeupBy: string) => liveMakeupOf({ id: 's1', makeupBy }, sessions);
  // In turn: found, cancelled itself, not in the list, and no make-up named.
  expect([of('mk9'), of('off'), of('gone'), of('')]).toEqual([makeup, null, null, null]);
});

// Repeats count once and numbers below 1 are dropped; two different numbers leave the answer open.
test.each([
  [[4, '4', 4], { no: 4, ambiguous: false, known: true }],
  [[4, 5, 4], { no: null, ambiguous: true, known: false, nos: [4, 5] }],
  [[0, '', null, 'x'], { no: null, ambiguous: false, known: false, nos: [] }],
])('records numbered %j', (nos, answer) => {
  expect(contentNoFromRecords(nos)).toEqual(answer);
});

test.each([
  [{ ...makeup, contentSessionNo: 7 }, 'Học bù · nội dung buổi 7'],
  [{ ...makeup, contentSessionNo: 0 }, 'Học bù'],
  [{ ...makeup, status: 'cancelled' }, 'Buổi bù đã hủy'],
  [{ status: 'cancelled', makeupBy: 'mk9' }, 'Nghỉ · đã có buổi bù'],
  [{ status: 'cancelled', makeupBy: '' }, 'Nghỉ · chưa bù'],
  [{ status: 'scheduled' }, ''],
  [null, ''],
])('%j is called %j', (session, label) => {
  expect(l11Label(session)).toBe(label);
});
