/*
 * Pins down the decisions on stopping, locking, demoting and restoring staff accounts. Each
 * decision takes plain data and answers with either a refusal and its details or the outcome, in
 * some cases with the user writes to make. The fixtures differ in role and sign-in lock, and a
 * fixed clock makes the cases about terms and sessions repeatable.
 */
import { expect, test } from 'vitest';
import { decideAdminRevoke, decideAuthLock, decideRestore, decideStop } from './accounts';

const boss = { uid: 'boss', role: 'admin', active: true };
/**
 * Still employed but unable to sign in, so this account must not count as a remaining
 * administrator.
 */
const locked = { uid: 'locked', role: 'admin', active: true, authDisabled: true };
const second = { uid: 'second', role: 'admin', active: true };
const lan = { uid: 'lan', role: 'gv', active: true };
const refused = (reason: string, details = {}) => ({ ok: false, reason, ...details });
/**
 * Months count from 0 in `Date.UTC`, so 2 is March, and 03:00 UTC is 10:00 at UTC+7.
 */
const now = Date.UTC(2026, 2, 2, 3); // 10:00 on 2 March in Vietnam

// A known operation id is answered before the account is looked up. The id `constructor` must not
// pass as known just because every plain object inherits that name. A term starting at `now + 1`
// already holds the class, whereas one with `until: now` is over, even with `lan` still in
// `staffUids`. Yesterday's session and another teacher's don't block the stop.
test.each([
  [
    'a retry, though the account is gone',
    { opId: 'op', seenOps: { op: true } },
    { ok: true, idempotent: true, opId: 'op' },
  ],
  [
    'an operation named like a built-in',
    { opId: 'constructor', seenOps: {} },
    refused('Không tìm thấy hồ sơ tài khoản'),
  ],
  ['oneself', { target: lan, actorUid: 'lan' }, refused('Không tự ngừng công tác khi đang đăng nhập')],
  [
    'the locked one of two administrators',
    { target: locked, users: [boss, locked], actorUid: 'boss' },
    refused('Không ngừng quản trị viên cuối cùng'),
  ],
  [
    'a teacher whose term begins next week',
    {
      target: lan,
      nowMs: now,
      classes: [{ id: 'x', staffUids: [], staffTerms: { lan: { from: now + 1 } } }],
    },
    refused('Còn lớp cần bàn giao từ danh sách classes.staffUids', { classCount: 1, classIds: ['x'] }),
  ],
  [
    'a teacher who substitutes tomorrow',
    { target: lan, nowMs: now, futureSessions: [{ id: 's', date: '2026-03-03', staffUid: 'lan' }] },
    refused('Còn buổi tương lai cần bàn giao hoặc hủy trước khi ngừng', { sessionCount: 1 }),
  ],
  [
    'a teacher whose last term is over',
    {
      target: lan,
      opId: 'op',
      nowMs: now,
      classes: [{ code: 'B1', staffUids: ['lan'], staffTerms: { lan: { until: now } } }],
      futureSessions: [
        { id: 's', date: '2026-03-01', staffUid: 'lan' },
        { id: 't', date: '2026-03-03', staffUid: 'minh' },
      ],
    },
    {
      ok: true,
      opId: 'op',
      employmentActive: false,
      authLock: false,
      writes: [{ col: 'users', id: 'lan', patch: { active: false } }],
    },
  ],
])('stopping %s', (_, options, answer) => {
  expect(decideStop(options)).toEqual(answer);
});

test('the last administrator who can sign in stays', () => {
  const users = [boss, locked];
  expect(decideAuthLock({ target: boss, users, actorUid: 'x' })).toEqual(
    refused('Không khóa đăng nhập quản trị viên cuối cùng'),
  );
  // Even demoting the locked account is refused here, as `boss` alone can sign in; with `second`
  // added, the lock and the demotion of `boss` both pass.
  expect(decideAdminRevoke({ target: locked, users })).toEqual(refused('Không hạ quản trị viên cuối cùng'));
  expect(decideAuthLock({ target: boss, users: [...users, second] })).toEqual({
    ok: true,
    authDisabled: true,
    employmentUnchanged: true,
  });
  expect(decideAdminRevoke({ target: boss, users: [...users, second] })).toEqual({
    ok: true,
    writes: [{ col: 'users', id: 'boss', patch: { role: 'gv' } }],
  });
  // Restoring only sets the account active again; classes handed over before are not given back.
  expect(decideRestore({ target: lan })).toEqual({
    ok: true,
    restoreClasses: false,
    writes: [{ col: 'users', id: 'lan', patch: { active: true } }],
  });
});
