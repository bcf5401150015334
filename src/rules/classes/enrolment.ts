import {
  enrollmentBlockReason,
  isLearnerAccount,
  LEARNER_INVALID,
  parseCapacity,
} from '../../common/centre/seats';
import { isNumber } from '../../common/number';
import type { Loose } from '../../common/record';
import type { ClassRecord, Enrollment, User } from '../../records';
import { withdrawalStatus } from '../enrolment/decisions';

type Class = Loose<ClassRecord> | null | undefined;
type Account = Loose<User> | null | undefined;

/**
 * Why the account can't join the class, or null. `activeSeats` must be counted from the class's active
 * enrolments: a page of a list may show fewer.
 */
export function checkEnrollPreconditions(
  classRecord: Class,
  account: Account,
  activeSeats: unknown,
): string | null {
  const refusal = enrollmentBlockReason(classRecord);
  if (refusal) return refusal;
  if (!isLearnerAccount(account)) return LEARNER_INVALID;
  const capacity = parseCapacity(classRecord?.capacity);
  if (!capacity.ok) return capacity.reason;
  if (!isNumber(activeSeats) || activeSeats < 0)
    return 'Thiếu số chỗ đang học (đếm enrollments active, không đếm trang hiển thị).';
  return activeSeats >= capacity.value ? 'Lớp đã đủ chỗ.' : null;
}

export function checkTransfer(
  from: Class,
  to: Class,
  account: Account,
  activeSeatsOfTarget: unknown,
): string | null {
  return from ? checkEnrollPreconditions(to, account, activeSeatsOfTarget) : 'Lớp cũ không tồn tại.';
}

/** Only asks whether someone has set a capacity: 2.5 counts, though no enrolment would pass with it. */
export function capacityUnconfigured(classRecord: Class): boolean {
  const capacity = Number(classRecord?.capacity);
  return !Number.isFinite(capacity) || capacity < 1;
}

type EnrollmentFields = Pick<Enrollment, 'uid' | 'classId' | 'programId' | 'status'> & {
  readonly done?: number;
};

/** A learner who comes back keeps the count of sessions done. */
export function buildEnrollWrite(
  existing: unknown,
  uid: User['uid'],
  classId: ClassRecord['code'],
  programId?: Enrollment['programId'],
): { readonly merge: boolean; readonly data: EnrollmentFields } {
  const data = { uid, classId, programId: programId || null, status: 'active' } as const;
  return existing ? { merge: true, data } : { merge: false, data: { ...data, done: 0 } };
}

export function buildUnenrollPatch(status: unknown): Pick<Enrollment, 'status'> {
  return { status: withdrawalStatus(status) };
}
