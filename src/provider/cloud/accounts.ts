import type { Unread } from '../../common/record';
import { text, trimmed } from '../../common/text';
import type { User } from '../../records';
import type { Row, UserFilters, UserRow } from '../contract';
import type { Cloud } from './core/cloud';
import { refuseWith } from './core/errors';
import { couldBeId, distinctIds, inChunks, joined, pageSize } from './core/lists';
import type { Room } from './core/operations';
import { isKnownRole } from './core/sign-in';
import type { Database } from './platform/database';

const editable = ['name', 'phone', 'role', 'active'];
const unknownRole = 'Vai trò không hợp lệ';

export const noDirectoryPage = { rows: [], cursor: null, done: true, size: 0 };

const userRow = ({ id, ...stored }: Row<User>): UserRow => ({ ...stored, uid: id });

function matching(db: Database, { role, roles, active }: UserFilters) {
  const users = db.users.filter({ role, active: typeof active === 'boolean' ? active : null });
  return !role && roles?.length ? users.where('role', 'in', distinctIds(roles).slice(0, 10)) : users;
}

export function accounts(cloud: Cloud) {
  return {
    async userOf(uid) {
      const found = await cloud.needDb().users.doc(uid).read();
      return found && userRow(found);
    },

    async usersByIds(uids) {
      const ids = distinctIds(uids);
      if (ids.length === 0) return [];
      const { users } = cloud.needDb();
      const readable = (chunk: readonly string[]) =>
        users
          .where('id', 'in', chunk)
          .rows()
          .catch(() => []);
      return (await inChunks(ids, readable, 10)).map((user) => ({
        uid: user.id,
        name: text(user.name),
        email: text(user.email),
        role: user.role ?? '',
        active: user.active !== false,
        classes: user.classes ?? [],
      }));
    },

    async listUsersPage(filters = {}) {
      const db = cloud.needDb();
      if (!cloud.isAdmin) return noDirectoryPage;
      const page = await matching(db, filters)
        .orderBy('name')
        .after(filters.cursor)
        .take(pageSize(filters.limit));
      return { ...page, rows: page.rows.map(userRow), size: page.rows.length };
    },

    async searchUsersPage(filters = {}) {
      const typed = trimmed(filters.q);
      if (!typed) return cloud.data.listUsersPage(filters);
      const db = cloud.needDb();
      if (!cloud.isAdmin) return { ...noDirectoryPage, search: true };
      const size = pageSize(filters.limit);
      const users = matching(db, filters);
      const [byName, byEmail, byId] = await Promise.all([
        users.startsWith('name', typed).orderBy('name').after(filters.cursor).take(size),
        users.equal({ email: typed }).limit(size).rows(),
        couldBeId(typed, 128)
          ? db.users
              .doc(typed)
              .read()
              .catch(() => null)
          : null,
      ]);
      const rows = (await joined(byName.rows, byEmail, [byId])).map(userRow);
      // Some keyboards and copied lists write a letter and its mark apart.
      const together = typed.normalize();
      if (rows.length === 0 && together !== typed)
        return cloud.data.searchUsersPage({ ...filters, q: together });
      return { ...byName, rows, size: rows.length, search: true };
    },

    async countUsers(filters = {}) {
      if (!cloud.isLive || !cloud.isAdmin) return null;
      return matching(cloud.needDb(), filters)
        .count()
        .catch(() => null);
    },

    async setRole(uid, role) {
      if (!isKnownRole(role)) throw new Error(unknownRole);
      return cloud.data._writeUserAdminPatch(uid, { role }, ['role'], 'setRole');
    },

    async adminUpdateUser(uid, patch) {
      refuseWith(trimmed(uid) ? patchFault(patch ?? {}) : 'Thiếu mã người dùng');
      return cloud.data._writeUserAdminPatch(trimmed(uid), patch, Object.keys(patch), 'adminUpdateUser');
    },

    async _writeUserAdminPatch(uid, patch, keys, action = 'adminUpdateUser') {
      const db = cloud.needDb();
      const [user, receipt] = [db.users.doc(uid), db.auditLog.newDoc()];
      await db.transaction(async (transaction) => {
        const [stored, done] = await Promise.all([transaction.read(user), transaction.read(receipt)]);
        if (done) return;
        refuseWith(stored ? forTheServer(stored, patch) : 'Không tìm thấy hồ sơ tài khoản');
        transaction.update(user, { ...patch, updatedAt: db.now() });
        transaction.set(receipt, db.auditEntry(action, { targetUid: uid, keys }));
      });
    },

    adminAssignRole: (input) => cloud.data.callTrustedOp('adminAssignRole', input),
  } satisfies Room;
}

function patchFault(patch: Unread): string | null {
  const keys = Object.keys(patch);
  const foreign = keys.find((key) => !editable.includes(key));
  if (foreign !== undefined) return `Không được sửa trường "${foreign}" ở màn này`;
  if (keys.length === 0) return 'Không có gì để lưu';
  if ('role' in patch && !isKnownRole(patch.role)) return unknownRole;
  return 'active' in patch && typeof patch.active !== 'boolean' ? 'Trạng thái phải là true hoặc false' : null;
}

/** A change of staff touches their classes, or the number of administrators left, which only the server can weigh. */
function forTheServer(stored: Partial<User>, patch: Unread): string | null {
  const { role, active } = { ...stored, ...patch };
  if ('staffClassCount' in patch) return 'Không sửa staffClassCount từ trình duyệt.';
  if (stored.role === 'admin' && (role !== 'admin' || active === false)) {
    return 'Không thể hạ hoặc khóa quản trị từ đây. Thao tác này phải do máy chủ thực hiện và kiểm số quản trị còn lại.';
  }
  if (stored.role === 'gv' && patch.active === false) {
    return 'Chưa ngừng được giáo viên hoặc quản trị. Hệ thống đang chờ phần xử lý phía máy chủ.';
  }
  if (stored.role === 'gv' && role !== 'gv') return 'Không đổi vai trò giáo viên từ trình duyệt.';
  return role === 'admin' && stored.role !== 'admin' ? 'Không cấp vai trò quản trị từ trình duyệt.' : null;
}
