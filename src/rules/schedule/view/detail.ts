/*
 * Builds the rows of label and value that describe one session, in Vietnamese and in a fixed
 * order. `sessionFactRows` collects them, asks `staffLabel` where no teacher name is given and
 * `roomFact` for the place. The reader's role decides on the cancel reason and on the words for an
 * unknown teacher.
 */
import { type Loose, list } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import type { Role, Session } from '../../../records';
import { dayLabel } from '../dates';
import { slotLabel } from '../time';
import { statusLabel } from './status';

interface Fact {
  readonly label: string;
  readonly value: string;
}

/** The reason stands in the session's private part, which only administrators read. */
type SessionDetail = Loose<Session & { cancelReason: string }>;

export function sessionFactRows(
  role: Role | '',
  session: SessionDetail | null | undefined,
  staffName?: string | null,
  classStaffUids?: readonly Session['staffUid'][] | null,
): Fact[] {
  if (!session) return [];
  const date = text(session.date);
  const facts = [
    { label: 'Lớp', value: text(session.classId) || '—' },
    { label: 'Ngày', value: `${dayLabel(date)} · ${date}` },
    { label: 'Giờ', value: slotLabel(session.startMin, session.endMin) },
    { label: 'Giáo viên', value: staffName || staffLabel(role, session.staffUid) },
  ];
  // With no known class teachers the row is left out; otherwise an empty list would make every
  // teacher a substitute.
  const classStaff = list(classStaffUids);
  if (session.staffUid && classStaff.length > 0) {
    const value = classStaff.includes(session.staffUid) ? 'Giáo viên lớp' : 'Dạy thay';
    facts.push({ label: 'Phân công', value });
  }
  facts.push({ label: 'Phòng', value: roomFact(session) });
  facts.push({ label: 'Trạng thái', value: statusLabel(session.status) });
  // The role is checked even if the session carries a reason, so other roles do not get the row.
  if (role === 'admin' && session.cancelReason)
    facts.push({ label: 'Lý do hủy', value: text(session.cancelReason) });
  return facts;
}

function roomFact({ roomId, room, campusLabel }: SessionDetail): string {
  // The id decides, not the name: with a campus this gives `Cơ sở 1 · P.201`, and without a name
  // the plain word `Phòng`. A room without an id is marked as written by hand.
  if (roomId) return `${campusLabel ? `${campusLabel} · ` : ''}${text(room) || 'Phòng'}`;
  return room ? `${room} (ghi tay, chưa gắn danh mục)` : 'Chưa có phòng';
}

/** Never shows a uid: learners and parents may not list users, so many names are unknown to them. */
export function staffLabel(role: Role | '', uid: unknown, knownName?: unknown): string {
  const name = trimmed(knownName);
  // A known name wins even without a uid.
  if (name) return name;
  if (!uid) return 'Chưa gán';
  return role === 'admin' ? 'Không còn trong danh sách' : 'Giáo viên';
}

/**
 * Each role other than `admin`, the empty one included, is told that sessions can only be viewed.
 */
export function sessionViewLead(role: Role | ''): string {
  return role === 'admin'
    ? 'Bấm Sửa để dời lịch, hoặc Hủy buổi.'
    : 'Chỉ xem thông tin buổi. Cổng này không sửa hay hủy lịch.';
}
