import { finite } from '../../common/number';
import type { Loose } from '../../common/record';
import { text } from '../../common/text';
import type { Attendance } from '../../records';

/** What tells one class session from another, on attendance rows and logs alike. */
export type SessionRef = Loose<Pick<Attendance, 'classId' | 'sessionId' | 'sessionNo'>>;
export type AttendanceRow = Loose<Attendance>;

export function sessionKey(classId: unknown, sessionId: unknown, sessionNo: unknown): string {
  return `${text(classId)}_${text(sessionId) || text(sessionNo)}`;
}

export function sessionLogId(classId: unknown, sessionNo: unknown): string {
  return sessionKey(classId, '', sessionNo);
}

export function attendanceId(classId: unknown, sessionNo: unknown, studentUid: unknown): string {
  return `${sessionLogId(classId, sessionNo)}_${text(studentUid)}`;
}

/**
 * The key under which a class session is counted. The number comes first, so that a make-up and the session
 * that it replaces count once; only sessions without a number are known by their id.
 */
export function stableSessionKey(classId: unknown, sessionId: unknown, sessionNo: unknown): string {
  const code = text(classId);
  if (!code) return '';
  const number = finite(sessionNo);
  if (number !== null) return `${code}#${number}`;
  if (text(sessionId)) return `${code}@${text(sessionId)}`;
  return text(sessionNo) ? `${code}#${text(sessionNo)}` : '';
}

export function rowSessionKey(row: SessionRef | null | undefined): string {
  return stableSessionKey(row?.classId, row?.sessionId, row?.sessionNo);
}

/** One learner in one session. */
export function attendanceSlotKey(row: AttendanceRow | null | undefined): string {
  return `${sessionKey(row?.classId, row?.sessionId, row?.sessionNo)}_${text(row?.studentUid)}`;
}

/** The counted sessions of the rows, each once, in the order in which they first appear. */
export function sessionKeysOf(rows: readonly SessionRef[]): ReadonlySet<string> {
  return new Set(rows.map(rowSessionKey).filter((key) => key !== ''));
}

export function attendanceSessionFilters(
  classId: string,
  sessionNo: unknown,
): { classId: string; sessionNo: number } {
  return { classId, sessionNo: Number(sessionNo) };
}

export function attendanceStudentFilters(
  studentUid: string,
  classId?: string | null,
): { studentUid: string; classId?: string } {
  return classId ? { studentUid, classId } : { studentUid };
}
