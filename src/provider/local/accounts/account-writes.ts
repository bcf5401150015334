/*
 * Edits accounts in the offline store. A role change runs through the general account update, so
 * both meet the same last-administrator guard before anything is saved.
 */
import type { Unread } from '../../../common/record';
import type { DataOperations } from '../../contract';
import type { Core } from '../core/core';
import { refusal } from '../core/failure';
import { adminOnly, plain, save } from '../core/writing';

/** What administrators change in an account: its fields and its role. */
export function accountWrites(core: Core) {
  return {
    async adminUpdateUser(uid, patch) {
      if (!uid) throw refusal('Thiếu tài khoản cần sửa.');
      const changed = plain(patch);
      if (core.rights.roleNeed(adminOnly) && endsLastAdministrator(core, uid, changed)) {
        throw refusal('Không khóa hoặc hạ quản trị viên cuối cùng');
      }
      // `id` and `uid` follow the patch, so fields in it cannot turn the write to another account.
      return save(core, 'users', { ...changed, id: uid, uid }, adminOnly);
    },

    async setRole(uid, role) {
      return core.call('adminUpdateUser', uid, { role });
    },
  } satisfies Partial<DataOperations>;
}

/** Without an administrator left, nobody could undo the change. */
function endsLastAdministrator(core: Core, uid: string, patch: Unread): boolean {
  const isAdministrator = (row: Unread) =>
    row.role === 'admin' && row.active !== false && row.authDisabled !== true;
  const administrators = core.store.entries('users').filter(([, row]) => isAdministrator(row));
  const [last, ...others] = administrators;
  // The patch is laid over the stored row and the result judged again: a new phone leaves an
  // administrator, `active: false` or the role `gv` does not.
  return last?.[0] === uid && others.length === 0 && !isAdministrator({ ...last[1], ...patch });
}
