/*
 * Covers how a hand-in gets its version and how a browser tab remembers the attempt under way.
 * Planning is tested on single records and then on a run of attempts; remembering is tested with a
 * working store and with one that throws.
 */
import { expect, test } from 'vitest';
import { clearAttempt, peekOrCreateAttempt, planSubmit, simulateSubmitRace } from './attempts';

const stored = { version: 3, attemptId: 't1', storagePath: 'work/x' };

// A record without a version counts as 0, so its next version is 1. The bad id is refused even
// though a record exists, and its version 0 stands for no version at all.
test.each([
  ['the first', null, 't1', { action: 'create', version: 1, reused: false }],
  ['the same attempt', stored, 't1', { action: 'reuse', version: 3, reused: true, storagePath: 'work/x' }],
  ['another attempt', stored, 't2', { action: 'increment', version: 4, reused: false }],
  ['a record without version', { attemptId: 't1' }, 't2', { action: 'increment', version: 1, reused: false }],
  [
    'a bad attempt id',
    stored,
    'a'.repeat(41),
    { action: 'reject', version: 0, reused: false, reason: 'Mã lần nộp không hợp lệ.' },
  ],
])('a hand-in is planned: %s', (_, current, attemptId, plan) => {
  expect(planSubmit(current, attemptId)).toEqual(plan);
});

// The second "t2" repeats the latest attempt and keeps version 2. The last "t1" is no longer the
// latest, so it counts as new and gets version 3.
test('attempts one after another get versions of their own, stale plans do not', () => {
  const { doc, outcomes } = simulateSubmitRace(null, ['t1', 't2', 't2', 't1']);
  expect(doc).toEqual({ version: 3, attemptId: 't1' });
  // Stale plans are all made from the initial null, so each of the four would claim version 1.
  const stale = { staleAction: 'create', staleVersion: 1 };
  expect(outcomes).toEqual([
    { attemptId: 't1', ...stale, action: 'create', version: 1 },
    { attemptId: 't2', ...stale, action: 'increment', version: 2 },
    { attemptId: 't2', ...stale, action: 'reuse', version: 2 },
    { attemptId: 't1', ...stale, action: 'increment', version: 3 },
  ]);
});

test('an attempt is remembered until it is confirmed', () => {
  // The key must match what `attemptStorageKey` builds, or the bad entry would never be read and
  // its replacement would go untested.
  const entries = new Map([['oe-sub-attempt:a1:hv1', 'not valid']]);
  const store = {
    getItem: (key: string) => entries.get(key) ?? null,
    setItem: (key: string, value: string) => void entries.set(key, value),
    removeItem: (key: string) => void entries.delete(key),
  };
  const attempt = peekOrCreateAttempt(store, 'a1', 'hv1');
  expect(attempt).not.toBe('not valid');
  expect(peekOrCreateAttempt(store, 'a1', 'hv1')).toBe(attempt);
  expect(peekOrCreateAttempt(store, 'a1', 'hv2')).not.toBe(attempt);
  clearAttempt(store, 'a1', 'hv1');
  expect(peekOrCreateAttempt(store, 'a1', 'hv1')).not.toBe(attempt);
});

// Reading and writing both fail here, yet the caller still gets a usable id; only the memory
// between presses is lost.
test('a store that throws makes every press an attempt of its own', () => {
  const fail = () => {
    throw new Error('switched off');
  };
  const store = { getItem: fail, setItem: fail, removeItem: fail };
  expect(peekOrCreateAttempt(store, 'a1', 'hv1')).toMatch(/^t/);
  expect(() => clearAttempt(store, 'a1', 'hv1')).not.toThrow();
});
