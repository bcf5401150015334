import { fields, filled, type Loose, type Rows } from '../../common/record';
import { text } from '../../common/text';
import type { ClassRecord, Role, Session, User } from '../../records';

/** The sessions of the allowed classes and, for a teacher, those that the teacher takes in any other class. */
export function sessionsAllowed<T extends Loose<Session>>(
  sessions: Rows<T>,
  classIds: readonly unknown[] | null | undefined,
  mineUid?: User['uid'] | null,
): T[] {
  const allowed = new Set(filled(classIds).map(text));
  return filled(sessions).filter(
    ({ classId, staffUid }) => (mineUid && staffUid === mineUid) || allowed.has(text(classId)),
  );
}

export function filterSessions<T extends Loose<Session>>(
  sessions: Rows<T>,
  wanted?: Loose<Pick<Session, 'classId' | 'staffUid' | 'room'>> | null,
): T[] {
  const { classId, staffUid, room } = wanted ?? {};
  return filled(sessions).filter(
    (session) =>
      (!classId || session.classId === classId) &&
      (!staffUid || session.staffUid === staffUid) &&
      (!room || session.room === room),
  );
}

type PrivatePart = 'history' | 'byUid' | 'cancelReason';

/** Leaves out history, author and reason of cancelling: older sessions still carry them, and they are private. */
export function mapPublicSession<T extends object>(role: unknown, session: T): Omit<T, PrivatePart>;
export function mapPublicSession(role: unknown, session: unknown): object;
export function mapPublicSession(_role: unknown, session: unknown): object {
  const { history, byUid, cancelReason, ...open } = fields(session);
  return open;
}

/** Whose classes a cached list holds: the selected child's for a parent, else the user's own. */
export function sessionClassKey(
  role: Role | '' | undefined,
  uid: User['uid'] | undefined,
  childUid?: User['uid'] | null,
): string {
  return `${text(role)}:${text(role === 'ph' ? childUid : uid)}`;
}

export function classIdsKey(classes: Rows<Loose<Pick<ClassRecord, 'code'> & { id: string }>>): string {
  const ids = filled(classes).flatMap(({ code, id }) => text(code || id) || []);
  return [...new Set(ids)].sort().join('\n');
}

/** Must the cached class list be read again? The class-id keys count as soon as both are passed, even if empty. */
export function sessionClassesStale(
  cached: unknown,
  cachedKey: unknown,
  key: unknown,
  ...classIds: [] | [cached: unknown, current: unknown]
): boolean {
  if (!cached || text(cachedKey) !== text(key)) return true;
  return classIds.length === 2 && text(classIds[0]) !== text(classIds[1]);
}

export function staffUidsOf(sessions: Rows<Loose<Session>>): User['uid'][] {
  return [...new Set(filled(sessions).flatMap(({ staffUid }) => text(staffUid) || []))];
}
