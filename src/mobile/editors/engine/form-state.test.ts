/*
 * Checks `distanceInto` with a band from 100 to 600; a span too tall for it aligns its top, 300 −
 * 100 = 200.
 */
import { expect, test } from 'vitest';
import { distanceInto } from './form-state';

test.each([
  ['in sight', 200, 300, 0],
  ['below', 600, 700, 100],
  ['above', 20, 120, -80],
  ['too tall', 300, 900, 200],
])('an error with its button that is %s', (_, top, bottom, distance) => {
  expect(distanceInto({ top: 100, bottom: 600 }, { top, bottom })).toBe(distance);
});
