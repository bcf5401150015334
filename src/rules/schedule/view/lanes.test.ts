/*
 * Checks how overlapping sessions are grouped and given lanes. One list, out of order and with an
 * undated row that must vanish, goes through both functions; a second covers the reuse of lanes.
 */
import { expect, test } from 'vitest';
import { dayClusters, layoutDayLanes } from './lanes';

const at = (id: string, startMin: number, endMin: number, date = '2026-09-21') => ({
  id,
  date,
  startMin,
  endMin,
});
/**
 * B overlaps both A and C, so the three form one group, yet C begins as A ends and takes lane 0
 * again. D begins at the group's end and stands alone.
 */
const [a, b, c, d] = [at('A', 1080, 1170), at('B', 1110, 1200), at('C', 1170, 1260), at('D', 1260, 1280)];
const nextDay = at('E', 1080, 1170, '2026-09-22');
const sessions = [nextDay, d, c, { id: 'no date', startMin: 1080, endMin: 1170 }, b, a];

test('sessions that overlap stand side by side in the first free lane', () => {
  expect(layoutDayLanes(sessions)).toEqual([
    { ...a, lane: 0, lanes: 2 },
    { ...b, lane: 1, lanes: 2 },
    { ...c, lane: 0, lanes: 2 },
    { ...d, lane: 0, lanes: 1 },
    { ...nextDay, lane: 0, lanes: 1 },
  ]);
});

test('sessions that overlap through others make one cluster', () => {
  const cluster = { date: '2026-09-21', lanes: 1, count: 1, shortCount: 0 };
  expect(dayClusters(sessions)).toEqual([
    { ...cluster, startMin: 1080, endMin: 1260, lanes: 2, count: 3, ids: ['A', 'B', 'C'] },
    { ...cluster, startMin: 1260, endMin: 1280, shortCount: 1, ids: ['D'] },
    { ...cluster, date: '2026-09-22', startMin: 1080, endMin: 1170, ids: ['E'] },
  ]);
});

test('a long session keeps its lane while short ones pass beside it', () => {
  // `x` frees lane 1 at 570 for `y`; `z` begins at 580 while `y` still runs and opens lane 2.
  const rows = [at('long', 540, 720), at('x', 540, 570), at('y', 570, 600), at('z', 580, 610)];
  expect(layoutDayLanes(rows).map(({ id, lane, lanes }) => [id, lane, lanes])).toEqual([
    ['long', 0, 3],
    ['x', 1, 3],
    ['y', 1, 3],
    ['z', 2, 3],
  ]);
});
