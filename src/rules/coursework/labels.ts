import { finite, numeric } from '../../common/number';
import { filled, type Loose, type Rows } from '../../common/record';
import { text } from '../../common/text';
import { twoDigits } from '../../common/words';
import type { Grade, Submission } from '../../records';
import { gradeIsPublished } from './grades';

type Maybe<T> = T | null | undefined;

/** "7,5/10"; empty without a score or a scale. */
export function formatScore(score: unknown, maxScore: unknown): string {
  const parts = [text(score), text(maxScore)];
  return parts.includes('') ? '' : parts.map((part) => part.replace('.', ',')).join('/');
}

/** What a learner reads of the grade. A score of an older version is told apart from the hand-in that waits. */
export function publishedGradeLabel(
  grade: Maybe<Loose<Grade>>,
  submission: Maybe<Loose<Submission>>,
  maxScore: unknown,
): string {
  const handedIn = numeric(submission?.version);
  const graded = numeric(grade?.version);
  const hasHandedIn = Number.isInteger(handedIn) && handedIn > 0;
  const waiting = hasHandedIn ? `Bản ${handedIn} đang chờ chấm.` : 'Chưa có điểm công bố';
  if (!grade || !gradeIsPublished(grade) || !Number.isInteger(graded) || graded < 1) return waiting;
  if (submission && !belongTogether(grade, submission)) return waiting;
  if (hasHandedIn && graded > handedIn) return waiting;
  const score = formatScore(grade.score, maxScore);
  if (!score) return waiting;
  const result = score + (text(grade.comment) && ` · ${text(grade.comment)}`);
  return hasHandedIn && graded < handedIn
    ? `${waiting} Điểm đã công bố của bản ${graded}: ${result}`
    : `Điểm đã công bố (bản ${graded}): ${result}`;
}

function belongTogether(grade: Loose<Grade>, submission: Loose<Submission>): boolean {
  return (['assignmentId', 'studentUid', 'classId'] as const).every(
    (key) => text(grade[key]) === text(submission[key]),
  );
}

/**
 * When a learner's work is judged late: at their first hand-in, else now. What came in time is never overdue, whatever
 * was handed in later.
 */
export function judgedAt(versions: Rows<Loose<Submission>>, now = Date.now()): number {
  return Math.min(now, ...filled(versions).flatMap(({ submittedAtMs }) => finite(submittedAtMs) ?? []));
}

/** In the device's own time zone, as the due field of the form is. */
export function dueLabel(ms: Maybe<number>, now?: number): string {
  const due = new Date(ms ?? Number.NaN);
  if (Number.isNaN(due.getTime())) return 'Không hạn nộp';
  const [day, month, hour, minute] = [
    due.getDate(),
    due.getMonth() + 1,
    due.getHours(),
    due.getMinutes(),
  ].map(twoDigits);
  const isLate = (now || Date.now()) > due.getTime();
  return `${isLate ? 'Quá hạn ·' : 'Hạn'} ${day}.${month} ${hour}:${minute}`;
}

export function submissionStateLabel(submission: Maybe<Loose<Submission>>): string {
  if (!submission) return 'Chưa nộp';
  const version = numeric(submission.version);
  return version > 1 ? `Đã nộp lại · bản ${version}` : 'Đã nộp · bản 1';
}

export function gradeStateLabel(grade: Maybe<Loose<Grade>>): string {
  if (gradeIsPublished(grade)) return 'Đã công bố';
  return grade?.status === 'draft' ? 'Nháp chấm' : 'Chưa chấm';
}

/** The assignments of the class on screen; none without a class, whatever else is loaded. */
export function rowsForClassView<T extends { readonly classId?: unknown; readonly programId?: unknown }>(
  rows: Rows<T>,
  classId: Maybe<string>,
  programId?: Maybe<string>,
): T[] {
  if (!classId) return [];
  const ofProgram = (row: T) => !programId || !row.programId || text(row.programId) === programId;
  return filled(rows).filter((row) => text(row.classId) === classId && ofProgram(row));
}
