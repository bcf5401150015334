/*
 * Checks the guard that collects every reason against changing an account's role or state. Each
 * case lays its own options over the same users, classes, enrolments and links, and the expected
 * reasons stand in the order of the guard's rule table. The last test covers the throwing wrapper,
 * which passes the same findings on with its error.
 */
import { expect, test } from 'vitest';
import { assertWrite, type GuardOptions, inspect } from './account-changes';

/**
 * `boss` is the only active administrator. `old` isn't counted, so stopping that account again
 * never raises the last-administrator reason, only the one for staff.
 */
const users = [
  { uid: 'boss', role: 'admin', active: true },
  { uid: 'old', role: 'admin', active: false },
  { uid: 'lan', role: 'gv', active: true },
  { uid: 'an', role: 'hv', active: true },
];
const classes = [{ staffUids: ['lan', 'minh'] }, { staffUids: ['lan'] }, { staffUids: ['minh'] }];
const enrollments = [
  { uid: 'an', status: 'active' },
  { uid: 'an', status: 'withdrawn' },
];
/**
 * Only the first link counts for `an`: the second has an empty parent and the third is still
 * pending. With one active enrolment this gives the counts of 1 and 1 expected below.
 */
const links = [
  { parentUid: 'me', studentUid: 'an', status: 'active' },
  { parentUid: '', studentUid: 'an', status: 'active' },
  { parentUid: 'me', studentUid: 'an', status: 'pending' },
];

const noAdminDemotion =
  'Không hạ quản trị từ trình duyệt. Cần backend tin cậy và đối chiếu số admin đang có.';
const lastAdmin = 'Không khóa hoặc hạ quản trị viên cuối cùng';
const serverStops =
  'Ngừng giáo viên hoặc quản trị cần backend tin cậy. Rules không đọc được lớp khi ghi users.';
const stillLearns =
  'Tài khoản còn ghi danh hoặc liên kết phụ huynh. Xác nhận bước hai trước khi đổi vai trò — không tự rút ghi danh.';

/**
 * The empty role is refused as invalid because it was passed at all, yet it doesn't count as a
 * change of role, so no further reason joins it.
 */
const cases: [string, GuardOptions, string[]][] = [
  ['nobody', {}, ['Thiếu mã người dùng', 'Không tìm thấy hồ sơ tài khoản']],
  [
    'the last administrator becomes a teacher',
    { uid: 'boss', patch: { role: 'gv' } },
    [noAdminDemotion, lastAdmin],
  ],
  [
    'the last administrator leaves by themselves',
    { uid: 'boss', actorUid: 'boss', patch: { active: false } },
    ['Không tự khóa tài khoản đang đăng nhập', lastAdmin, serverStops],
  ],
  ['a stopped administrator stays stopped', { uid: 'old', patch: { active: false } }, [serverStops]],
  [
    'a teacher with classes leaves',
    { uid: 'lan', patch: { active: false } },
    [serverStops, 'Còn 2 lớp chưa bàn giao'],
  ],
  [
    'a teacher becomes an administrator',
    { uid: 'lan', patch: { role: 'admin' } },
    [
      'Không cấp vai trò quản trị từ trình duyệt.',
      'Không đổi vai trò giáo viên từ trình duyệt khi chưa chứng minh bàn giao lớp.',
    ],
  ],
  ['an empty role', { uid: 'an', patch: { role: '' } }, ['Vai trò không hợp lệ']],
  ['a learner becomes a teacher', { uid: 'an', patch: { role: 'gv' } }, [stillLearns]],
  ['and again, confirmed', { uid: 'an', patch: { role: 'gv' }, confirmLeaveLearner: true }, []],
];
test.each(cases)('%s', (_, options, reasons) => {
  const answer = inspect({ users, classes, enrollments, links, ...options });
  // `toEqual` compares the order too, so moving a rule in the guard breaks these cases and also
  // changes which reason the wrapper throws first.
  expect([answer.ok, answer.reasons]).toEqual([!reasons.length, reasons]);
});

test('a refused write carries what the guard found', () => {
  const staffGuard = {
    ok: false,
    reasons: [stillLearns],
    classCount: 0,
    adminCount: 1,
    enrollCount: 1,
    linkCount: 1,
  };
  const write = () => assertWrite({ uid: 'an', patch: { role: 'gv' }, users, classes, enrollments, links });
  expect(write).toThrow(expect.objectContaining({ message: stillLearns, staffGuard }));
});
