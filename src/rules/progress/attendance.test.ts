/*
 * Exercises the path from raw attendance rows to a summary: statuses and session keys are read,
 * one row is kept per learner and session, make-ups are weighed against the sessions they replace,
 * and the rest is counted. The row helper fills in one present learner in lesson 7 of class A, so
 * a case shows just what differs. The order of rows matters in several tests, as ties go to the
 * first.
 */
import { describe, expect, test } from 'vitest';
import { isMakeupRecord } from '../../common/centre/makeup-record';
import type { Attendance } from '../../records';
import {
  countableAttendance,
  currentAttendanceRows,
  latestMarks,
  learnerDoneCard,
  summarizeAttendance,
} from './attendance';
import { stableSessionKey } from './keys';
import { classifyAttendance } from './makeup';
import { canonStatus, statusLabel } from './status';

type Row = Partial<Attendance>;

function row(id: string, more: Row = {}): Row {
  return { id, classId: 'A', sessionNo: 7, studentUid: 'u', status: 'present', atMs: 100, ...more };
}

// Codes and Vietnamese words are both accepted, whatever their case and outer spaces.
// 'constructor' is a name plain objects inherit and still has to read as no status.
test.each([
  [' MUỘN ', 'late', 'Đi muộn'],
  ['Có mặt ', 'present', 'Có mặt'],
  ['excused', 'excused', 'Có phép'],
  ['Đến muộn', '', ''],
  ['constructor', '', ''],
  [null, '', ''],
])('reads the status %j', (raw, code, label) => {
  expect([canonStatus(raw), statusLabel(raw)]).toEqual([code, label]);
});

// A readable number wins over the session id, and 0 is one; other text counts when there is no
// session id.
test.each([
  ['A', 'S', '07', 'A#7'],
  ['A', 'S', 0, 'A#0'],
  ['A', 'S', 'Extra', 'A@S'],
  ['A', '', 'Extra', 'A#Extra'],
  ['A', 'S', null, 'A@S'],
  ['A', null, '', ''],
  ['', 'S', 7, ''],
])('counts class %j, session %j, number %j under %j', (classId, sessionId, sessionNo, key) => {
  expect(stableSessionKey(classId, sessionId, sessionNo)).toBe(key);
});

test('knows a make-up record by its whole id', () => {
  // The refused ids lack the m part, break it with a hyphen, leave it empty or add a part at the
  // end.
  const ids = ['A_7_mX9_u', 'A_7_u', 'A_7_mX-9_u', 'A_7_m_u', 'A_7_mX9_u_1'];
  expect(ids.filter((id) => isMakeupRecord({ id }))).toEqual(['A_7_mX9_u']);
});

test("the latest marks are the furthest lesson's, and a make-up's in the place of its session's", () => {
  // Lesson 7 wins over lesson 6 despite the later time of the latter, and lesson 9 belongs to
  // another class. For u the make-up's late replaces absent.
  const rows = [
    row('late', { sessionNo: 6, atMs: 900 }),
    row('A_7_u', { status: 'absent' }),
    row('A_7_mX_u', { sessionId: 'X', status: 'late' }),
    row('A_7_v', { studentUid: 'v', status: 'Có phép' }),
    row('other', { classId: 'B', sessionNo: 9 }),
  ];
  const marks = new Map([
    ['u', 'late'],
    ['v', 'Có phép'],
  ]);
  expect([latestMarks(rows, 'A'), latestMarks(rows, 'C').sessionNo]).toEqual([
    { sessionNo: 7, statusOf: marks },
    0,
  ]);
});

describe('the current row of a slot', () => {
  // In the third row ?? keeps the 0, so 0 is compared with 100 and the atMs of 900 is not read. In
  // the last, NaN differs from 5 but 5 is not greater than NaN, so the first row stays and version
  // 9 is not looked at.
  test.each<[string, Row, Row, 'first' | 'second']>([
    ['marked as current though older', { current: true }, { updatedAtMs: 900 }, 'first'],
    ['saved later', { updatedAtMs: 200 }, { updatedAtMs: 300 }, 'second'],
    ['a present 0 stands before the first save', { updatedAtMs: 0, atMs: 900 }, { atMs: 100 }, 'second'],
    ['the higher version at equal times', { version: 1 }, { version: 2 }, 'second'],
    ['the first of two equals', {}, {}, 'first'],
    ['the first when a time is unreadable', { atMs: Number.NaN }, { atMs: 5, version: 9 }, 'first'],
  ])('%s', (_name, first, second, expected) => {
    const rows = [row('first', first), null, row('second', second)];
    expect(currentAttendanceRows(rows).map(({ id }) => id)).toEqual([expected]);
  });
});

describe('attendance around a cancelled session and its make-up', () => {
  // The ids matter: the mX1 and mX2 parts mark two of these rows as make-ups of lesson 7, while
  // noSession has no session id to look up.
  const off = row('A_7_u', { sessionId: 'old' });
  const makeup = row('A_7_mX1_u', { sessionId: 'X1', atMs: 200 });
  const laterMakeup = row('A_7_mX2_u', { sessionId: 'X2', atMs: 300 });
  const noSession = row('A_7_u2');
  const cancelled = { status: 'cancelled', makeupBy: 'X1' };
  const live = { status: 'scheduled', makeupOf: 'old' };

  test.each([
    ['held at the make-up', [off, makeup], { old: cancelled, X1: live }, ['off', 'count']],
    ['make-up to come', [off], { old: cancelled, X1: live }, ['pending']],
    ['no make-up', [off], { old: { status: 'cancelled' } }, ['off']],
    [
      'make-up cancelled',
      [off, makeup],
      { old: cancelled, X1: { status: 'cancelled' } },
      ['off', 'mkCancelled'],
    ],
    ['two live make-ups', [makeup, laterMakeup], { X1: live, X2: live }, ['mkCancelled', 'count']],
    ['states unknown', [off, makeup, noSession], {}, ['unknown', 'unknown', 'count']],
    ['no make-up in sight', [off, noSession], {}, ['count', 'count']],
    ['another learner', [makeup, row('A_7_v', { studentUid: 'v' })], { X1: live }, ['count', 'count']],
  ])('%s', (_name, rows, states, expected) => {
    // Text keys such as these keep the order in which they were added, so the classes can be
    // compared by position.
    expect(Object.values(classifyAttendance(rows, states))).toEqual(expected);
  });

  test('without states the make-up record replaces the other, with empty ones none of them counts', () => {
    expect(countableAttendance([off, makeup])).toEqual([makeup]);
    // An empty map makes both rows unknown, and unknown rows do not count.
    expect(countableAttendance([off, makeup], {})).toEqual([]);
  });
});

describe('summary', () => {
  // Rows 3 and 4 are two learners in one session, and row 5 has no date: five marks in four
  // sessions, or three marks for u between 100 and 300.
  const rows = [
    row('1', { sessionNo: 1, atMs: 100 }),
    row('2', { sessionNo: 2, atMs: 200, status: 'Đi muộn' }),
    row('3', { sessionNo: 3, atMs: 300, status: 'absent' }),
    row('4', { sessionNo: 3, atMs: 300, studentUid: 'v' }),
    row('5', { sessionNo: 4, atMs: undefined }),
  ];
  const period = {
    dateField: 'atMs',
    dateLabel: 'ngày ghi nhận buổi',
    fromMs: 100,
    toMs: 300,
    period: 'theo ngày ghi nhận buổi',
    note: 'Mốc lọc: ngày ghi nhận buổi (`atMs`)',
  };

  test('of a learner in a period, both bounds included', () => {
    expect(summarizeAttendance(rows, { studentUid: 'u', fromMs: 100, toMs: 300 })).toEqual({
      empty: false,
      mode: 'student',
      recorded: 3,
      present: 2,
      marks: 3,
      presentMarks: 2,
      label: '2/3 buổi có mặt',
      detail: '2/3 buổi có mặt',
      ...period,
    });
  });

  test('of a class over everything, rows without a date included', () => {
    expect(summarizeAttendance(rows, { classId: 'A' })).toEqual({
      empty: false,
      mode: 'class',
      recorded: 4,
      present: 4,
      marks: 5,
      presentMarks: 4,
      label: '4/5 lượt có mặt',
      detail: '4/5 lượt điểm danh · 4 buổi đã ghi nhận',
      ...period,
      fromMs: null,
      toMs: null,
      period: 'toàn bộ dữ liệu đã ghi',
      note: 'Mốc lọc: ngày ghi nhận buổi · toàn bộ',
    });
  });

  test('of nothing', () => {
    const empty = summarizeAttendance(undefined, { studentUid: 'u' });
    expect(empty).toMatchObject({ empty: true, label: 'Chưa có điểm danh', detail: '0/0 buổi đã ghi nhận' });
    expect(summarizeAttendance([], null)).toMatchObject({ empty: true, detail: '0/0 lượt điểm danh' });
    expect(learnerDoneCard(empty)).toEqual({ value: 'Chưa có điểm danh', caption: '' });
  });
});
