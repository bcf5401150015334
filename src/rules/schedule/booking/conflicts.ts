import { conflictKinds, type RoomTest } from '../../../common/centre/conflict';
import { filled, type Loose, type Rows } from '../../../common/record';
import { text } from '../../../common/text';
import type { Session } from '../../../records';
import { slotLabel } from '../time';

export interface Conflict<T extends Loose<Session> = Session> {
  readonly id: T['id'];
  /** What both sessions would need at once: "lớp", "giáo viên", "phòng". */
  readonly kind: readonly string[];
  readonly session: T;
}

/** The other sessions that stand in the way. One with the status `moved` still takes its place. */
export function findConflicts<T extends Loose<Session>>(
  wanted: Loose<Session>,
  others: Rows<T>,
  skipId?: Session['id'] | null,
  roomSame?: RoomTest<Loose<Session>, T> | null,
): Conflict<T>[] {
  return filled(others)
    .filter((other) => other.status !== 'cancelled' && !(skipId && other.id === skipId))
    .map((other) => ({
      id: other.id,
      kind: conflictKinds(wanted, other, roomSame ?? sameRoom),
      session: other,
    }))
    .filter(({ kind }) => kind.length > 0);
}

/** Two campuses may have rooms of one name, so a room of the catalogue never equals one typed by hand. */
function sameRoom(a: Loose<Session>, b: Loose<Session>): boolean {
  if (a.roomId || b.roomId) return a.roomId === b.roomId;
  return Boolean(a.room) && a.room === b.room;
}

export function conflictText(conflicts: Rows<Conflict<Loose<Session>>>): string {
  return filled(conflicts)
    .map(({ kind, session }) => {
      const when = `${text(session.date) || '?'} ${slotLabel(session.startMin, session.endMin)}`;
      const where = session.room ? ` tại ${session.room}` : '';
      return `Trùng ${kind.join(' và ')} với buổi ${text(session.classId) || '?'} ngày ${when}${where}.`;
    })
    .join(' ');
}

/** Attendance and logs keep the date they were written for, so their session is not moved. */
export function lockedByHistory(
  _session: unknown,
  counts: { readonly attendance?: number; readonly sessionLogs?: number } | null | undefined,
): { locked: boolean; reason: string } {
  const locked = (counts?.attendance ?? 0) + (counts?.sessionLogs ?? 0) > 0;
  const reason =
    'Buổi này đã có điểm danh hoặc nhật ký giảng dạy. Đổi lịch sẽ làm lệch dữ liệu đã ghi, nên phải hủy buổi rồi tạo buổi mới để giữ nguyên lịch sử.';
  return { locked, reason: locked ? reason : '' };
}

export function dayLockId(date: unknown): string {
  return `day_${text(date)}`;
}
