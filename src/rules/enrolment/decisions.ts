/*
 * Decides whether a learner may be enrolled, withdrawn or moved, and whether a class may get
 * another capacity. Nothing is read or written here: the caller passes in the rows it has read and
 * gets back either a refusal with its reason or the changes to write. A transfer checks the source
 * class itself and leaves the target class to the enrolling decision. Seats are counted from the
 * rows passed in, so these must include every active enrolment of the class concerned.
 */
import { enrollmentBlockReason, parseCapacity } from '../../common/centre/seats';
import { isRecord, type Loose, list } from '../../common/record';
import { text } from '../../common/text';
import type { ClassRecord, Enrollment, Person, User } from '../../records';
import { enrollDocId, type Learner, type Refusal, refuse } from './learner';

export const STATUSES: readonly Enrollment['status'][] = ['active', 'reserved', 'withdrawn', 'moved'];

type Class = Loose<ClassRecord> | null | undefined;
type Row = Loose<Enrollment>;

interface Request {
  /** The enrolments, of any status, that were read for the classes concerned. */
  readonly enrollments?: unknown;
  /**
   * May be a refusal from resolving the learner; its reason is then passed on unchanged.
   */
  readonly subject?: Learner | { readonly ok: false; readonly reason?: string } | null | undefined;
  /** The learner's people record; for an account, the one linked to it. */
  readonly personDoc?: Loose<Person> | null;
  /** The caller's time text. */
  readonly now?: unknown;
}

interface AlreadyEnrolled {
  readonly ok: true;
  readonly already: true;
  readonly id: Enrollment['id'];
}

interface Enrolment {
  readonly ok: true;
  readonly already: false;
  readonly id: Enrollment['id'];
  readonly merge: boolean;
  /**
   * A new row starts with `done` at 0. For a returning learner the field is left out, so that
   * merging into the old row keeps its count.
   */
  readonly data: Omit<Enrollment, 'id' | 'done'> & { readonly done?: 0 };
  readonly addStudentUid: User['uid'] | '';
}

interface Withdrawal {
  readonly ok: true;
  readonly status: 'reserved' | 'moved' | 'withdrawn';
  readonly patch: Pick<Enrollment, 'status' | 'endedAt'>;
  readonly removeStudentUid: User['uid'] | '';
}

interface Transfer {
  readonly ok: true;
  readonly fromId: Enrollment['id'];
  readonly fromPatch: Pick<Enrollment, 'status' | 'endedAt'>;
  readonly to: Enrolment;
  readonly removeFromUid: User['uid'] | '';
  readonly addToUid: User['uid'] | '';
}

function rowsOf(enrollments: unknown, classId: unknown): Row[] {
  return list(enrollments)
    .filter(isRecord)
    .filter((row) => text(row.classId) === text(classId));
}

const isActive = (row: Row) => row.status === 'active';

/** Seats taken: only active enrolments hold one. */
export function activeCount(enrollments: unknown, classId: unknown): number {
  return rowsOf(enrollments, classId).filter(isActive).length;
}

const belongsTo = (learner: Learner) => (row: Row) =>
  learner.kind === 'person' ? row.personId === learner.personId : row.uid === learner.uid;

/** One person may have an account and a people record; the other one's enrolment would take a second seat. */
function dualSource(rows: readonly Row[], learner: Learner, person: Loose<Person> | null | undefined) {
  // The subject carries one identity; the people record supplies the other, `authUid` for a person
  // and `id` for an account.
  const otherId = text(learner.kind === 'person' ? person?.authUid : person?.id);
  const field = learner.kind === 'person' ? 'uid' : 'personId';
  // An empty id must match nothing: enrolments made from a people record carry an empty `uid`, and
  // would otherwise all pass for this learner's. A row that is no longer active takes no seat and
  // does not block.
  return otherId !== '' && rows.some((row) => isActive(row) && row[field] === otherId);
}

export function decideEnroll(
  request: Request & { readonly classData?: Class; readonly classId?: unknown } = {},
): AlreadyEnrolled | Enrolment | Refusal {
  const { classData, subject, personDoc } = request;
  const closed = enrollmentBlockReason(classData);
  if (closed) return refuse(closed);
  if (!subject?.ok) return refuse(subject?.reason || 'Thiếu học viên.');
  const classId = text(request.classId);
  const rows = rowsOf(request.enrollments, classId);
  if (dualSource(rows, subject, personDoc))
    return refuse('Học viên đã ghi danh lớp này qua định danh khác. Không tạo đôi.');
  // Comes before the look for an existing row, so an unreadable capacity is refused even for a
  // learner who already has a seat.
  const capacity = parseCapacity(classData?.capacity);
  if (!capacity.ok) return capacity;
  const existing = rows.find(belongsTo(subject));
  // The stored id wins over the built one, so a returning learner's row is reused even if its id
  // has another form.
  const id = text(existing?.id) || enrollDocId(subject, classId);
  // Before the seats are counted: whoever sits in a full class has a seat.
  if (existing && isActive(existing)) return { ok: true, already: true, id };
  // A returning learner's ended row is not counted and gives no claim to a seat: with capacity 2
  // and two others active, they are refused like anyone new.
  if (rows.filter(isActive).length >= capacity.value) return refuse('Lớp đã đủ chỗ.');
  return {
    ok: true,
    already: false,
    id,
    merge: Boolean(existing),
    data: {
      classId,
      uid: subject.uid,
      personId: subject.personId,
      status: 'active',
      programId: text(classData?.programId) || null,
      effectiveFrom: text(request.now),
      endedAt: '',
      ...(!existing && { done: 0 }),
    },
    addStudentUid: subject.uid,
  };
}

export function decideUnenroll(
  request: { readonly status?: unknown; readonly existing?: Row | null; readonly now?: unknown } = {},
): Withdrawal | Refusal {
  const { existing } = request;
  if (!existing) return refuse('Không có ghi danh để rút.');
  // A reserved row may still be withdrawn, or reserved again with a new `endedAt`. Withdrawn and
  // moved rows are closed.
  if (!isActive(existing) && existing.status !== 'reserved')
    return refuse('Ghi danh không còn hiệu lực để rút/bảo lưu.');
  const status = withdrawalStatus(request.status);
  return {
    ok: true,
    status,
    patch: { status, endedAt: text(request.now) },
    removeStudentUid: text(existing.uid),
  };
}

/**
 * Any other value, even "active", becomes "withdrawn", so a withdrawal can't leave the row active.
 */
export function withdrawalStatus(status: unknown): Withdrawal['status'] {
  return status === 'reserved' || status === 'moved' ? status : 'withdrawn';
}

export function decideTransfer(
  request: Request & {
    readonly fromClass?: Class;
    readonly toClass?: Class;
    readonly fromClassId?: unknown;
    readonly toClassId?: unknown;
  } = {},
): Transfer | Refusal {
  const { toClass, subject, enrollments, personDoc, now } = request;
  const fromClassId = text(request.fromClassId);
  const toClassId = text(request.toClassId);
  if (fromClassId === toClassId) return refuse('Lớp nguồn và lớp đích trùng nhau.');
  // The old class only has to exist. Its status is not checked, so learners can leave a completed
  // class.
  if (!request.fromClass) return refuse('Lớp cũ không tồn tại.');
  // Enrolling repeats this check and the next, but making them here reports a closed target before
  // a missing source enrolment.
  const closed = enrollmentBlockReason(toClass);
  if (closed) return refuse(closed);
  if (!subject?.ok) return refuse(subject?.reason || 'Thiếu học viên.');
  const source = rowsOf(enrollments, fromClassId).filter(isActive).find(belongsTo(subject));
  if (!source) return refuse('Học viên không đang học lớp nguồn.');
  // The same rows serve both classes, because enrolling picks out those of the target class by
  // itself. Its seat, capacity and double identity checks thus hold for transfers too.
  const to = decideEnroll({ classData: toClass, classId: toClassId, enrollments, subject, personDoc, now });
  if (!to.ok) return to;
  // Harmless when enrolling, but a transfer has no new enrolment to start here.
  if (to.already) return refuse('Đã có ghi danh hiện hành ở lớp đích.');
  return {
    ok: true,
    fromId: text(source.id) || enrollDocId(subject, fromClassId),
    fromPatch: { status: 'moved', endedAt: text(now) },
    to,
    removeFromUid: text(source.uid),
    addToUid: subject.uid,
  };
}

export function decideSetCapacity(
  classData: Class,
  raw: unknown,
  activeSeats: unknown,
): { readonly ok: true; readonly capacity: number; readonly active: number } | Refusal {
  if (!classData) return refuse('Lớp không tồn tại.');
  const capacity = parseCapacity(raw);
  if (!capacity.ok) return capacity;
  const active = Number(activeSeats);
  if (!Number.isFinite(active) || active < 0) return refuse('Thiếu số đang học (đếm từ enrollments active).');
  // Equal is allowed: with 7 active learners a capacity of 7 passes and 6 is refused.
  if (capacity.value < active)
    return refuse(
      `Không giảm sức chứa dưới số đang học (${active}). Rút hoặc chuyển học viên trước — không tự rút.`,
    );
  return { ok: true, capacity: capacity.value, active };
}
