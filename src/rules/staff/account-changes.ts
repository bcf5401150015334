/** Whether an administrator's page may ask to change an account's role or state, before the server is asked. */

import { isStaffRole } from '../../common/centre/staff-role';
import { filled, type Loose, list, type Rows } from '../../common/record';
import { text } from '../../common/text';
import type { ClassRecord, Enrollment, FamilyLink, User } from '../../records';

/** The changes to an account that an administrator's page may ask for. */
export interface AccountPatch {
  readonly active?: unknown;
  readonly role?: unknown;
}

export interface GuardOptions {
  readonly uid?: unknown;
  readonly patch?: AccountPatch | null;
  readonly users?: Rows<Loose<User>>;
  readonly classes?: Rows<Loose<ClassRecord>>;
  readonly enrollments?: Rows<Loose<Enrollment>>;
  readonly links?: Rows<Loose<FamilyLink>>;
  /** The signed-in user. */
  readonly actorUid?: unknown;
  /** The administrator knows that the account still learns or has family links. */
  readonly confirmLeaveLearner?: unknown;
}

export interface GuardResult {
  readonly ok: boolean;
  readonly reasons: readonly string[];
  readonly classCount: number;
  readonly adminCount: number;
  readonly enrollCount: number;
  readonly linkCount: number;
}

const isActiveAdmin = (user: Loose<User>) => user.role === 'admin' && user.active === true;

/** Locked sign-ins count here; the server, which knows of every lock, is stricter. */
export function countAdmins(accounts: Rows<Loose<User>>): number {
  return filled(accounts).filter(isActiveAdmin).length;
}

/** Every reason against the change, so that the page can explain it. The server decides all the same. */
export function inspect(options: GuardOptions = {}): GuardResult {
  const uid = text(options.uid);
  const { role, active } = options.patch ?? {};
  const user = filled(options.users).find((row) => text(row.uid) === uid);
  const isActor = Boolean(user && uid) && text(options.actorUid) === uid;
  const isStaff = isStaffRole(user?.role);
  const isLearnerSide = user?.role === 'hv' || user?.role === 'ph';
  const otherRole = Boolean(role) && role !== user?.role;
  const stops = active === false;
  const patched = { role: role === undefined ? user?.role : role, active: active ?? user?.active };

  const classCount = filled(options.classes).filter((row) => list(row.staffUids).includes(uid)).length;
  const adminCount = countAdmins(options.users);
  const enrollCount = filled(options.enrollments).filter(
    (row) => row.status === 'active' && row.uid === uid,
  ).length;
  const linkCount = filled(options.links).filter(
    ({ status, parentUid, studentUid }) =>
      status === 'active' && parentUid && studentUid && [parentUid, studentUid].includes(uid),
  ).length;

  const rules: readonly (readonly [boolean, string])[] = [
    [!uid, 'Thiếu mã người dùng'],
    [!user, 'Không tìm thấy hồ sơ tài khoản'],
    [role !== undefined && !['admin', 'gv', 'hv', 'ph'].includes(text(role)), 'Vai trò không hợp lệ'],
    [role === 'admin' && user?.role !== 'admin', 'Không cấp vai trò quản trị từ trình duyệt.'],
    [
      user?.role === 'admin' && otherRole,
      'Không hạ quản trị từ trình duyệt. Cần backend tin cậy và đối chiếu số admin đang có.',
    ],
    [
      user?.role === 'gv' && otherRole,
      'Không đổi vai trò giáo viên từ trình duyệt khi chưa chứng minh bàn giao lớp.',
    ],
    [isActor && stops, 'Không tự khóa tài khoản đang đăng nhập'],
    [isActor && user?.role === 'admin' && otherRole, 'Không tự hạ vai trò quản trị của chính mình'],
    [
      user !== undefined && isActiveAdmin(user) && !isActiveAdmin(patched) && adminCount <= 1,
      'Không khóa hoặc hạ quản trị viên cuối cùng',
    ],
    [
      stops && isStaff,
      'Ngừng giáo viên hoặc quản trị cần backend tin cậy. Rules không đọc được lớp khi ghi users.',
    ],
    [stops && classCount > 0, `Còn ${classCount} lớp chưa bàn giao`],
    [
      isLearnerSide && isStaffRole(role) && enrollCount + linkCount > 0 && !options.confirmLeaveLearner,
      'Tài khoản còn ghi danh hoặc liên kết phụ huynh. Xác nhận bước hai trước khi đổi vai trò — không tự rút ghi danh.',
    ],
  ];
  const reasons = rules.flatMap(([applies, reason]) => (applies ? [reason] : []));
  return { ok: !reasons.length, reasons, classCount, adminCount, enrollCount, linkCount };
}

/** Throws the first reason, with the whole result as `staffGuard`. */
export function assertWrite(options: GuardOptions = {}): GuardResult {
  const staffGuard = inspect(options);
  if (!staffGuard.ok) throw Object.assign(new Error(staffGuard.reasons[0]), { staffGuard });
  return staffGuard;
}
