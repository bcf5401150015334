/*
 * Checks the layout rules at their edges: the width steps, the split of a menu, the choice of
 * short sessions and the minute at which the schedule opens. Times are minutes from midnight, so
 * 1080 is 18:00. The sessions and dates are fixed and the current time is passed in, so no result
 * depends on the clock.
 */
import { expect, test } from 'vitest';
import * as rules from './index';

// Each step is tried on both sides: 599 and 600, 1023 and 1024, 1439 and 1440. Text that is no
// number counts as width 0.
test.each([
  [599, ['bpS', 'narrow'], 96],
  [600, ['bpM', 'narrow', 'midWidth'], 96],
  [1023, ['bpM', 'narrow', 'midWidth'], 96],
  [1024, ['bpL'], 112],
  [1439, ['bpL'], 112],
  [1440, ['bpXl'], 112],
  ['x', ['bpS', 'narrow'], 96],
])('layout at %j px', (width, names, hourH) => {
  const layout = rules.fromWidth(width);
  // The names come out in the order of this list, so the expected ones must keep it.
  const flags = (['bpS', 'bpM', 'bpL', 'bpXl', 'narrow', 'midWidth'] as const).filter((flag) => layout[flag]);
  expect([flags, layout.hourH]).toEqual([names, hourH]);
});

test('splits a menu in five and the rest unless told otherwise', () => {
  const items = [1, 2, 3, 4, 5, 6];
  // A count of 0 is no usable count and falls back to five.
  expect(rules.splitNav(items, 0)).toEqual({ primary: [1, 2, 3, 4, 5], more: [6] });
  expect(rules.splitNav(items, 4)).toEqual({ primary: [1, 2, 3, 4], more: [5, 6] });
  expect(rules.splitNav(items, 6)).toEqual({ primary: items, more: [] });
});

test('finds the sessions too short for their text, in order', () => {
  const session = (date: string, startMin: number, endMin: number) => ({ date, startMin, endMin });
  const late = session('2026-09-08', 600, 620);
  const early = session('2026-09-08', 540, 569);
  const first = session('2026-09-07', 900, 910);
  // Exactly 30 minutes is long enough, and a session of no length is left out rather than called
  // short.
  const rows = [late, early, session('2026-09-07', 600, 630), session('2026-09-07', 600, 600), first];
  expect(rules.shortSessions(rows)).toEqual([first, early, late]);
});

const today = '2026-09-07';
const evening = { date: today, startMin: 1080, endMin: 1170 };
const morning = { date: today, startMin: 480, endMin: 570 };
const tomorrow = { date: '2026-09-08', startMin: 420, endMin: 510 };
const week = [today, '2026-09-08'];
// At 1110 the evening session runs, so the grid opens at 1080 - 30 = 1050. At 1200 today's
// sessions are over, and the earliest of them gives 480 - 30 = 450, although tomorrow's starts
// earlier in the day.
test.each([
  ['before the session that runs', [morning, evening, tomorrow], 1110, week, 1050],
  ["before today's first when all have ended", [evening, morning, tomorrow], 1200, week, 450],
  ['before the first in view without one today', [tomorrow], 1200, week, 390],
  ['an hour before now without any', [], 600, week, 540],
  ['before the first in view when today is not', [evening, tomorrow], 600, ['2026-09-08'], 390],
  ['at midnight at the earliest', [{ date: today, startMin: 10, endMin: 60 }], 0, week, 0],
  ['at midnight for an empty week', [], 600, ['2026-09-08'], 0],
])('the schedule opens %s', (_, sessions, now, dates, minute) => {
  expect(rules.scrollMinOf(sessions, now, today, dates)).toBe(minute);
});
