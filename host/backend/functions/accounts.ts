/** Roles, employment and sign-in locks. */
import type { Unread } from '../../../src/common/record';
import { trimmed } from '../../../src/common/text';
import { opFingerprint as roleFingerprint } from '../../../src/rules/enrolment';
import { NAME_MAX } from '../../../src/rules/people';
import {
  decideAdminGrant,
  decideAdminRevoke,
  decideAuthLock,
  decideRestore,
  opFingerprint,
} from '../../../src/rules/staff';
import { malformed } from '../refusal';
import { admins, allowed, type Callables, missing, refused } from './ground/callable';
import type { Work } from './ground/work';

/** What the staff rules ask about the account that is to change. */
export function accountQuestion(work: Work, uid: unknown) {
  return {
    target: work.row('users', uid),
    actorUid: work.me.uid,
    users: work.rows('users', ({ role }) => role === 'admin'),
  };
}

function accountWrite(
  change: (question: ReturnType<typeof accountQuestion>, uid: string, work: Work) => void,
) {
  return {
    roles: admins,
    fingerprint: opFingerprint,
    answer(input: Unread, work: Work) {
      const uid = trimmed(input.uid);
      const question = accountQuestion(work, uid);
      if (!question.target) throw missing('Không tìm thấy hồ sơ tài khoản');
      change(question, uid, work);
      work.audit = { uid };
      return { ok: true };
    },
  };
}

function lock(work: Work, uid: string, authDisabled: boolean): void {
  work.draft.patch('users', uid, { authDisabled });
  work.draft.put(work.call.accounts.disabling(uid, authDisabled));
}

export const accounts: Callables<
  'adminAssignRole' | 'adminGrant' | 'adminRevoke' | 'authLock' | 'authUnlock' | 'staffRestore'
> = {
  adminGrant: accountWrite(() => allowed(decideAdminGrant())),

  adminRevoke: accountWrite((question, uid, { draft }) => {
    for (const { patch } of allowed(decideAdminRevoke(question)).writes) draft.patch('users', uid, patch);
  }),

  staffRestore: accountWrite((question, uid, { draft }) => {
    for (const { patch } of allowed(decideRestore(question)).writes) draft.patch('users', uid, patch);
  }),

  authLock: accountWrite((question, uid, work) =>
    lock(work, uid, allowed(decideAuthLock(question)).authDisabled),
  ),
  authUnlock: accountWrite((_, uid, work) => lock(work, uid, false)),

  adminAssignRole: {
    roles: admins,
    fingerprint: roleFingerprint,
    answer(input, work) {
      const role = (['hv', 'ph', 'gv'] as const).find((known) => known === input.role);
      if (!role) throw malformed('Chỉ cấp vai trò học viên, phụ huynh hoặc giáo viên.');
      const account = work.call.accounts.byEmail(trimmed(input.email));
      if (!account)
        throw missing('Chưa có tài khoản đăng nhập với email này. Thao tác này không tạo tài khoản.');
      const { uid, email } = account;
      const stored = work.row('users', uid);
      if (stored?.role === 'admin') throw refused('Không đổi vai trò quản trị ở đây.');
      const hasStopped = stored?.active === false;
      if (stored?.role === 'gv' && role !== 'gv' && !hasStopped) {
        throw refused('Không đổi vai trò giáo viên ở đây — bàn giao và ngừng công tác trước.');
      }
      const name = trimmed(input.name) || stored?.name || account.name;
      if (!name || name.length > NAME_MAX) throw malformed(`Nhập họ tên, tối đa ${NAME_MAX} ký tự.`);
      work.draft.patch('users', uid, {
        ...(!stored && { uid, email, active: true, classes: [] }),
        ...(stored?.role === 'gv' && role !== 'gv' && { active: true }),
        role,
        name,
      });
      work.audit = { uid, result: role };
      return { uid, role };
    },
  },
};
