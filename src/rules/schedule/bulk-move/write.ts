import type { Loose } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import type { Session } from '../../../records';
import type { Target } from './options';

/** The same for every attempt to move a session to this place in this batch, so that a retry moves it once. */
export function rowOpId(batchKey: string, target: Loose<Target>): string {
  const place = [
    target.date,
    target.startMin,
    target.endMin,
    target.staffUid,
    target.roomId || `t:${text(target.room)}`,
  ];
  const batch = text(batchKey)
    .replace(/[^A-Za-z0-9]/g, '')
    .slice(0, 24);
  const session = text(target.id)
    .replace(/[^A-Za-z0-9_-]/g, '')
    .slice(0, 30);
  return `bm_${batch}_${session}_${hash(place.map(text).join('_'))}`.slice(0, 90);
}

function hash(content: string): string {
  let value = 0;
  for (let index = 0; index < content.length; index++)
    value = (Math.imul(value, 31) + content.charCodeAt(index)) >>> 0;
  return value.toString(36);
}

/** How a session stood in the preview. The server refuses to move one that has changed since. */
export interface Snapshot {
  readonly date: string;
  readonly startMin: number;
  readonly endMin: number;
  readonly staffUid: string;
  readonly roomKey: string;
}

type Placed = Pick<Session, 'date' | 'startMin' | 'endMin'> &
  Partial<Pick<Session, 'staffUid' | 'roomId' | 'room'>>;

/** The room key only trims a typed room: the server compares this text, not the folded key of the catalogue. */
export function expectOf(session: Placed): Snapshot {
  const { date, startMin, endMin, staffUid, roomId, room } = session;
  const roomKey = roomId ? `id:${roomId}` : `txt:${trimmed(room)}`;
  return { date: text(date), startMin, endMin, staffUid: text(staffUid), roomKey };
}

/** What has changed since the snapshot, in words; empty when nothing has. */
export function expectDiff(snapshot: Loose<Snapshot> | null | undefined, session: Placed): string {
  if (!snapshot) return '';
  const now = expectOf(session);
  const sameTime =
    text(snapshot.date) === now.date &&
    Number(snapshot.startMin) === Number(now.startMin) &&
    Number(snapshot.endMin) === Number(now.endMin);
  const changed = [
    sameTime ? '' : 'ngày / giờ',
    text(snapshot.staffUid) === now.staffUid ? '' : 'giáo viên',
    text(snapshot.roomKey) === now.roomKey ? '' : 'phòng',
  ];
  return changed.filter(Boolean).join(', ');
}
