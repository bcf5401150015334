import { numeric } from '../../common/number';
import { fields, type Loose } from '../../common/record';
import { text } from '../../common/text';
import type { Grade } from '../../records';
import { hundredths, parseMaxScore } from './points';
import { submissionId } from './submissions';

/** A grade stands under the same id as the hand-in that it belongs to. */
export function gradeId(assignmentId: unknown, studentUid: unknown): Grade['id'] {
  return submissionId(assignmentId, studentUid);
}

/** A blank score counts as 0: whoever writes grades refuses a blank one first. */
export function parseScore(raw: unknown, maxScore: unknown): number | null {
  const highest = parseMaxScore(maxScore);
  const score = numeric(raw);
  return highest !== null && score >= 0 && score <= highest ? hundredths(score) : null;
}

export function checkGrade(payload: unknown, maxScore: unknown): string | null {
  const { score, version } = fields(payload);
  if (parseScore(score, maxScore) === null) return 'Điểm phải từ 0 đến hết thang. Không quy đổi sang IELTS.';
  return numeric(version) >= 1 ? null : 'Chấm đúng bản đã nộp.';
}

export function gradeIsPublished(grade: Loose<Grade> | null | undefined): boolean {
  return grade?.status === 'published';
}

export function publishedGradeFilters(
  studentUid: unknown,
  classId: unknown,
): { studentUid: string; status: 'published'; classId: string } {
  return { studentUid: text(studentUid), status: 'published', classId: text(classId) };
}

export function staffGradeFilters(classId: unknown): { classId: string } {
  return { classId: text(classId) };
}
