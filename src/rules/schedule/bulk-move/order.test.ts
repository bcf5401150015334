/*
 * Exercises the ordering of a batch: which rows clash at their new places, which wait for another
 * row's old place, and which can not move at all. The row helper builds the old session and its
 * target, and the expectations check the full analysis. The last table tests the comparison of two
 * places by itself, mainly how rooms are matched.
 */
import { describe, expect, test } from 'vitest';
import { type Target, targetOf } from './options';
import { analyze, hardKinds } from './order';

const keep = { shiftDays: 0, startMin: null, endMin: null, staffUid: null, roomId: null };

/** A row of class A1 that moves from one day of October 2026 to another one. */
function row(id: string, from: number, to: number, change: Partial<Target> = {}) {
  const session = {
    id,
    classId: 'A1',
    date: `2026-10-${String(from).padStart(2, '0')}`,
    startMin: 1080,
    endMin: 1170,
    slot: '18:00–19:30',
    staffUid: 'u1',
    room: '',
    status: 'scheduled',
  } as const;
  // The change applies to the target alone; the old place stays as built above.
  return { id, old: session, target: { ...targetOf(session, { ...keep, shiftDays: to - from }), ...change } };
}

/**
 * What two of these rows share when they overlap: class A1 and teacher u1. They have no room, so
 * no room clash is told.
 */
const kinds = ['lớp', 'giáo viên'];
const none = { batch: [], dependsOn: [] };

describe('a batch of moves', () => {
  test('a week on: the last session makes room for the one before it', () => {
    // Row a needs the 12th, which b holds, and b needs the 19th, which c holds. So c goes first,
    // although it is given last.
    expect(analyze([row('a', 5, 12), row('b', 12, 19), row('c', 19, 26)])).toEqual({
      byId: { a: { batch: [], dependsOn: ['b'] }, b: { batch: [], dependsOn: ['c'] }, c: none },
      order: ['c', 'b', 'a'],
      cycle: {},
      blockedDep: {},
    });
  });

  test('two sessions for one place stay, and so does all that waits for them', () => {
    // Both x and y want the 20th, so neither moves. That keeps the 5th taken for near, and thereby
    // the 2nd for far. As far is listed before near, it is found blocked only on a second pass.
    const rows = [row('far', 1, 2), row('near', 2, 5), row('x', 5, 20), row('y', 6, 20), row('free', 8, 9)];
    expect(analyze(rows)).toEqual({
      byId: {
        far: { batch: [], dependsOn: ['near'] },
        near: { batch: [], dependsOn: ['x'] },
        x: { batch: [{ id: 'y', kinds }], dependsOn: [] },
        y: { batch: [{ id: 'x', kinds }], dependsOn: [] },
        free: none,
      },
      order: ['free'],
      cycle: {},
      blockedDep: { near: ['x'], far: ['near'] },
    });
  });

  test('two sessions that swap places can not move, nor one behind them', () => {
    // The cut times keep a and c apart on the 6th: a ends at 1150 and c starts at 1160. Otherwise
    // they would clash as a batch and drop out of the waiting rows, and no cycle would be found.
    const swap = [row('a', 5, 6, { endMin: 1150 }), row('b', 6, 5)];
    const behind = row('c', 7, 6, { startMin: 1160 });
    expect(analyze([...swap, behind, row('free', 8, 9)])).toEqual({
      byId: {
        a: { batch: [], dependsOn: ['b'] },
        b: { batch: [], dependsOn: ['a'] },
        c: { batch: [], dependsOn: ['b'] },
        free: none,
      },
      order: ['free'],
      cycle: { a: true, b: true, c: true },
      blockedDep: {},
    });
  });

  test('the caller may know more about rooms', () => {
    const other = { classId: 'B2', staffUid: 'u2', room: 'P.201' };
    const rows = [row('a', 5, 12, { roomId: 'r1' }), row('b', 6, 12, other)];
    // Row a has a catalogue room and b a typed one. By default these never match, so both rows can
    // move on the 12th.
    expect(analyze(rows).order).toEqual(['a', 'b']);
    // Class and teacher differ, so the room is the one clash left when the caller's test says the
    // rooms are the same.
    expect(analyze(rows, () => true).byId.a).toEqual({
      batch: [{ id: 'b', kinds: ['phòng'] }],
      dependsOn: [],
    });
  });
});

const day = { date: '2026-10-05', startMin: 1080, endMin: 1170 };

// Once either side has a roomId the ids alone decide, even if the typed names agree. In the last
// row the first session ends at 1170, just as the second starts, which is no overlap.
test.each([
  ['typed rooms but for blanks', { room: 'P.201' }, { room: ' P.201 ' }, ['phòng']],
  ['one name on two campuses', { room: 'P.201', roomId: 'r1' }, { room: 'P.201', roomId: 'r2' }, []],
  ['a catalogue room and a typed one', { room: 'P.201', roomId: 'r1' }, { room: 'P.201' }, []],
  ['no rooms', { room: ' ' }, { room: '' }, []],
  ['one after the other', { classId: 'A1' }, { classId: 'A1', startMin: 1170, endMin: 1260 }, []],
])('two sessions with %s', (_, a, b, expected) => {
  expect(hardKinds({ ...day, ...a }, { ...day, ...b })).toEqual(expected);
});
