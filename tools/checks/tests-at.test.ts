import { expect, test } from 'vitest';
import { testsAt } from './tests-at';

const own = 'tools/checks/tests-at.test.ts';
const beside = 'tools/checks/arrows.test.ts';
const other = 'tools/build/ascii.test.ts';
const journey = 'test/journeys/day/offline.test.ts';

test.each([
  ['tools/checks/tests-at.ts', [own, beside]],
  ['tools/test.ts', []],
  [`./${own}`, [own]],
  ['tools/checks/', [own, beside]],
  ['tools', [own, beside, other]],
  ['test/journeys/day', [journey]],
  ['.', [own, beside, other, journey]],
])('what belongs to %s', (path, expected) => {
  const found = testsAt(path);
  expect([own, beside, other, journey].filter((file) => found.includes(file))).toEqual(expected);
});
