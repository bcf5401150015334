/*
 * Checks which records a write is held to concern, by a table of arguments and keys, and which
 * records count as changed between two states.
 */
import { expect, test } from 'vitest';
import { changedRecords } from './changes';
import { isAboutOneOf } from './older-server';

/**
 * Taking these ids out of `WAY-01_8_hv-1` leaves `__`, a match. From `WAY-01_8_hv-12` a `2` is
 * left over, so a longer id is not mistaken for its beginning.
 */
const mark = ['WAY-01', 8, 'hv-1', { status: 'Vắng' }];
const grade = [{ assignmentId: 'way-thu', studentUid: 'hv-1', score: 8, comment: 'Tốt' }, true];

test.each<[string, boolean, unknown, string]>([
  ['the learner’s own mark', true, mark, 'WAY-01_8_hv-1'],
  ['another learner’s mark', false, mark, 'WAY-01_8_hv-12'],
  ['a hand-in of the class', false, mark, 'way-thu_hv-1'],
  ['the class itself', true, [{ id: 'WAY-01', capacity: 12 }], 'WAY-01'],
  ['the graded work', true, grade, 'way-thu_hv-1'],
  ['the learner’s own hand-in', true, [{ assignmentId: 'way-thu', text: 'Chào' }, null], 'way-thu_me'],
  ['another’s hand-in', false, [{ assignmentId: 'way-thu', text: 'Chào' }, null], 'way-thu_you'],
  [
    'a report of the period',
    true,
    [{ classId: 'A', studentUid: 'b', periodKey: '2026-09' }],
    'pr_A_b_2026-09',
  ],
])('%s: %s', (_, isAbout, args, key) => {
  // Only the key decides, so the collection can be anything. `me` is the writer's uid, which the
  // hand-in's arguments do not contain.
  expect(isAboutOneOf([{ collection: 'any', key }], args, 'me')).toBe(isAbout);
});

test('what follows from other records, and the time of a write, are no change', () => {
  const before = { classes: { A: { name: 'A', studentUids: [], updatedAtMs: 1 }, B: { name: 'B' } } };
  const after = {
    classes: { A: { name: 'A', studentUids: ['x'], updatedAtMs: 2 } },
    users: { x: { name: 'X' } },
  };
  // `A` differs only in `studentUids` and `updatedAtMs` and is left out; `B` is reported for
  // having gone, `x` for being new.
  expect(changedRecords(before, after)).toEqual([
    { collection: 'classes', key: 'B' },
    { collection: 'users', key: 'x' },
  ]);
});
