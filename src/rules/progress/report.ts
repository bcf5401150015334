import { finite } from '../../common/number';
import { isRecord, type Loose } from '../../common/record';
import { text, trimmed } from '../../common/text';
import type { ProgressReport } from '../../records';
import { PERIOD_FIELDS } from './period';

type ReportPayload = Loose<ProgressReport>;

/** Saving again for the same period replaces the report. */
export function reportId(classId: unknown, studentUid: unknown, periodKey: unknown): string {
  return `pr_${text(classId)}_${text(studentUid)}_${text(periodKey)}`;
}

export function checkReport(
  payload:
    | (ReportPayload & { readonly ieltsBand?: unknown; readonly ieltsFromPct?: unknown })
    | null
    | undefined,
): string | null {
  if (!payload?.classId) return 'Thiếu mã lớp.';
  if (!payload.studentUid) return 'Thiếu học viên.';
  if (!payload.periodKey) return 'Thiếu kỳ báo cáo.';
  if ((payload.ieltsBand ?? payload.ieltsFromPct ?? null) !== null) return 'Không quy đổi sang IELTS.';
  if (payload.status && payload.status !== 'draft' && payload.status !== 'published')
    return 'Trạng thái báo cáo không hợp lệ.';
  return null;
}

export function buildReport(payload: ReportPayload | null | undefined): Omit<ProgressReport, 'id'> {
  const given = payload ?? {};
  return {
    classId: text(given.classId),
    studentUid: text(given.studentUid),
    periodKey: text(given.periodKey),
    fromMs: finite(given.fromMs),
    toMs: finite(given.toMs),
    strengths: trimmed(given.strengths),
    improve: trimmed(given.improve),
    suggest: trimmed(given.suggest),
    status: given.status === 'published' ? 'published' : 'draft',
    snapshot: isRecord(given.snapshot) ? given.snapshot : null,
    sources: Array.isArray(given.sources) ? given.sources.map(text) : ['attendance', 'assignments', 'grades'],
    dateFields: { ...PERIOD_FIELDS },
    byUid: text(given.byUid),
  };
}

/** Learners and parents see published reports only. */
export function publishedReportFilters(
  studentUid: string,
  classId: string,
): { studentUid: string; status: 'published'; classId: string } {
  return { studentUid, status: 'published', classId };
}

export function staffReportFilters(classId: string): { classId: string } {
  return { classId };
}
