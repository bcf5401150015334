/*
 * Pins down when two sessions get in each other's way, how a clash is worded, when history locks a
 * session and who may teach it. The cases share one wanted session and one other session at the
 * same time, and vary single fields of the other. The last group runs the teacher decision on the
 * same data, and its refusal carries the sentence that `conflictText` builds.
 */
import { describe, expect, test } from 'vitest';
import { conflictText, findConflicts, lockedByHistory } from './conflicts';
import { decideSubstitute } from './substitute';

/**
 * Minutes count from midnight: 1080 is 18:00 and 1170 is 19:30.
 */
const day = { date: '2026-09-21', startMin: 1080, endMin: 1170 };
const wanted = { ...day, classId: 'K1', staffUid: 'u1', room: 'P1' };
/**
 * Shares the day and time with `wanted` but not the class, teacher or room, so a clash in a row
 * below comes from the fields that row changes.
 */
const other = { ...day, id: 's2', classId: 'K2', staffUid: 'u2', room: 'P2', status: 'scheduled' };

describe('what clashes with class K1, teacher u1, room P1 at 18:00–19:30', () => {
  test.each([
    ['nothing shared', {}, []],
    ['the same class, teacher and room', { ...wanted }, ['lớp', 'giáo viên', 'phòng']],
    ['the same teacher half an hour later', { staffUid: 'u1', startMin: 1140, endMin: 1200 }, ['giáo viên']],
    ['the same teacher right after', { staffUid: 'u1', startMin: 1170, endMin: 1260 }, []],
    ['the same teacher on another day', { staffUid: 'u1', date: '2026-09-22' }, []],
    ['a cancelled session', { ...wanted, status: 'cancelled' }, []],
    ['a moved session, which still counts', { ...wanted, status: 'moved' }, ['lớp', 'giáo viên', 'phòng']],
    ['the session being edited', { ...wanted, id: 'edited' }, []],
    ['a catalogue room of the same name', { room: 'P1', roomId: 'R1' }, []],
    ['a room typed with a blank', { room: 'P1 ' }, []],
  ])('%s', (_, change, kind) => {
    // The row's fields win over those of `other`, the id included; that is how one row becomes the
    // session being edited.
    const session = { ...other, ...change };
    const expected = kind.length > 0 ? [{ id: 's2', kind, session }] : [];
    // The leading null checks that empty rows are passed over. A session that starts at 1170, just
    // when the wanted one ends, does not overlap it.
    expect(findConflicts(wanted, [null, session], 'edited')).toEqual(expected);
  });

  // Two empty texts are equal, so without a check for emptiness these sessions would clash over a
  // room and a teacher that neither has.
  test('two sessions without a room or a teacher share neither', () => {
    const bare = { ...day, classId: 'K1', room: '', staffUid: '' };
    expect(findConflicts(bare, [{ ...other, room: '', staffUid: '' }])).toEqual([]);
  });

  test('rooms of the catalogue are compared by id, or as the caller says', () => {
    const inR1 = { ...wanted, roomId: 'R1' };
    expect(findConflicts(inR1, [{ ...other, roomId: 'R1' }])).toMatchObject([{ kind: ['phòng'] }]);
    // Both rooms are typed as P1, but once an id is present the names no longer count: R1 and R2
    // differ.
    expect(findConflicts(inR1, [{ ...other, room: 'P1', roomId: 'R2' }])).toEqual([]);
    const byName = (a: { room?: unknown }, b: { room?: unknown }) => a.room === b.room;
    // The other session has no room id, so the default test would call the rooms different; the
    // caller's own test replaces it. The empty skip id leaves nothing out.
    expect(findConflicts(inR1, [{ ...other, room: 'P1' }], '', byName)).toMatchObject([{ kind: ['phòng'] }]);
  });
});

test('each clash is one sentence', () => {
  const clashes = [
    { id: 'a', kind: ['lớp', 'giáo viên', 'phòng'], session: { ...wanted, id: 'a' } },
    { id: 'b', kind: ['giáo viên'], session: { startMin: 1080, endMin: 1170 } },
  ];
  expect(conflictText(clashes)).toBe(
    'Trùng lớp và giáo viên và phòng với buổi K1 ngày 2026-09-21 18:00–19:30 tại P1. ' +
      'Trùng giáo viên với buổi ? ngày ? 18:00–19:30.',
  );
});

test('a session with attendance or logs is not moved', () => {
  // The two counts are added and a missing one counts as 0: 0 + 2 and 1 + 0 lock the session,
  // while 0, an empty record and undefined do not.
  const counts = [{ attendance: 0, sessionLogs: 2 }, { attendance: 1 }, { attendance: 0 }, {}, undefined];
  expect(counts.map((count) => lockedByHistory({}, count).locked)).toEqual([true, true, false, false, false]);
  expect(lockedByHistory({}, {})).toEqual({ locked: false, reason: '' });
});

describe('a teacher for one session', () => {
  const substitute = {
    ok: true,
    substitute: true,
    kind: 'substitute',
    audit: 'Dạy thay — không đổi giáo viên chính của lớp',
  };
  const ofClass = { ok: true, substitute: false, kind: 'class', audit: 'Giáo viên lớp' };
  // With the room emptied, the teacher is all that clashes, and the sentence in `refused` ends
  // without a place.
  const clash = { ...other, staffUid: 'u1', room: '' };
  const refused = {
    ok: false,
    reason: 'Trùng giáo viên với buổi K2 ngày 2026-09-21 18:00–19:30.',
    substitute: true,
    conflicts: [{ id: 's2', kind: ['giáo viên'], session: clash }],
  };

  test.each([
    [
      'nobody chosen',
      { staffUid: '', want: wanted },
      { ok: false, reason: 'Chọn giáo viên dạy buổi này.', substitute: false },
    ],
    ['one of the class', { staffUid: 'u1', classStaffUids: ['u1'], want: wanted }, ofClass],
    ['one from outside', { staffUid: 'u1', classStaffUids: ['u9'], want: wanted }, substitute],
    ['a class without teachers', { staffUid: 'u1', classStaffUids: [], want: wanted }, ofClass],
    ['a clash', { staffUid: 'u1', want: wanted, others: [clash] }, refused],
    ['a clash, the session in the question itself', { ...wanted, others: [clash] }, refused],
    ['a clash with itself', { ...wanted, others: [clash], sessionId: 's2' }, ofClass],
  ])('%s', (_, question, decision) => {
    expect(decideSubstitute(question)).toEqual(decision);
  });
});
