/*
 * Pins down when the content of a session opens to learners and which session comes next. The day
 * and the minute are passed in, so no result depends on the real clock. The first group gives
 * sessions to `contentReleased` and materials to `releasedRows`; the second asks `nextUpcoming` at
 * different minutes of one day.
 */
import { describe, expect, test } from 'vitest';
import { contentReleased, nextUpcoming, releasedRows } from './release';

const today = '2026-09-21';

describe('content 2 at 19:30', () => {
  const now = 1170;
  test.each([
    ['a session that ends now', { date: today, endMin: 1170 }, true],
    ['a session that ends in a minute', { date: today, endMin: 1171 }, false],
    ['a session of today without an end', { date: today, endMin: null }, false],
    ["yesterday's session", { date: '2026-09-20', endMin: 1439 }, true],
    ["tomorrow's session", { date: '2026-09-22', endMin: 600 }, false],
    ['a cancelled session', { date: '2026-09-20', status: 'cancelled' }, false],
    ['a moved session', { date: '2026-09-20', status: 'moved' }, false],
    ['other content', { date: '2026-09-20', contentSessionNo: 3 }, false],
    ['the number as text', { date: '2026-09-20', contentSessionNo: '2' }, true],
  ])('%s', (_, session, released) => {
    // The case is spread last, so it overrides number 2 and the status only where it names them.
    const sessions = [{ contentSessionNo: 2, status: 'scheduled', ...session }];
    expect(contentReleased(sessions, 2, today, now)).toBe(released);
  });

  test('is not released without a number, a day or a time', () => {
    // The number 0 stands on both sides here, so only the lower bound of 1 makes the result false.
    const sessions = [{ date: '2026-09-20', contentSessionNo: 0 }];
    expect(contentReleased(sessions, 0, today, now)).toBe(false);
    const taught = [{ date: '2026-09-20', contentSessionNo: 2 }];
    expect(contentReleased(taught, 2, '', now)).toBe(false);
    expect(contentReleased(taught, 2, today, Number.NaN)).toBe(false);
  });

  test('materials are released with any of their sessions', () => {
    const materials = [
      { id: 'own', sessionNo: 2 },
      { id: 'also', sessionNo: '', alsoSessionNos: [5, 2] },
      { id: 'later', sessionNo: 5 },
      { id: 'none', sessionNo: null },
    ];
    // Only content 2 was taught: `also` gets in through its second number, although 5 is still
    // closed.
    const taught = [{ date: '2026-09-20', contentSessionNo: 2 }];
    expect(releasedRows(materials, taught, today, now).map(({ id }) => id)).toEqual(['own', 'also']);
    expect(releasedRows(null, taught, today, now)).toEqual([]);
  });
});

describe('the next session', () => {
  const at = (id: string, date: string, startMin?: number, status = 'scheduled') => ({
    id,
    classId: 'K1',
    date,
    startMin,
    status,
  });
  // At 1080 `begun` is a minute past and `moved` is not taught, so `now` is next. Without a time
  // the search starts at minute 0 and finds `begun`.
  const sessions = [
    at('tomorrow', '2026-09-22', 540),
    at('begun', today, 1079),
    at('now', today, 1080),
    at('moved', today, 1080, 'moved'),
    { id: 'no class', date: today, startMin: 1080 },
  ];
  test.each([
    ['begins this minute', sessions, 1080, 'now'],
    ['is tomorrow', sessions, 1081, 'tomorrow'],
    ["is today's first while the time is unknown", sessions, undefined, 'begun'],
    ['is none', [at('past', '2026-09-20')], 0, undefined],
  ])('%s', (_, rows, now, id) => {
    expect(nextUpcoming(rows, today, now)?.id).toBe(id);
  });
});
