/*
 * Checks which sessions the clash check pairs, for what reasons, and what it reports about its own
 * coverage. Each case builds a small centre through clashes and calls the operation it returns.
 * The dates lie around the week of 21 to 27 September 2026.
 */
import { expect, test } from 'vitest';
import { demoData, memoryEnvironment, signInFixture } from '../../../../test/fixtures/local-provider';
import type { Unread } from '../../../common/record';
import { deviceCore } from '../core/device-core';
import { clashReads } from './clashes';

/** A centre that holds only these sessions, all on Monday, 21 September, unless they say otherwise. */
function clashes(sessions: Readonly<Record<string, Unread>>) {
  // The common date comes first, so a session that gives its own date replaces it.
  const stored = Object.entries(sessions).map(([id, row]) => [id, { date: '2026-09-21', ...row }]);
  const data = { ...demoData(), collections: { sessions: Object.fromEntries(stored) } };
  const core = deviceCore(data, memoryEnvironment(), { storeKey: 'store', accountKey: 'account' });
  signInFixture(core, 'demo-admin');
  return clashReads(core).adminScheduleConflicts;
}

/**
 * 18:00 to 19:30, counted in minutes from midnight.
 */
const evening = { startMin: 1080, endMin: 1170 };

// Each case gives what two sessions add to the evening time, then the expected kinds. In the case
// with text the undefined minutes force the fallback: 18:30 is 1110 and 24:00 is 1440, which meets
// 1080 to 1170.
test.each<[string, Unread, Unread, string[]]>([
  [
    'the same class and teacher',
    { classId: 'A', staffUid: 't' },
    { classId: 'A', staffUid: 't' },
    ['class', 'staff'],
  ],
  [
    'nothing in common',
    { classId: 'A', staffUid: '', room: '' },
    { classId: 'B', staffUid: '', room: '' },
    [],
  ],
  ['the same room of the catalogue', { roomId: 'r1', room: 'X' }, { roomId: 'r1', room: 'Y' }, ['room']],
  ['two rooms of one name', { roomId: 'r1', room: 'X' }, { roomId: 'r2', room: 'X' }, []],
  ['a room known by name only', { room: 'X' }, { room: 'X' }, ['room']],
  ['one after the other', { staffUid: 't' }, { staffUid: 't', startMin: 1170, endMin: 1260 }, []],
  ['another day', { staffUid: 't' }, { staffUid: 't', date: '2026-09-22' }, []],
  ['a cancelled one', { staffUid: 't' }, { staffUid: 't', status: 'cancelled' }, []],
  [
    'a time that stands as text',
    { staffUid: 't', startMin: undefined, endMin: undefined, start: '18:30', endTime: '24:00' },
    { staffUid: 't' },
    ['staff'],
  ],
])('%s', async (_, a, b, kinds) => {
  // The anchor is the Sunday, which must still belong to the week that began on Monday the 21st.
  const { pairs } = await clashes({ a: { ...evening, ...a }, b: { ...evening, ...b } })({
    anchor: '2026-09-27',
  });
  expect(pairs.map((pair) => [pair.key, pair.kinds])).toEqual(kinds.length ? [['a_b', kinds]] : []);
});

test('says what it looked at', async () => {
  const check = clashes({
    good: evening,
    bad: { startMin: 600, endMin: 600 },
    next: { ...evening, date: '2026-09-28' },
  });
  // The session of the 28th lies outside the week. The one from 600 to 600 is scanned but has no
  // length, so the answer is not complete.
  expect(await check({ staffUid: 't' })).toEqual({
    scope: { mode: 'week', anchor: '2026-09-22', from: '2026-09-21', to: '2026-09-27', staffUid: 't' },
    pairs: [],
    complete: false,
    truncated: false,
    truncatedBy: [],
    coverage: { sessionsScanned: 2, pagesRead: 1, pairsFound: 0, pairsReturned: 0, invalidSessions: 1 },
    demo: true,
  });
  expect(await check({ mode: 'day', anchor: '2026-09-28' })).toMatchObject({
    scope: { from: '2026-09-28', to: '2026-09-28' },
    coverage: { sessionsScanned: 1 },
  });
  // No date at all, a day that does not exist, and a date without its zeros, which would be
  // written back as 2026-09-01 and so differ from what was given.
  for (const anchor of ['hôm nay', '2026-02-30', '2026-9-1']) {
    await expect(check({ anchor })).rejects.toThrow('Ngày demo chưa hợp lệ.');
  }
});
