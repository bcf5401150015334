import { isLearnerAccount, LEARNER_INVALID } from '../../common/centre/seats';
import { fields, type Loose } from '../../common/record';
import { text, trimmed } from '../../common/text';
import type { ClassRecord, Enrollment, Person, User } from '../../records';

/** Whom an enrolment is about: an account (`auth`) or a people record without one. */
export interface Learner {
  readonly ok: true;
  readonly kind: 'auth' | 'person';
  readonly uid: User['uid'] | '';
  readonly personId: Person['id'] | '';
  readonly name: string;
}

export interface Refusal {
  readonly ok: false;
  readonly reason: string;
}

interface Identity {
  readonly personId: Person['id'] | '';
  readonly studentUid: User['uid'] | '';
}

/** The family pickers' ids, which begin with `p:`, are not read here: their lists are not for enrolling. */
export function parsePickerId(pickerId: unknown): Identity {
  const id = trimmed(pickerId);
  return id.startsWith('person:')
    ? { personId: id.slice('person:'.length), studentUid: '' }
    : { personId: '', studentUid: id };
}

/** The account and the people record that a request names, directly or by the id of a picker's row. */
export function identityOf(payload: unknown): Identity {
  const { studentUid, personId, pickerId } = fields(payload);
  const picked = parsePickerId(pickerId);
  return {
    personId: trimmed(personId) || trimmed(picked.personId),
    studentUid: trimmed(studentUid) || picked.studentUid,
  };
}

export function resolveSubject(
  payload: unknown,
  account: Loose<User> | null | undefined,
  person: Loose<Person> | null | undefined,
): Learner | Refusal {
  const { studentUid, personId } = identityOf(payload);
  if (studentUid && personId)
    return refuse('Chọn một định danh: tài khoản hoặc hồ sơ people, không gửi cả hai.');
  if (personId) {
    if (person?.kind !== 'hv') return refuse('Hồ sơ học viên không hợp lệ.');
    if (person.archived === true) return refuse('Hồ sơ đã lưu trữ, không ghi danh.');
    if (person.authUid)
      return refuse('Hồ sơ đã gắn tài khoản — ghi danh bằng UID đăng nhập, không tạo bản people song song.');
    return { ok: true, kind: 'person', uid: '', personId, name: text(person.name) || personId };
  }
  if (!studentUid) return refuse('Thiếu học viên.');
  if (!isLearnerAccount(account)) return refuse(LEARNER_INVALID);
  return { ok: true, kind: 'auth', uid: studentUid, personId: '', name: text(account?.name) || studentUid };
}

export function refuse(reason: string): Refusal {
  return { ok: false, reason };
}

export function enrollDocId(
  learner: Pick<Learner, 'kind' | 'uid' | 'personId'>,
  classId: ClassRecord['code'],
): Enrollment['id'] {
  return learner.kind === 'person' ? `p_${learner.personId}_${classId}` : `${learner.uid}_${classId}`;
}
