import type { Session } from '../../records';
import { overlaps } from '../clock';
import type { Loose } from '../record';

export type RoomTest<A, B = A> = (a: A, b: B) => boolean;

/** What two sessions would need at once: "lớp", "giáo viên", "phòng", in this order. */
export function conflictKinds<A extends Loose<Session>, B extends Loose<Session>>(
  a: A,
  b: B,
  roomSame: RoomTest<A, B>,
): string[] {
  if (a.date !== b.date || !overlaps(a, b)) return [];
  const kinds: string[] = [];
  if (a.classId && a.classId === b.classId) kinds.push('lớp');
  if (a.staffUid && a.staffUid === b.staffUid) kinds.push('giáo viên');
  if (roomSame(a, b)) kinds.push('phòng');
  return kinds;
}
