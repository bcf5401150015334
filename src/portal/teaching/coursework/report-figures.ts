/** The figures of one learner for a report's period, from what the class's page has loaded. */
import type { User } from '../../../records';
import type { Portal } from '../../portal';

interface Range {
  readonly fromMs: number | null;
  readonly toMs: number | null;
  /** Why the two dates can't be used; empty when they can. */
  readonly error: string;
}

/** On the device's clock. NaN for a day that doesn't exist, such as 30 February. */
function instantOf(day: string, time: string): number | null {
  if (!day) return null;
  const instant = new Date(`${day}T${time}`);
  return /^\d{4}-\d{2}-\d{2}$/.test(day) && instant.getDate() === Number(day.slice(8))
    ? instant.getTime()
    : Number.NaN;
}

export function progressReportRange(from: string, to: string): Range {
  const fromMs = instantOf(from, '00:00:00');
  const toMs = instantOf(to, '23:59:59');
  const refused = (error: string) => ({ fromMs: null, toMs: null, error });
  if (Number.isNaN(fromMs) || Number.isNaN(toMs)) return refused('Chọn ngày báo cáo hợp lệ.');
  if (fromMs !== null && toMs !== null && fromMs > toMs)
    return refused('Ngày kết thúc phải từ ngày bắt đầu trở đi.');
  return { fromMs, toMs, error: '' };
}

/** Whether a published report could rest on missing data. */
export function lacksSources(page: Portal): boolean {
  const { fbOpsErr, fbAttendance, fbAttSess, fbWorkErr, fbSubmissions } = page.state;
  return (
    Boolean(fbOpsErr || fbWorkErr || page.workStatsGap()) || !fbAttendance || !fbAttSess || !fbSubmissions
  );
}

function summariesOf(page: Portal, studentUid: User['uid'], { fromMs, toMs }: Range) {
  const rules = globalThis.OEProgressOps;
  if (!rules) return null;
  const { fbAttendance, fbAttSess: sessions, fbAssignments, fbGrades, gvClass: classId } = page.state;
  const scope = { studentUid, fromMs, toMs };
  // Narrowed first, since this runs with every keystroke of the form.
  const marks = fbAttendance?.filter((row) => row.studentUid === studentUid);
  return {
    attendance: rules.summarizeAttendance(marks, { ...scope, classId, sessions }),
    work: rules.summarizeAssignments(fbAssignments, page.subsForStats(), scope),
    grades: rules.summarizeGrades(fbGrades, fbAssignments, scope),
  };
}

export function figuresLine(page: Portal, studentUid: User['uid'], range: Range): string {
  const { fbOpsErr, fbWorkErr, fbAttendance, fbAssignments } = page.state;
  if (fbOpsErr || fbWorkErr) return fbOpsErr || fbWorkErr;
  if (!fbAttendance || !fbAssignments) return 'Đang tải số liệu kỳ. Chưa công bố khi nguồn chưa sẵn.';
  const summaries = studentUid && summariesOf(page, studentUid, range);
  if (!summaries) return 'Chọn học viên để xem số liệu kỳ.';
  const { attendance, work, grades } = summaries;
  const gap = page.workStatsGap();
  return (
    range.error || [attendance.label, gap ? `${work.detail} (${gap})` : work.detail, grades.label].join(' · ')
  );
}

/** What the report keeps of them. */
export function snapshotOf(page: Portal, studentUid: User['uid'], range: Range) {
  const summaries = summariesOf(page, studentUid, range);
  if (!summaries) return null;
  const { attendance, work, grades } = summaries;
  const scores = grades.rows.map(({ score, maxScore }) =>
    globalThis.OEAssignOps?.formatScore(score, maxScore),
  );
  return {
    attendance: attendance.label,
    assignments: work.detail,
    grades: grades.empty ? grades.label : scores.join(', '),
    dateNotes: [attendance.note, work.note, grades.note].filter(Boolean),
  };
}
