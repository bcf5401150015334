/*
 * Decides whether a teacher may take a session, and whether that teacher counts as a substitute. A
 * question without a teacher is refused first, then one whose session clashes with others, with
 * the conflicts handed back beside their text. What remains is accepted as either a substitute or
 * a class teacher, with an audit text for that case.
 */
import { type Loose, list, type Rows } from '../../../common/record';
import { text } from '../../../common/text';
import type { Session } from '../../../records';
import { type Conflict, conflictText, findConflicts } from './conflicts';

interface SubstituteQuestion<T extends Loose<Session>> extends Loose<Omit<Session, 'staffUid'>> {
  readonly staffUid?: unknown;
  readonly classStaffUids?: readonly Session['staffUid'][] | null;
  /** The session as it would be. Callers may also put its fields directly into this object. */
  readonly want?: Loose<Session> | null;
  readonly others?: Rows<T>;
  readonly skipId?: Session['id'] | null;
  readonly sessionId?: Session['id'] | null;
}

type SubstituteDecision<T extends Loose<Session> = Session> =
  | { ok: false; reason: string; substitute: boolean; conflicts?: Conflict<T>[] }
  | { ok: true; substitute: boolean; kind: 'substitute' | 'class'; audit: string; reason?: undefined };

/** May this teacher take the session? A substitute meets the same conflicts, and the class keeps its own teachers. */
export function decideSubstitute<T extends Loose<Session>>(
  question: SubstituteQuestion<T> | null | undefined,
): SubstituteDecision<T> {
  if (!question?.staffUid) return { ok: false, reason: 'Chọn giáo viên dạy buổi này.', substitute: false };
  const classStaff = list(question.classStaffUids);
  const outsider = !classStaff.includes(text(question.staffUid));
  // With || an empty skipId also gives way to sessionId.
  const skipId = question.skipId || question.sessionId;
  // A given want is compared whole; fields from the question are not merged into it.
  const conflicts = findConflicts(question.want ?? question, question.others, skipId);
  if (conflicts.length > 0)
    return { ok: false, reason: conflictText(conflicts), substitute: outsider, conflicts };
  // With no class teachers listed there is nobody to substitute for, so the teacher is accepted as
  // the class's own.
  if (outsider && classStaff.length > 0) {
    const audit = 'Dạy thay — không đổi giáo viên chính của lớp';
    return { ok: true, substitute: true, kind: 'substitute', audit };
  }
  return { ok: true, substitute: false, kind: 'class', audit: 'Giáo viên lớp' };
}
