import { filled, type Loose, type Rows } from '../../common/record';
import { text } from '../../common/text';
import type { Assignment, ClassRecord, Enrollment, ProgressReport } from '../../records';
import { progressPct } from '../classes/progress';
import { currentAttendanceRows } from './attendance';
import { type AttendanceRow, sessionKeysOf } from './keys';
import type { LogRow } from './log';

function recordedKeys(attendance: Rows<AttendanceRow>, classId: unknown): ReadonlySet<string> {
  return sessionKeysOf(
    currentAttendanceRows(attendance).filter((row) => text(row.classId) === text(classId)),
  );
}

/** A log counts even when nothing stands in it. */
function loggedKeys(logs: Rows<LogRow>, classId: unknown): ReadonlySet<string> {
  return sessionKeysOf(filled(logs).filter((row) => text(row.classId) === text(classId)));
}

export function classRecordedSessionCount(attendance: Rows<AttendanceRow>, classId: unknown): number {
  return recordedKeys(attendance, classId).size;
}

export function classLoggedCount(logs: Rows<LogRow>, classId: unknown): number {
  return loggedKeys(logs, classId).size;
}

/** The sessions with attendance for which the teacher still owes a log. */
export function classMissingLogKeys(
  attendance: Rows<AttendanceRow>,
  logs: Rows<LogRow>,
  classId: unknown,
): string[] {
  const logged = loggedKeys(logs, classId);
  return [...recordedKeys(attendance, classId)].filter((key) => !logged.has(key));
}

interface ClassLiveProgress {
  readonly kind: 'error' | 'loading' | 'ready' | 'empty';
  readonly recorded: number;
  readonly logged: number;
  readonly missingLog: number;
  readonly label: string;
  readonly logLabel: string;
  /** Above 100 when a class has had more sessions than its programme declares. */
  readonly barPct: number | null;
}

interface LiveOptions {
  readonly classId?: unknown;
  readonly declaredSessions?: unknown;
  readonly loading?: unknown;
  readonly error?: unknown;
}

export function classLiveProgress(
  attendance: Rows<AttendanceRow>,
  logs: Rows<LogRow>,
  options?: LiveOptions | null,
): ClassLiveProgress {
  const { classId, declaredSessions, loading, error } = options ?? {};
  const nothing = { recorded: 0, logged: 0, missingLog: 0, barPct: null };
  if (error)
    return { kind: 'error', ...nothing, label: 'Không tải được', logLabel: 'Không tải được nhật ký' };
  if (loading) return { kind: 'loading', ...nothing, label: 'Đang tải…', logLabel: 'Đang tải nhật ký…' };
  const recorded = classRecordedSessionCount(attendance, classId);
  const logged = classLoggedCount(logs, classId);
  return {
    kind: recorded || logged ? 'ready' : 'empty',
    recorded,
    logged,
    missingLog: classMissingLogKeys(attendance, logs, classId).length,
    label: recorded ? `${recorded} buổi đã điểm danh` : 'Chưa có điểm danh',
    logLabel: logged ? `Nhật ký ${logged} buổi` : 'Chưa có nhật ký',
    barPct: progressPct(recorded, declaredSessions),
  };
}

interface RosterHeadline {
  readonly ready: boolean;
  readonly count: number | null;
  readonly text: string;
}

/** A roster that is loading or has failed never reads as 0 learners. */
export function rosterHeadline(
  roster: unknown,
  options?: Pick<LiveOptions, 'loading' | 'error'> | null,
): RosterHeadline {
  if (options?.error) return { ready: false, count: null, text: 'Không tải được sĩ số' };
  if (options?.loading || !roster) return { ready: false, count: null, text: 'Đang tải sĩ số…' };
  const count = Array.isArray(roster) ? roster.length : 0;
  return { ready: true, count, text: `${count} học viên` };
}

interface AdminOpsSummary {
  readonly classCount: number;
  readonly studentCount: number;
  readonly sessionLogCount: number;
  readonly recordedSessionCount: number;
  readonly publishedAssignmentCount: number;
  readonly publishedReportCount: number;
}

interface AdminOpsInput {
  readonly classes?: Rows<Loose<ClassRecord>>;
  readonly enrollments?: Rows<Loose<Enrollment>>;
  readonly sessionLogs?: Rows<LogRow>;
  readonly attendance?: Rows<AttendanceRow>;
  readonly assignments?: Rows<Loose<Assignment>>;
  readonly reports?: Rows<Loose<ProgressReport>>;
}

export function adminOpsSummary(input?: AdminOpsInput | null): AdminOpsSummary {
  const isPublished = ({ status }: { readonly status?: unknown }) => status === 'published';
  const learners = filled(input?.enrollments).filter(({ uid, status }) => uid && status === 'active');
  return {
    classCount: filled(input?.classes).length,
    studentCount: new Set(learners.map(({ uid }) => text(uid))).size,
    sessionLogCount: filled(input?.sessionLogs).length,
    recordedSessionCount: sessionKeysOf(currentAttendanceRows(input?.attendance)).size,
    publishedAssignmentCount: filled(input?.assignments).filter(isPublished).length,
    publishedReportCount: filled(input?.reports).filter(isPublished).length,
  };
}
