/*
 * Checks the Vietnamese texts for one session: the rows of facts for each role, the wording for a
 * teacher and the sentence after a failed save. Rows are compared as a list where their order
 * counts, and through `shown` where only the texts do. The failures separate a lost answer, after
 * which the session may be stored, from messages that are passed on.
 */
import { describe, expect, test } from 'vitest';
import { unconfirmed } from '../../../common/outcome';
import { sessionFactRows, staffLabel } from './detail';
import { errorText } from './error-text';

const session = {
  classId: 'K1',
  date: '2026-09-21',
  startMin: 1080,
  endMin: 1170,
  staffUid: 'u1',
  status: 'cancelled',
  cancelReason: 'Mưa bão',
};
const shown = (facts: readonly { label: string; value: string }[]) =>
  Object.fromEntries(facts.map(({ label, value }) => [label, value]));

describe('the facts of a session', () => {
  test('all of them, in their order', () => {
    const place = { roomId: 'R1', room: 'P.201', campusLabel: 'Cơ sở 1' };
    // `u1` is not among the class teachers, here only `u2`, so the assignment reads `Dạy thay`.
    expect(sessionFactRows('admin', { ...session, ...place }, 'Cô Lan', ['u2'])).toEqual([
      { label: 'Lớp', value: 'K1' },
      { label: 'Ngày', value: 'Thứ hai 21/9 · 2026-09-21' },
      { label: 'Giờ', value: '18:00–19:30' },
      { label: 'Giáo viên', value: 'Cô Lan' },
      { label: 'Phân công', value: 'Dạy thay' },
      { label: 'Phòng', value: 'Cơ sở 1 · P.201' },
      { label: 'Trạng thái', value: 'Đã hủy' },
      { label: 'Lý do hủy', value: 'Mưa bão' },
    ]);
  });

  test('a teacher sees no reason, and no assignment while the class has no known teachers', () => {
    // The session still carries its `cancelReason`; the role alone keeps it out of the rows. The
    // empty name falls back to the general word for a teacher.
    expect(shown(sessionFactRows('gv', { ...session, room: 'P1' }, '', []))).toEqual({
      Lớp: 'K1',
      Ngày: 'Thứ hai 21/9 · 2026-09-21',
      Giờ: '18:00–19:30',
      'Giáo viên': 'Giáo viên',
      Phòng: 'P1 (ghi tay, chưa gắn danh mục)',
      'Trạng thái': 'Đã hủy',
    });
  });

  // A room id counts as a room even when no name is known.
  test.each([
    [{ roomId: 'R1' }, 'Phòng'],
    [{ roomId: 'R1', room: 'P.201' }, 'P.201'],
    [{}, 'Chưa có phòng'],
  ])('the place %j', (place, value) => {
    expect(shown(sessionFactRows('hv', { ...session, ...place })).Phòng).toBe(value);
  });

  test('none without a session', () => {
    expect(sessionFactRows('admin', null)).toEqual([]);
  });
});

test('a teacher is never shown as a uid', () => {
  // A name of spaces counts as unknown, and the wording then depends on the role.
  expect([
    staffLabel('hv', 'u1', ' Cô Lan '),
    staffLabel('admin', ''),
    staffLabel('admin', 'u1', ' '),
    staffLabel('ph', 'u1'),
  ]).toEqual(['Cô Lan', 'Chưa gán', 'Không còn trong danh sách', 'Giáo viên']);
});

const lost =
  'Mất kết nối nên chưa rõ buổi học đã lưu hay chưa. Kiểm tra mạng rồi bấm lưu lại — hệ thống không tạo buổi trùng.';

// `internal` means a lost connection only as the whole message or before a bracket; within a
// sentence it is plain text. A number in brackets at the end is cut off, and if nothing else
// remains, the general sentence is used.
test.each([
  [new TypeError('Failed to fetch'), lost],
  [{ message: 'internal' }, lost],
  [{ message: 'INTERNAL [500]' }, lost],
  [{ message: 'Lỗi', code: 'functions/unavailable' }, lost],
  [{ code: 'deadline-exceeded' }, lost],
  [unconfirmed(null), lost],
  [{ message: 'Lỗi internal của lớp' }, 'Lỗi internal của lớp'],
  [{ message: 'Lớp đã đóng. [400] ' }, 'Lớp đã đóng.'],
  [{ message: '[400]' }, 'Chưa lưu được buổi học.'],
  [undefined, 'Chưa lưu được buổi học.'],
])('the failure %j is told as a sentence', (error, sentence) => {
  expect(errorText(error)).toBe(sentence);
});
