/** The sums of a real learner's records. Each is null until its list has come. */
import { classIdOf } from '../frame/rights/class-rows';
import type { Learner, LearnerClass } from './context';

export const LOADING = 'Đang tải…';
export const FAILED = 'Không tải được';

export function attendanceOf({ page, rules, uid }: Learner, classId?: string) {
  const { fbAttendance, fbAttSess: sessions } = page.state;
  return (
    fbAttendance && rules.progress.summarizeAttendance(fbAttendance, { studentUid: uid, classId, sessions })
  );
}

export function workOf({ page, rules, uid }: Learner) {
  const { fbAssignments } = page.state;
  return (
    fbAssignments &&
    rules.progress.summarizeAssignments(fbAssignments, page.subsForStats(), { studentUid: uid })
  );
}

/** What stands for a figure of the coursework that isn't there. */
export const workPending = ({ page }: Learner): string => (page.state.fbWorkErr ? FAILED : LOADING);

export function gradeText(learner: Learner): string {
  const { page, rules, uid } = learner;
  const { fbGrades, fbAssignments } = page.state;
  if (!fbGrades) return workPending(learner);
  const { rows } = rules.progress.summarizeGrades(fbGrades, fbAssignments, { studentUid: uid });
  const scores = rows.map(({ score, maxScore }) => rules.work.formatScore(score, maxScore));
  return scores.filter(Boolean).join(' · ') || 'Chưa có điểm công bố';
}

/** The bar of a class shows how often the learner was there. */
export function classProgress(learner: Learner, row: LearnerClass): { label: string; percent: number } {
  const { page, rules } = learner;
  const summary = attendanceOf(learner, classIdOf(row));
  return {
    label: page.state.fbOpsErr && !summary ? FAILED : rules.progress.enrolledProgressCaption(summary),
    percent: rules.classes.progressPct(summary?.present, summary?.recorded) ?? 0,
  };
}
