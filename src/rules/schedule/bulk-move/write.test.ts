/*
 * Tests the id given to one move and the snapshot that later shows whether a session has changed.
 * The id is checked against fixed text, so a change in how it is built shows up here.
 */
import { expect, test } from 'vitest';
import { expectDiff, expectOf, rowOpId } from './write';

const target = { id: 'S-01', date: '2026-10-12', startMin: 1080, endMin: 1170, staffUid: 'u7', roomId: 'r9' };

test('one move of one session in one batch has one id', () => {
  expect(rowOpId('bkz1abc', target)).toBe('bm_bkz1abc_S-01_dyzsa3');
  // Characters outside the allowed sets are dropped before the id is joined; the session part
  // keeps its hyphen, the batch part does not.
  expect(rowOpId('b-kz1/abc', { ...target, id: 'S-01.' })).toBe('bm_bkz1abc_S-01_dyzsa3');
  // A typed room is hashed with a prefix, so it differs from a catalogue room of the same text.
  expect(rowOpId('bkz1abc', { ...target, roomId: '', room: 'r9' })).not.toBe('bm_bkz1abc_S-01_dyzsa3');
  // The parts are cut to 24 and 30 characters; the hash covers the place alone and stays the same.
  expect(rowOpId('k'.repeat(40), { ...target, id: 's'.repeat(40) })).toBe(
    `bm_${'k'.repeat(24)}_${'s'.repeat(30)}_dyzsa3`,
  );
});

const session = {
  id: 's1',
  classId: 'A1',
  date: '2026-10-05',
  startMin: 1080,
  endMin: 1170,
  slot: '18:00–19:30',
  room: ' P.201 ',
  staffUid: 'u1',
  status: 'scheduled',
} as const;

test('the snapshot holds what a move must not overwrite', () => {
  const snapshot = { date: '2026-10-05', startMin: 1080, endMin: 1170, staffUid: 'u1', roomKey: 'txt:P.201' };
  expect(expectOf(session)).toEqual(snapshot);
  expect(expectOf({ ...session, roomId: 'r9' }).roomKey).toBe('id:r9');
  expect(expectOf({ ...session, room: '' }).roomKey).toBe('txt:');
});

test.each([
  ['nothing', {}, ''],
  ['the spelling of blanks', { room: 'P.201' }, ''],
  ['the end', { endMin: 1175 }, 'ngày / giờ'],
  ['everything', { date: '2026-10-06', staffUid: '', roomId: 'r9' }, 'ngày / giờ, giáo viên, phòng'],
])('%s has changed since the snapshot', (_, change, told) => {
  expect(expectDiff(expectOf(session), { ...session, ...change })).toBe(told);
  // Without a snapshot there is nothing to compare, so no change is told.
  expect(expectDiff(null, { ...session, ...change })).toBe('');
});
