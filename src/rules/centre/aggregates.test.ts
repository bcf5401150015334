/*
 * Checks the helpers for attendance and hand-in aggregates on small literal records: keys,
 * instants, touched pairs, sums and the rows derived from them. The order of the tests matters:
 * one expects an error while the progress rules are absent from the global scope, and the last one
 * loads them there.
 */
import { expect, test } from 'vitest';
import { loadScripts } from '../../../test/fixtures/globals';
import {
  attendancePairs,
  docKey,
  firstRows,
  missingStats,
  msOf,
  pairId,
  pairSessionKeys,
  sameStats,
  sessionRowsFromAgg,
  submissionStats,
} from './aggregates';

// Percent encoding leaves dots alone, so '..' depends on the extra replacement; empty text and
// null share one id.
test.each([
  ['', '%00'],
  [null, '%00'],
  ['..', '%2E%2E'],
  ['a/b', 'a%2Fb'],
])('the document id of %j', (value, id) => {
  expect(docKey(value)).toBe(id);
});

test('a row moved from one learner to another touches both pairs, in the order of their ids', () => {
  const before = { classId: 'K1', studentUid: 'u.1' };
  const pairs = attendancePairs(before, { classId: 'K1', studentUid: 'a' });
  expect(pairs.map(({ classId, uid }) => pairId(classId, uid))).toEqual(['K1__a', 'K1__u%2E1']);
  expect(attendancePairs(before, null)).toEqual([{ classId: 'K1', uid: 'u.1' }]);
});

// In the first case 5,999,999 ns are 5.999999 ms, and the fraction is cut rather than rounded:
// 2005.
test.each([
  [{ seconds: 2, nanoseconds: 5_999_999 }, 2005],
  [{ _seconds: 2, _nanoseconds: 0 }, 2000],
  [{ toMillis: () => 7 }, 7],
  ['1970-01-01T00:00:01Z', 1000],
  [Number.NaN, null],
  ['soon', null],
  [null, null],
])('the instant of %j', (value, ms) => {
  expect(msOf(value)).toBe(ms);
});

test('the sessions of a pair need the progress rules', () => {
  expect(() => pairSessionKeys([], 'K1')).toThrow('Thiếu OEProgressOps.');
});

// The parent has no time and counts as the one untimed row; the null version is dropped, which
// leaves a versionCount of 2.
test('aggregates of hand-ins: times from the versions when the current one has none', () => {
  const parent = { id: 'a_u', assignmentId: 'a', classId: 'K1', studentUid: 'u', version: 2 };
  const stats = submissionStats(parent, [
    { version: 1, submittedAt: { seconds: 1 } },
    null,
    { version: 3, submittedAtMs: 3000 },
  ]);
  expect(stats).toEqual({
    assignmentId: 'a',
    classId: 'K1',
    studentUid: 'u',
    parentVersion: 2,
    latestVersion: 3,
    versionCount: 2,
    firstSubmittedAtMs: 1000,
    lastSubmittedAtMs: 3000,
    untimed: 1,
    aggVersion: 1,
  });
  const first = firstRows([stats]);
  expect(first).toEqual([
    {
      id: 'first:a_u',
      assignmentId: 'a',
      studentUid: 'u',
      classId: 'K1',
      submittedAtMs: 1000,
      version: 0,
      synthetic: true,
    },
  ]);
  // The parent is known because its id a_u equals assignment and learner joined; the derived first
  // row is skipped as synthetic.
  const other = { id: 'b_u', assignmentId: 'b' };
  expect(missingStats([parent, other, ...first], [stats])).toEqual([other]);
});

// Null and undefined are equal here and aggVersion is ignored, but 0 differs from null.
test.each([
  [{}, { untimed: null, aggVersion: 9 }, true],
  [{ untimed: 0 }, { untimed: null }, false],
  [null, undefined, true],
  [null, {}, false],
])('aggregates %j and %j', (one, other, same) => {
  expect(sameStats(one, other)).toBe(same);
});

test('session aggregates become one attendance row for each recorded session', () => {
  const row = { classId: 'K1', studentUid: 'agg', status: 'present', synthetic: true };
  const keys = ['K1#12', 'K1@s9', 'K1'].map((key) => ({ key, classId: 'K1', refs: 2 }));
  expect(sessionRowsFromAgg([...keys, { key: 'K1#13', classId: 'K1', refs: 0 }])).toEqual([
    { ...row, id: 'agg:K1#12', sessionNo: '12' },
    { ...row, id: 'agg:K1@s9', sessionId: 's9' },
    { ...row, id: 'agg:K1' },
  ]);
});

// Two rows share session s; the one stamped 9 seconds beats the one stamped 5, so number 2 stays
// and 3 goes.
test('server time stamps choose the same current row as the page', async () => {
  await loadScripts('progress-ops');
  const slot = { classId: 'K1', sessionId: 's', studentUid: 'u' };
  const rows = [
    { ...slot, sessionNo: 2, updatedAt: { seconds: 9 } },
    { ...slot, sessionNo: 3, updatedAt: { seconds: 5 } },
    { ...slot, sessionNo: 1, sessionId: '' },
    { classId: 'K2', sessionNo: 4, studentUid: 'u' },
  ];
  expect(pairSessionKeys(rows, 'K1')).toEqual(['K1#1', 'K1#2']);
});
