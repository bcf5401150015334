/*
 * Covers the life of a rights watch: its key and ticket, the classes read from a snapshot, the
 * loaded rows that may stay and the delay before the next request.
 */
import { expect, test } from 'vitest';
import * as rules from './rights-watch';

test('a watch is named by the person, and for a parent by the child', () => {
  expect([rules.watchKey('ph', 'u1'), rules.watchKey('gv', 'u1', 'c1')]).toEqual(['ph:u1:', 'gv:u1']);
});

test('an answer counts only for the watch that asked', () => {
  const ticket = rules.snapshotTicket('gv:u1', 3);
  expect(rules.isLive(ticket, 'gv:u1', '3')).toBe(true);
  expect(rules.isLive(ticket, 'gv:u1', rules.bump(3))).toBe(false);
  expect(rules.isLive(ticket, 'gv:u2', 3)).toBe(false);
  // An empty key never counts as live, even when it matches the ticket's own.
  expect(rules.isLive(rules.snapshotTicket('', 3), '', 3)).toBe(false);
  expect(rules.isLive(null, 'gv:u1', 3)).toBe(false);
  expect(rules.bump('x')).toBe(1);
});

// Duplicates collapse, rows that are null or not active drop out, and a class record without a
// code falls back to its id.
test.each([
  [
    'enrollments',
    [
      { classId: 'KB', status: 'active' },
      { classId: 'KA', status: 'withdrawn' },
      { classId: 'KB', status: 'active' },
      { classId: 'A1', status: 'active' },
      null,
    ],
    ['A1', 'KB'],
  ],
  ['classes', [{ code: 'KB', id: 'x' }, { id: 'KA' }, {}], ['KA', 'KB']],
])('classes in a snapshot of %s', (kind, rows, ids) => {
  expect(rules.classIdsFromSnap(kind, rows)).toEqual(ids);
});

test.each([
  ['its class is open', { classId: 'KA' }, ['KA'], false, true],
  ['its class is closed', { classId: 'KB' }, ['KA'], false, false],
  ['it has no class', {}, ['KA'], false, true],
  ['it has no class and the child has none', {}, [], true, false],
])('a row that a parent loaded, when %s', (_, row, allowed, knownEmpty, stays) => {
  expect(rules.keepClassRow(row, allowed, knownEmpty)).toBe(stays);
});

// The times are wait, spent, poll, margin and minimum. For 10000 and 500 the result is 10000 - 500
// + 1500 = 11000; for 1000 and 9000 the sum is -6500, which the minimum raises to 1500.
test.each([
  [[], 60000],
  [[10000, 500], 11000],
  [[0], 1500],
  [[120000], 60000],
  [[1000, 9000], 1500],
  [[10000, -500], 11500],
  [[10000, 0, 5000], 5000],
  [[10000, 0, 60000, 0, 0], 10000],
  [[10000, 0, 60000, 'x'], 11500],
])('asks again after %j in %i ms', (times, delay) => {
  expect(rules.nextPollMs(...times)).toBe(delay);
});
