import { finite } from '../../common/number';
import { filled, type Loose, type Rows } from '../../common/record';
import { text, trimmed } from '../../common/text';
import type { SessionLog } from '../../records';
import { rowSessionKey, type SessionRef, stableSessionKey } from './keys';

export type LogRow = Loose<SessionLog>;

export function logHasBody(row: LogRow | null | undefined): boolean {
  return [row?.taught, row?.homework, row?.speakingLink, row?.generalNote, row?.nextWork].some(trimmed);
}

export function checkSessionLog(
  payload: (LogRow & { readonly ieltsBand?: unknown }) | null | undefined,
): string | null {
  if (!payload?.classId) return 'Thiếu mã lớp.';
  if ((finite(payload.sessionNo) ?? 0) < 1) return 'Chọn buổi học.';
  if (!trimmed(payload.taught)) return 'Ghi nội dung đã dạy.';
  if ((payload.ieltsBand ?? null) !== null) return 'Không quy đổi sang IELTS.';
  return null;
}

/**
 * A save that is tried again after a lost answer carries the id of the first try and writes nothing. Only the ids
 * are compared: a writer whose text has changed since then takes a new one before it asks.
 */
export function applySessionRetry<Stored extends LogRow, Incoming extends LogRow | null | undefined>(
  existing: Stored | null | undefined,
  incoming: Incoming,
): { action: 'reuse'; doc: Stored } | { action: 'update' | 'create'; doc: Incoming } {
  if (!existing) return { action: 'create', doc: incoming };
  const sameTry = Boolean(incoming?.attemptId) && incoming?.attemptId === existing.attemptId;
  return sameTry ? { action: 'reuse', doc: existing } : { action: 'update', doc: incoming };
}

export function sessionLogFilters(classId: string): { classId: string } {
  return { classId };
}

interface SessionRecorded {
  readonly hasLog: boolean;
  readonly hasAtt: boolean;
  readonly recorded: boolean;
  readonly label: string;
}

/** Whether a session has its log and its attendance. Mind the arguments: here the number comes before the id. */
export function sessionRecorded(
  logs: Rows<LogRow>,
  attendance: Rows<SessionRef>,
  classId: unknown,
  sessionNo: unknown,
  sessionId?: unknown,
): SessionRecorded {
  const keys = keysOfSession(classId, sessionNo, sessionId);
  const belongs = (row: SessionRef) => keys.includes(rowSessionKey(row));
  const hasLog = filled(logs).some((row) => belongs(row) && logHasBody(row));
  const hasAtt = filled(attendance).some(belongs);
  const label = hasLog ? 'Đã ghi nhật ký' : hasAtt ? 'Đã điểm danh' : 'Chưa ghi';
  return { hasLog, hasAtt, recorded: hasLog || hasAtt, label };
}

/** The rows of an extra session, whose number is a label, may know it by that label or by its id alone. */
function keysOfSession(classId: unknown, sessionNo: unknown, sessionId: unknown): readonly string[] {
  const key = stableSessionKey(classId, sessionId, sessionNo);
  if (!key) return [];
  const hasLabel = text(sessionNo) !== '' && finite(sessionNo) === null;
  return hasLabel ? [key, stableSessionKey(classId, '', sessionNo)] : [key];
}
