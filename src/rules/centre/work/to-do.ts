/*
 * Decides what still waits for the administrator: session logs, grades and the assignments of a
 * period. Missing records answer false instead of throwing, and the caller supplies the current
 * time or the period's bounds.
 */
import { finite } from '../../../common/number';
import type { Loose } from '../../../common/record';
import { text } from '../../../common/text';
import type { Assignment, Grade, Session, Submission } from '../../../records';
import { toMs, vnDate, vnMin } from './time';

/** A session needs its log from the minute in which it ends. */
export function needsLog(session: Loose<Session> | null | undefined, nowMs: number): boolean {
  if (!session?.date || session.status === 'cancelled') return false;
  const date = text(session.date);
  const today = vnDate(nowMs);
  // Dates in `YYYY-MM-DD` compare correctly as text; the end minute matters only for today.
  if (date !== today) return date < today;
  const end = finite(session.endMin);
  return end !== null && end <= vnMin(nowMs);
}

/** A learner who hands in again after the grade waits for a new one. */
export function needsGrade(
  submission: Loose<Submission> | null | undefined,
  grade: Loose<Grade> | null | undefined,
  assignment: Loose<Assignment> | null | undefined,
): boolean {
  if (submission?.status !== 'submitted' || assignment?.status !== 'published') return false;
  // A missing version counts as 0, so a grade without one is outdated by submission version 1, but
  // not by a submission that has none either.
  return !grade || (finite(grade.version) ?? 0) < (finite(submission.version) ?? 0);
}

export function assignmentInPeriod(
  assignment: (Loose<Assignment> & { readonly publishedAt?: unknown }) | null | undefined,
  fromMs: number,
  toMsExcl: number,
): boolean {
  const ms = toMs(assignment?.dueAtMs) ?? toMs(assignment?.publishedAt);
  return ms !== null && ms >= fromMs && ms < toMsExcl;
}

export function ratio(count: number, total: number | null | undefined): string {
  return total ? `${count}/${total}` : 'Chưa đủ dữ liệu';
}
