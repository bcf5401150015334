/** Whether a room is free, by one lock for each room, date and slot. */
import { filled, type Loose, type Rows } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import type { Session } from '../../../records';

/**
 * The older way of keeping a room free: one lock per room, date and slot text. It misses slots that overlap
 * without being equal; the timetable compares minutes instead.
 */
export interface SlotLock {
  readonly id: string;
  readonly room: string;
  readonly date: string;
  readonly slot: string;
  readonly sessionId: Session['id'];
}

export function sessionId(classId: unknown, date: unknown, slot: unknown): string {
  return [classId, date, slot].map(trimmed).join('_');
}

export function lockId(room: unknown, date: unknown, slot: unknown): string {
  return [room, date, slot].map(trimmed).join('_');
}

export function sessionsInRange<T extends Loose<Session>>(
  sessions: Rows<T>,
  from?: string | null,
  to?: string | null,
): T[] {
  return filled(sessions).filter(({ date }) => (!from || text(date) >= from) && (!to || text(date) <= to));
}

/** Why the room's slot can't be taken, or null. A session does not stand in its own way. */
export function checkSlotFree(locks: Rows<Loose<SlotLock>>, wanted: Loose<SlotLock>): string | null {
  const id = lockId(wanted.room, wanted.date, wanted.slot);
  const held = filled(locks).find((lock) => lock.id === id || lockId(lock.room, lock.date, lock.slot) === id);
  if (!held || (wanted.sessionId && wanted.sessionId === held.sessionId)) return null;
  return 'Chỗ phòng/giờ đã khóa cho buổi khác';
}

export interface SlotRequest extends Pick<Session, 'classId' | 'date' | 'slot' | 'room'> {
  readonly staffUid?: Session['staffUid'];
  readonly locks?: Rows<Loose<SlotLock>>;
  readonly sessionId?: Session['id'];
}

export type CreateBatch =
  | { readonly ok: false; readonly reason: string }
  | {
      readonly ok: true;
      readonly session: Omit<Session, 'startMin' | 'endMin'>;
      readonly lock: SlotLock;
    };

/** The session and the lock on its room, to be written together. */
export function buildCreateBatch(request: SlotRequest): CreateBatch {
  const { classId, date, slot, room, staffUid, locks } = request;
  const reason = checkSlotFree(locks, request);
  if (reason) return { ok: false, reason };
  const id = sessionId(classId, date, slot);
  return {
    ok: true,
    session: { id, classId, date, slot, room, staffUid: staffUid || '', status: 'scheduled' },
    lock: { id: lockId(room, date, slot), room, date, slot, sessionId: id },
  };
}
