import { finite } from '../../common/number';
import { filled, type Loose, type Rows } from '../../common/record';
import { text } from '../../common/text';
import type { Assignment, Certificate, Grade, Submission } from '../../records';
import { inPeriod, type PeriodFields, type PeriodOptions, periodFields } from './period';

interface LearnerOptions extends PeriodOptions {
  readonly studentUid?: string | null;
  readonly classId?: string | null;
}

interface AssignmentSummary extends PeriodFields {
  readonly empty: boolean;
  readonly mode?: 'class';
  readonly assigned: number;
  readonly submitted: number;
  readonly onTime: number;
  readonly late: number;
  readonly noDue: number;
  readonly label: string;
  readonly detail: string;
}

/**
 * Of one learner, or of all learners when none is named. The submissions may hold every version of a hand-in: one
 * on time is enough, whatever came later.
 */
export function summarizeAssignments(
  assignments: Rows<Loose<Assignment>>,
  submissions: Rows<Loose<Submission>>,
  options?: Omit<LearnerOptions, 'classId'> | null,
): AssignmentSummary {
  const studentUid = options?.studentUid;
  const period = periodFields('assignments', options);
  const published = filled(assignments).filter(
    (row) => row.status === 'published' && inPeriod('assignments', row, options),
  );
  const handIns = handInTimes(submissions, studentUid);
  const counts = { submitted: 0, onTime: 0, late: 0, noDue: 0 };
  for (const { id, dueAtMs } of published) {
    const due = finite(dueAtMs);
    for (const times of handIns.get(text(id))?.values() ?? []) {
      counts.submitted++;
      if (due === null) counts.noDue++;
      else if (times.some((time) => time !== null && time <= due)) counts.onTime++;
      else counts.late++;
    }
  }
  const assigned = published.length;
  const { submitted, onTime, late, noDue } = counts;
  const split = `${onTime} đúng hạn · ${late} nộp muộn · ${noDue} không đặt hạn`;
  const figures = { empty: assigned === 0, assigned, ...counts, ...period };
  const mode = studentUid ? {} : ({ mode: 'class' } as const);
  if (!assigned) return { ...figures, ...mode, label: 'Chưa có bài giao', detail: '0/0 bài đã giao' };
  if (studentUid) {
    const ratio = `${submitted}/${assigned}`;
    return { ...figures, label: `${ratio} bài đã nộp`, detail: `${ratio} đã nộp · ${split}` };
  }
  return {
    ...figures,
    ...mode,
    label: `${submitted} lượt nộp / ${assigned} bài đã giao`,
    detail: `${submitted} lượt nộp / ${assigned} bài · ${split}`,
  };
}

/** Assignment id → learner → when each version came in, null for one without a time. */
function handInTimes(
  submissions: Rows<Loose<Submission>>,
  onlyUid: string | null | undefined,
): ReadonlyMap<string, ReadonlyMap<string, readonly (number | null)[]>> {
  const byAssignment = new Map<string, Map<string, (number | null)[]>>();
  for (const row of filled(submissions)) {
    const uid = text(row.studentUid);
    if (!uid || (onlyUid && uid !== onlyUid)) continue;
    const learners = byAssignment.get(text(row.assignmentId)) ?? new Map<string, (number | null)[]>();
    byAssignment.set(text(row.assignmentId), learners);
    learners.set(uid, [...(learners.get(uid) ?? []), finite(row.submittedAtMs)]);
  }
  return byAssignment;
}

interface GradeRow {
  readonly assignmentId: string;
  readonly studentUid: string;
  readonly score: number | null;
  readonly maxScore: number | null;
  readonly comment: string;
  readonly publishedAtMs: number | null;
}

interface GradeSummary extends PeriodFields {
  readonly empty: boolean;
  readonly count: number;
  readonly rows: readonly GradeRow[];
  readonly label: string;
}

export function summarizeGrades(
  grades: Rows<Loose<Grade> & { readonly maxScore?: unknown }>,
  assignments: Rows<Loose<Assignment>>,
  options?: LearnerOptions | null,
): GradeSummary {
  const maxScores = new Map(filled(assignments).map((row) => [text(row.id), finite(row.maxScore)]));
  const rows = filled(grades)
    .filter((row) => row.status === 'published' && isOf(row, options) && inPeriod('grades', row, options))
    .map((row) => ({
      assignmentId: text(row.assignmentId),
      studentUid: text(row.studentUid),
      score: finite(row.score),
      maxScore: maxScores.get(text(row.assignmentId)) ?? finite(row.maxScore),
      comment: text(row.comment),
      publishedAtMs: finite(row.publishedAtMs),
    }));
  const label = rows.length ? `${rows.length} điểm đã công bố` : 'Chưa có điểm công bố';
  return { empty: rows.length === 0, count: rows.length, rows, label, ...periodFields('grades', options) };
}

interface CertificateSummary<Row> extends PeriodFields {
  readonly empty: boolean;
  readonly count: number;
  readonly rows: readonly Row[];
  readonly label: string;
}

export function summarizeCertificates<Row extends Loose<Certificate>>(
  certificates: Rows<Row>,
  options?: LearnerOptions | null,
): CertificateSummary<Row> {
  const rows = filled(certificates).filter(
    (row) =>
      row.title &&
      (row.issuedAtMs ?? null) !== null &&
      // Records from before certificates had a status are shown.
      (row.status === 'published' || row.status === undefined) &&
      isOf(row, options) &&
      inPeriod('certificates', row, options),
  );
  const label = rows.length ? `${rows.length} chứng nhận` : 'Chưa có chứng nhận trên hồ sơ';
  return {
    empty: rows.length === 0,
    count: rows.length,
    rows,
    label,
    ...periodFields('certificates', options),
  };
}

function isOf(
  row: { readonly studentUid?: unknown; readonly classId?: unknown },
  options: LearnerOptions | null | undefined,
): boolean {
  const { studentUid, classId } = options ?? {};
  return (!studentUid || row.studentUid === studentUid) && (!classId || row.classId === classId);
}
