import { isStaffRole } from '../../common/centre/staff-role';
import { isNumber } from '../../common/number';
import { filled, list, type Rows } from '../../common/record';
import { text } from '../../common/text';
import { type IdSet, inSet, type Refusal, refuse, type StaffClass, type StaffUser } from './answers';
import { vnNow } from './clock';
import { type StaffSession, type StaffSessions, sessionState } from './sessions';
import { classTerms, type Terms, termLiveOrFuture, termOf } from './terms';

type StaffUsers = Rows<StaffUser>;
type StaffClasses = Rows<StaffClass>;

/** A change to one stored record. The plan's writes are applied all or none. */
export interface StaffWrite {
  readonly col: 'users' | 'classes' | 'sessions';
  readonly id: string;
  readonly patch: Readonly<Record<string, unknown>>;
  /** On classes: all its teacher terms from now on. */
  readonly terms?: Terms;
}

interface AccountOptions {
  readonly target?: StaffUser | null;
  /** The administrator who asks. */
  readonly actorUid?: unknown;
  readonly users?: StaffUsers;
}

export interface StopOptions extends AccountOptions {
  readonly opId?: unknown;
  /** Operations that were already applied. */
  readonly seenOps?: IdSet | null;
  readonly classes?: StaffClasses;
  readonly nowMs?: unknown;
  /** Stands in for today when there is no `nowMs`. */
  readonly fromDate?: unknown;
  readonly futureSessions?: StaffSessions;
}

export type StopPlan =
  | { readonly ok: true; readonly idempotent: true; readonly opId: string }
  | {
      readonly ok: true;
      readonly idempotent?: undefined;
      readonly opId: string;
      readonly employmentActive: false;
      readonly authLock: false;
      readonly writes: readonly StaffWrite[];
    };

const NO_ACCOUNT = 'Không tìm thấy hồ sơ tài khoản';

/** Administrators who can sign in. A locked one can't, and so doesn't keep the centre running. */
export function liveAdmins(users: StaffUsers): readonly StaffUser[] {
  return filled(users).filter(
    (user) => user.role === 'admin' && user.active === true && user.authDisabled !== true,
  );
}

/** With one administrator left, no administrator's account is touched, not even a locked one's. */
function isLastAdmin({ target, users }: AccountOptions): boolean {
  return target?.role === 'admin' && liveAdmins(users).length <= 1;
}

function isActor({ target, actorUid }: AccountOptions): boolean {
  return Boolean(actorUid) && text(actorUid) === text(target?.uid);
}

export function classesOfStaff(classes: StaffClasses, uid: unknown): readonly StaffClass[] {
  return filled(classes).filter((cls) => list(cls.staffUids).map(text).includes(text(uid)));
}

/** With a time, the terms decide, and those still to come count too. */
export function heldClasses(classes: StaffClasses, uid: unknown, nowMs?: unknown): readonly StaffClass[] {
  if (!isNumber(nowMs)) return classesOfStaff(classes, uid);
  return filled(classes).filter((cls) => termLiveOrFuture(termOf(classTerms(cls), text(uid)), nowMs));
}

export function futureHeldSessions(
  sessions: StaffSessions,
  uid: unknown,
  fromDate?: unknown,
  nowMs?: unknown,
): readonly StaffSession[] {
  const now = vnNow(nowMs, fromDate);
  return filled(sessions).filter(
    (session) =>
      text(session.staffUid) === text(uid) && ['movable', 'inProgress'].includes(sessionState(session, now)),
  );
}

/** The name by which people know the class. */
export function classCode(cls: StaffClass): string {
  return text(cls.code) || text(cls.id);
}

/** Why the account can't be stopped, whoever takes over its classes. */
export function stopRefusal(options: AccountOptions): string {
  if (!options.target?.uid) return NO_ACCOUNT;
  if (isActor(options)) return 'Không tự ngừng công tác khi đang đăng nhập';
  return isLastAdmin(options) ? 'Không ngừng quản trị viên cuối cùng' : '';
}

export function decideStop(options: StopOptions = {}): Refusal | StopPlan {
  const opId = text(options.opId);
  // An answer may have been lost; the retry must succeed, though nothing is left to stop.
  if (opId && inSet(options.seenOps, opId)) return { ok: true, idempotent: true, opId };
  const refusal = stopRefusal(options);
  if (refusal) return refuse(refusal);
  const uid = text(options.target?.uid);
  const held = heldClasses(options.classes, uid, options.nowMs);
  if (held.length) {
    return refuse('Còn lớp cần bàn giao từ danh sách classes.staffUids', {
      classCount: held.length,
      classIds: held.map(classCode),
    });
  }
  const sessions = futureHeldSessions(options.futureSessions, uid, options.fromDate, options.nowMs);
  if (sessions.length) {
    return refuse('Còn buổi tương lai cần bàn giao hoặc hủy trước khi ngừng', {
      sessionCount: sessions.length,
    });
  }
  return {
    ok: true,
    opId,
    employmentActive: false,
    authLock: false,
    writes: [{ col: 'users', id: uid, patch: { active: false } }],
  };
}

/** Classes and sessions do not come back with the employment. */
export function decideRestore(
  options: AccountOptions = {},
): Refusal | { readonly ok: true; readonly restoreClasses: false; readonly writes: readonly StaffWrite[] } {
  const uid = text(options.target?.uid);
  if (!uid) return refuse(NO_ACCOUNT);
  return { ok: true, restoreClasses: false, writes: [{ col: 'users', id: uid, patch: { active: true } }] };
}

export function decideAuthLock(
  options: AccountOptions = {},
): Refusal | { readonly ok: true; readonly authDisabled: true; readonly employmentUnchanged: true } {
  if (!options.target?.uid) return refuse(NO_ACCOUNT);
  if (isActor(options)) return refuse('Không tự khóa đăng nhập');
  if (isLastAdmin(options)) return refuse('Không khóa đăng nhập quản trị viên cuối cùng');
  return { ok: true, authDisabled: true, employmentUnchanged: true };
}

export function decideAdminRevoke(
  options: AccountOptions = {},
): Refusal | { readonly ok: true; readonly writes: readonly StaffWrite[] } {
  if (options.target?.role !== 'admin') return refuse('Không phải quản trị');
  if (isActor(options)) return refuse('Không tự hạ vai trò');
  if (isLastAdmin(options)) return refuse('Không hạ quản trị viên cuối cùng');
  return { ok: true, writes: [{ col: 'users', id: text(options.target.uid), patch: { role: 'gv' } }] };
}

export function decideAdminGrant(): Refusal {
  return refuse('Cấp quản trị chưa được trung tâm chốt — callable từ chối.');
}

/** Why the person can't take over classes or sessions. A locked sign-in is no reason. */
export function checkReceiver(toUser: StaffUser | null | undefined, toUid: string): string {
  if (!toUser?.uid || text(toUser.uid) !== toUid) return 'Không tìm thấy giáo viên nhận.';
  if (toUser.active !== true) return 'Giáo viên nhận đang ngừng hoạt động.';
  return isStaffRole(toUser.role) ? '' : 'Người nhận phải là giáo viên hoặc quản trị.';
}
