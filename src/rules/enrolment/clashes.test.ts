/*
 * Checks how sessions are paired into clashes, how a clash is worded, and when a confirmation key
 * stays the same or changes. The cases start from one 18:00–19:30 target session and one
 * 18:30–20:00 session of another class. The clash expected from that pair also feeds the wording
 * and key tests.
 */
import { expect, describe as group, test } from 'vitest';
import { clashes, clashKey, describe, groupKey, live, range, slot } from './clashes';

const day = { date: '2027-04-21', startMin: 1080, endMin: 1170 };
const target = { ...day, id: 't1', classId: 'A1' };
const other = { ...day, id: 'o1', classId: 'B2', startMin: 1110, endMin: 1200 };
const clash = {
  date: '2027-04-21',
  classId: 'A1',
  slot: '18:00–19:30',
  targetSessionId: 't1',
  otherClassId: 'B2',
  otherSlot: '18:30–20:00',
  otherSessionId: 'o1',
};

group("a learner's other session", () => {
  // The middle value is laid over the overlapping session. A start at minute 1170, exactly when
  // the target ends, is no clash; a session without an id still clashes and gets an empty id in
  // the result.
  test.each([
    ['overlaps', {}, [clash]],
    ['begins when the target ends', { startMin: 1170 }, []],
    ['is cancelled', { status: 'cancelled' }, []],
    ['is a make-up', { makeupOf: 's1', status: 'scheduled' }, [clash]],
    ['belongs to the target class', { classId: 'A1' }, []],
    ['is on another day', { date: '2027-04-22' }, []],
    ['is the same session', { id: 't1' }, []],
    ['is not written yet', { id: undefined }, [{ ...clash, otherSessionId: '' }]],
    ['has no start', { startMin: null }, []],
  ])('%s', (_, change, found) => {
    expect(clashes([target, null], [{ ...other, ...change }])).toEqual(found);
  });
});

test('clashes stand by date, time and class', () => {
  // Both lists are given out of order, so the expected order comes from the sort. The slots are
  // equal here, which leaves the date and then the class to decide.
  const targets = [{ ...target, date: '2027-04-28' }, target];
  const others = [{ ...other, classId: 'C3' }, { ...other, date: '2027-04-28' }, other];
  expect(clashes(targets, others).map(({ date, otherClassId }) => [date, otherClassId])).toEqual([
    ['2027-04-21', 'B2'],
    ['2027-04-21', 'C3'],
    ['2027-04-28', 'B2'],
  ]);
  expect(clashes(undefined, others)).toEqual([]);
});

test('a clash is told in one line', () => {
  expect(describe(clash)).toBe('21/04/2027 18:00–19:30 (lớp A1) trùng lớp B2 18:30–20:00');
  // 1500 is 25 × 60, shown as 25:00: hours run on past midnight instead of wrapping.
  expect(slot({ startMin: 545, endMin: 1500 })).toBe('09:05–25:00');
  expect([live(null), live({ ...day, date: '' }), live(day)]).toEqual([false, false, true]);
});

group('a confirmation', () => {
  const second = { ...clash, otherSessionId: 'o2' };
  const key = clashKey('u1', [clash, second]);

  test('is not asked for without clashes, unless the check is incomplete', () => {
    expect([clashKey('u1', []), clashKey('u1', null, '')]).toEqual(['', '']);
    expect(clashKey('u1', [], '2027-05-01')).toMatch(/^[0-9a-f]{16}$/);
  });

  test('holds for the same clashes in any order', () => {
    expect(key).toMatch(/^[0-9a-f]{16}$/);
    expect(clashKey('u1', [second, clash])).toBe(key);
  });

  test.each([
    ['another learner', clashKey('u2', [clash, second])],
    ['another session', clashKey('u1', [clash, { ...second, otherSessionId: 'o3' }])],
    ['one clash less', clashKey('u1', [clash])],
    ['an incomplete check', clashKey('u1', [clash, second], '2027-05-01')],
  ])('does not hold for %s', (_, changed) => {
    expect(changed).not.toBe(key);
  });

  test('of several learners', () => {
    // Rows without a key are skipped, so this is the digest of "abc" alone.
    expect(groupKey([{ key: 'abc' }, {}, { key: '' }])).toBe('1a47e90bbdd5594d');
    expect(groupKey([{ key: 'b' }, { key: 'a' }])).toBe(groupKey([{ key: 'a' }, { key: 'b' }]));
    expect(groupKey([{}, null])).toBe('');
  });
});

test('the range begins with the Vietnam day', () => {
  // Months count from zero: 1 March 20:00 UTC is already 03:00 on 2 March in Vietnam, and 120 days
  // later is 30 June.
  expect(range(Date.UTC(2027, 2, 1, 20))).toEqual({ from: '2027-03-02', to: '2027-06-30', days: 120 });
});
