/*
 * Sends one mixed list through `sortSessions`: the null row is dropped, and a missing start counts
 * as minute 0, ahead of 540.
 */
import { expect, test } from 'vitest';
import { sortSessions } from './order';

test('sessions stand by date, start and id, whatever the case of the id', () => {
  const rows = [
    { id: 'B1', date: '2026-09-21', startMin: 1080 },
    { id: 'late', date: '2026-09-21', startMin: 1170 },
    null,
    { id: 'a2', date: '2026-09-21', startMin: 1080 },
    { id: 'early', date: '2026-09-21', startMin: 540 },
    { id: 'no start', date: '2026-09-21' },
    { id: 'day before', date: '2026-09-20', startMin: 1200 },
  ];
  const given = [...rows];
  expect(sortSessions(rows).map(({ id }) => id)).toEqual([
    'day before',
    'no start',
    'early',
    'a2',
    'B1',
    'late',
  ]);
  // The sort works on a copy, so the caller's array keeps its order.
  expect(rows).toEqual(given);
  expect(sortSessions(undefined)).toEqual([]);
});
