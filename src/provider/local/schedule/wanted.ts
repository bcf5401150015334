import { namedSessionCount } from '../../../common/centre/session-count';
import { finite } from '../../../common/number';
import type { Unread } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import { vietnamMidnight, vietnamTime } from '../../../common/vietnam-time';
import type { Session } from '../../../records';
import type { StoredRow } from '../core/collections';
import type { Core } from '../core/core';
import { Failure } from '../core/failure';
import { scheduleRules } from './write';

type Place = Pick<Session, 'room' | 'roomId' | 'campusId' | 'campusLabel'>;
type Wanted = Pick<Session, 'classId' | 'date' | 'startMin' | 'endMin' | 'slot' | 'staffUid'> &
  Partial<Place>;

/** The session that the form asks for, laid over the one that moves, checked against the centre's records. */
export function scheduleWant(core: Core, payload: Unread, old?: StoredRow<'sessions'>): Wanted {
  const rules = scheduleRules(core);
  const form = rules.normalize({
    ...old,
    ...payload,
    start: payload.start || rules.toHhmm(old?.startMin),
    end: payload.end || rules.toHhmm(old?.endMin),
  });
  if (!form.ok) throw new Error(form.reason);
  const { classId, date, staffUid } = form.value;

  const classStatus = core.store.get('classes', classId)?.status ?? 'missing';
  if (['missing', 'closed', 'paused', 'completed'].includes(text(classStatus))) {
    throw new Error('Lớp không tồn tại hoặc không còn xếp lịch được.');
  }
  if (vietnamTime(vietnamMidnight(date)).date !== date) throw new Error('Ngày lịch không hợp lệ.');
  if (staffUid && !mayTeach(core.store.get('users', staffUid))) {
    throw new Error('Giáo viên không tồn tại hoặc ngừng hoạt động.');
  }
  return { ...form.value, ...placeOf(core, payload, old) };
}

function mayTeach(user: Unread | undefined): boolean {
  return ['gv', 'admin'].includes(text(user?.role)) && user?.active === true && user.authDisabled !== true;
}

function placeOf(core: Core, payload: Unread, old?: StoredRow<'sessions'>): Partial<Place> {
  const roomId = trimmed(payload.roomId === undefined ? old?.roomId : payload.roomId);
  // A room typed by hand clears the ids and the campus of the catalogue room that it replaces.
  if (!roomId) return old?.roomId ? { roomId: '', campusId: '', campusLabel: '' } : {};
  const room = core.store.get('rooms', roomId);
  const campusId = text(room?.campusId);
  const campus = core.store.get('campuses', campusId);
  // A place that has closed takes no new session, but those that have it keep it when they move.
  const isKept = roomId === trimmed(old?.roomId);
  if (!room || !campus || !(isKept || (isOpen(room) && isOpen(campus)))) {
    throw new Error('Phòng danh mục chưa có hoặc ngừng hoạt động trong demo.');
  }
  if (trimmed(payload.campusId) && trimmed(payload.campusId) !== campusId) {
    throw new Error('Phòng không thuộc cơ sở đã chọn.');
  }
  return {
    roomId,
    room: text(room.name || room.label) || roomId,
    campusId,
    campusLabel: text(campus.name || campus.label),
  };
}

/** A closed place says so in its `status`; an older record says `active: false`. */
function isOpen(place: Unread): boolean {
  return place.active !== false && place.status !== 'inactive';
}

/** Refuses a session whose class, teacher or room is taken at that time. */
export function scheduleConflict(core: Core, wanted: Wanted, movedId?: string): void {
  const rules = scheduleRules(core);
  const sameDay = core.rows('sessions', (row) => row.date === wanted.date);
  const hits = rules.findConflicts(wanted, sameDay, movedId);
  if (!hits.length) return;
  const conflicts = hits.map(({ id }) => text(id));
  throw new Failure('failed-precondition', rules.conflictText(hits), { conflicts });
}

/** The number of a session's content, if the class's programme has it. */
export function scheduleContent(core: Core, classId: unknown, given: unknown): number {
  const programId = core.store.get('classes', text(classId))?.programId;
  const programName = core.store.get('programs', text(programId))?.name;
  const number = finite(given) ?? 0;
  if (!Number.isInteger(number) || number < 1 || number > (namedSessionCount(programName) ?? 500)) {
    throw new Error('Số buổi nội dung không có trong khóa demo.');
  }
  return number;
}
