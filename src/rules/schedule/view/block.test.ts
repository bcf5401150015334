/*
 * Checks how minutes become pixels and how the window cuts sessions off. `blockGeom` measures from
 * midnight and `windowGeom` from the window's top; counting and scrolling use the window from 540
 * to 1320 unless another is given.
 */
import { expect, test } from 'vitest';
import { blockGeom, dayWindow, outsideCount, viewWindow, windowGeom, windowOffsetMin } from './block';

test.each([
  ['18:00–19:30', 1080, 1170, { top: 2016, height: 168, durationMin: 90, short: false, z: 3 }],
  ['20 minutes', 600, 620, { top: 1120, height: 37, durationMin: 20, short: true, z: 5 }],
  ['30 minutes', 600, 630, { top: 1120, height: 56, durationMin: 30, short: false, z: 3 }],
  ['no length', 600, 540, { top: 1120, height: 0, durationMin: 0, short: false, z: 3 }],
])('a block of %s at 112 pixels an hour', (_, start, end, block) => {
  expect(blockGeom(start, end, 112)).toEqual(block);
});

test('half a pixel is rounded up, whatever the height of an hour', () => {
  // 150 minutes at 11 pixels an hour are 27.5 pixels, which become 28.
  expect([11, 42].map((height) => blockGeom(150, 150, height).top)).toEqual([28, 105]);
  expect(blockGeom(0, 225, 42).height).toBe(158);
});

test('a block ends where the next one begins, at any height', () => {
  // At 37 pixels an hour the blocks meet at about 366.9, which both sides round to 367.
  for (const height of [37, 50, 101]) {
    const first = blockGeom(545, 595, height);
    expect(first.top + first.height).toBe(blockGeom(595, 640, height).top);
  }
});

const inside = { outside: false, clipTop: false, clipBottom: false, short: false, z: 3 };

// The last row shows 15 of its 30 minutes: `z` follows the visible part and becomes 5, while
// `short` and `durationMin` follow the whole session. A session that ends exactly at 09:00 is
// outside.
test.each([
  ['08:30–10:00', 510, 600, { ...inside, top: 0, height: 112, durationMin: 90, clipTop: true }],
  ['08:00–09:00', 480, 540, { ...inside, top: 0, height: 0, durationMin: 60, outside: true }],
  ['21:45–22:15', 1305, 1335, { ...inside, top: 1428, height: 28, durationMin: 30, clipBottom: true, z: 5 }],
])('%s in the window from 09:00 to 22:00', (_, start, end, block) => {
  expect(windowGeom(start, end, 112)).toEqual(block);
});

const sessions = [
  { date: '2026-09-21', startMin: 460, endMin: 520 },
  { date: '2026-09-22', startMin: 1320, endMin: 1380 },
  { date: '2026-09-22', startMin: null, endMin: 500 },
];

test('the window opens with the hour of the first session', () => {
  // The start at 460 is rounded down to the full hour, 420.
  expect(viewWindow(sessions)).toEqual({ startMin: 420, endMin: 1320, full: false });
  // On the 22nd the empty start is skipped, not read as 0, so the window stays at 540.
  expect(viewWindow(sessions, false, ['2026-09-22'])).toEqual(dayWindow());
  expect(viewWindow(sessions, true)).toEqual({ startMin: 0, endMin: 1440, full: true });
});

test('sessions outside the window are counted', () => {
  // The session without a start is never counted. The wider window from 420 takes in the one at
  // 460, which leaves the one at 1320.
  expect([
    outsideCount(sessions),
    outsideCount(sessions, undefined, ['2026-09-21']),
    outsideCount(sessions, viewWindow(sessions)),
  ]).toEqual([2, 1, 1]);
});

test('the grid scrolls no further than the window', () => {
  expect([1400, 600, 500, undefined].map((min) => windowOffsetMin(min))).toEqual([780, 60, 0, 0]);
});
