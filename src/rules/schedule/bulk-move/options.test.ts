/*
 * Pins down how typed options become a checked move, how that move is applied to one session, and
 * how a signature of the inputs is built. The refusals compare whole answers, so the wording of a
 * reason is part of what is tested. No clock is read: the dates are fixed.
 */
import { describe, expect, test } from 'vitest';
import { addDays, inputSig, targetOf, toMin, validateOpts } from './options';

const shiftText = 'Nhập số ngày dịch (số nguyên, có thể âm; 0 nếu chỉ đổi giờ / GV / phòng).';
const wrongTimes = 'Giờ mới chưa đúng: giờ kết thúc phải sau giờ bắt đầu.';
const oneTime = 'Đổi giờ thì nhập đủ giờ bắt đầu và kết thúc (bỏ trống cả hai để giữ giờ từng buổi).';
/**
 * The move that changes nothing; the cases below spread it and override what they ask for.
 */
const keep = { shiftDays: 0, startMin: null, endMin: null, staffUid: null, roomId: null };

describe('the change that is asked for', () => {
  // The first failed check gives the reason, so each row is valid up to the check it aims at. In
  // the last row staffUid has no staffMode of 'set', so it is ignored and nothing is left to
  // change.
  test.each([
    ['no shift', {}, shiftText],
    ['a word', { shiftDays: 'abc' }, shiftText],
    ['half a day', { shiftDays: '1.5' }, shiftText],
    ['more than a year', { shiftDays: '-367' }, 'Dịch tối đa 366 ngày.'],
    ['a start alone', { shiftDays: 7, start: '18:00' }, oneTime],
    ['no such time', { shiftDays: 7, start: '18:00', end: '24:00' }, wrongTimes],
    ['the end first', { shiftDays: 7, start: '18:00', end: '18:00' }, wrongTimes],
    ['no teacher', { shiftDays: 7, staffMode: 'set' }, 'Chọn giáo viên mới hoặc để “Giữ GV từng buổi”.'],
    ['no room', { shiftDays: 7, roomMode: 'set' }, 'Chọn phòng mới hoặc để “Giữ phòng từng buổi”.'],
    ['nothing', { shiftDays: '-0', staffUid: 'u1' }, 'Chưa có thay đổi nào (ngày / giờ / GV / phòng).'],
  ])('%s is refused', (_, options, reason) => {
    expect(validateOpts(options)).toEqual({ ok: false, reason });
  });

  test.each([
    ['a week on', { shiftDays: ' +7 ' }, { ...keep, shiftDays: 7 }],
    ['a year back', { shiftDays: '-366' }, { ...keep, shiftDays: -366 }],
    [
      'other times',
      { shiftDays: '-0', start: '9:00', end: '10:30' },
      { ...keep, startMin: 540, endMin: 630 },
    ],
    [
      'another teacher and room',
      { shiftDays: 0, staffMode: 'set', staffUid: 'u2', roomMode: 'set', roomId: 'r9' },
      { ...keep, staffUid: 'u2', roomId: 'r9' },
    ],
  ])('%s is taken', (_, options, value) => {
    expect(validateOpts(options)).toEqual({ ok: true, reason: '', value });
  });
});

test('times may have a one-digit hour', () => {
  // 9:05 is 9 * 60 + 5 = 545. The others fail on the hour above 23, the single-digit minute, the
  // minute above 59 and the missing digits.
  expect([' 9:05 ', '09:05', '24:00', '9:5', '9:60', ''].map(toMin)).toEqual([
    545,
    545,
    null,
    null,
    null,
    null,
  ]);
  expect([addDays('2026-12-31', 1), addDays('2026-12-31'), addDays('', 1)]).toEqual([
    '2027-01-01',
    '2026-12-31',
    '',
  ]);
});

describe('where a session would stand', () => {
  const session = {
    id: 's1',
    classId: 'A1',
    date: '2026-10-05',
    startMin: 1080,
    endMin: 1170,
    slot: '18:00–19:30',
    room: 'P.201',
    staffUid: 'u1',
    status: 'scheduled',
  } as const;
  // Seven days after 5 October. The session has no roomId, which becomes an empty string, and its
  // typed room stays because no new room was chosen.
  const moved = { ...session, date: '2026-10-12', roomId: '' };

  test.each([
    ['a week on', { ...keep, shiftDays: 7 }, moved],
    [
      'with all else changed',
      { shiftDays: 7, startMin: 540, endMin: 630, staffUid: 'u2', roomId: 'r9' },
      { ...moved, startMin: 540, endMin: 630, slot: '09:00–10:30', staffUid: 'u2', roomId: 'r9', room: '' },
    ],
  ])('%s', (_, move, target) => {
    expect(targetOf(session, move)).toEqual(target);
  });
});

test('the signature names the class, the selection and the change', () => {
  const options = { shiftDays: ' 7 ', start: '18:00', end: '19:30', roomMode: 'set', roomId: 'r9' };
  const ids = ['s2', 's1'];
  // The ids come out sorted and the shift trimmed. The teacher is left out because staffMode is
  // not 'set'.
  expect(inputSig('A1', ids, { ...options, staffUid: 'u1' })).toBe('A1|s1,s2|7|18:00|19:30|keep|r:r9');
  // Blank options keep their empty places between the bars, so a value can not slide into its
  // neighbour's position.
  expect(inputSig('A1', [], { staffMode: 'set', staffUid: 'u1' })).toBe('A1|||||s:u1|keep');
  // Sorting for the signature must leave the caller's own array in its order.
  expect(ids).toEqual(['s2', 's1']);
});
