/** Moves a session, cancels it, or makes up for a cancelled one. The provider checks times and clashes. */

import { isStaffRole } from '../../../common/centre/staff-role';
import { finite } from '../../../common/number';
import { fields } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import type { SeenSession, SessionPlace, UserRow } from '../../../provider/contract';
import { type SessionView, sessionView } from '../../../runtime/phone';
import { displayDay } from '../../ui/blocks';
import { type Html, html } from '../../ui/html';
import { refuse, requireFilled, type Saved, type Saving } from '../editor';
import { confirmation, fact, field, form, note, ownFact, pair, select } from '../parts/form';
import { type OfficeVisit, teacherChoices } from './office';
import { roomNamed } from './room';

/**
 * Reads the session afresh by its id, then lets params.mode pick the form: 'cancel' gives the
 * cancellation form, 'makeup' the slot form for a new session, and any other mode, or none, the
 * slot form for a move. A session that cannot be viewed is refused before either form is built.
 */
export async function sessionScreen({ read, users, params }: OfficeVisit): Promise<Html> {
  const session =
    sessionView(await read('sessionById', text(params.id))) ?? refuse('Buổi học không còn tồn tại.');
  if (params.mode === 'cancel') return cancellationForm(session, users);
  const isMakeup = params.mode === 'makeup';
  // Only a make-up is tied to a status here: it must start from a session already cancelled.
  if (isMakeup && session.status !== 'cancelled') refuse('Tạo buổi bù từ buổi gốc đã nghỉ.');
  return slotForm(session, users, isMakeup);
}

/**
 * The time and teacher are shown as facts; cancelSession takes only the reason, the confirmation
 * and the session id from the context. The teacher is looked up among all users, so one who is no
 * longer active is still named.
 */
function cancellationForm(session: SessionView, users: readonly UserRow[]): Html {
  const { id, classId, date, start, end, staffUid } = session;
  const time = `${displayDay(date)} · ${start}–${end}`;
  return form(
    'sessionCancel',
    { sessionId: id },
    html`<h2>Nghỉ cả lớp ${classId}</h2><p>${time}</p>
      ${fact('Ngày học', 'time', time)}
      ${ownFact('Giáo viên', 'teacher', users.find(({ uid }) => uid === staffUid)?.name)}
      ${field('Lý do nghỉ', 'reason', '')}
      ${confirmation('Xác nhận nghỉ cả lớp; giữ nguyên nội dung và lịch sử')}`,
    'Xác nhận nghỉ cả lớp',
  );
}

function slotForm(session: SessionView, users: readonly UserRow[], isMakeup: boolean): Html {
  const { id, classId, date, start, end, startMin, endMin, staffUid, room, roomId } = session;
  // A session that carries another lesson's content keeps that number: contentSessionNo 5 on
  // session 9 stays 5, and without it the session's own 9 is used.
  const contentSessionNo = session.contentSessionNo ?? session.sessionNo;
  // Stricter than activeAs: a user whose active flag is missing is not offered. teacherChoices
  // still adds the session's present teacher.
  const staff = users.filter(({ role, active }) => isStaffRole(role) && active === true);
  // Snapshot for the conflict check of a move, carried in the form's context and read back by
  // seenSession, so the keys must agree in both places. The prefix keeps catalogued and typed
  // rooms apart: roomId 'r7' gives 'id:r7', while a room ' P2 ' without an id gives 'txt:P2'.
  const expect = {
    date,
    startMin,
    endMin,
    staffUid,
    roomKey: roomId ? `id:${roomId}` : `txt:${room.trim()}`,
  };
  return form(
    'sessionEdit',
    { sessionId: id, mode: isMakeup ? 'makeup' : 'move', contentSessionNo, expect },
    html`<h2>${isMakeup ? 'Học bù cả lớp' : 'Điều chỉnh lịch'}</h2>
      <p>${contentSessionNo ? `${classId} · Giữ nội dung buổi ${contentSessionNo}` : classId}</p>
      ${field('Ngày học', 'date', date, 'date')}
      ${pair(field('Bắt đầu', 'start', start, 'time'), field('Kết thúc', 'end', end, 'time'))}
      ${select('Giáo viên', 'staffUid', teacherChoices(staff, users, staffUid), staffUid)}
      ${field('Phòng học', 'room', room)}
      ${field('Lý do điều chỉnh', 'reason', '')}
      ${note('Hệ thống kiểm trùng lớp, giáo viên và phòng trước khi lưu.')}`,
    isMakeup ? 'Tạo buổi học bù' : 'Lưu lịch',
  );
}

function showSession(message: string, id: string): Saved {
  return { message, route: { screen: 'session', params: { id } } };
}

export async function cancelSession(saving: Saving): Promise<Saved> {
  requireFilled(saving, ['reason', 'confirmed'], 'Nhập lý do và xác nhận nghỉ cả lớp.');
  const sessionId = text(saving.context.sessionId);
  await saving.write('sessionCancel', { sessionId, reason: saving.value('reason') });
  return showSession('Đã ghi nghỉ cả lớp; nội dung buổi gốc được giữ lại.', sessionId);
}

/**
 * One form serves two writes, told apart by the mode in its context. The room is resolved while
 * the slot is built, so a room name that is refused stops the save before anything is written.
 */
export async function saveSession(saving: Saving): Promise<Saved> {
  const { write, context, value } = saving;
  requireFilled(saving, ['reason'], 'Nhập lý do điều chỉnh.');
  const sessionId = text(context.sessionId);
  const isMakeup = context.mode === 'makeup';
  const slot = {
    date: value('date'),
    start: value('start'),
    end: value('end'),
    staffUid: value('staffUid'),
    ...(await roomOf(saving, sessionId)),
    reason: value('reason'),
  };
  if (isMakeup) {
    const contentSessionNo = finite(context.contentSessionNo);
    // The make-up is a new session that points back to the cancelled one. It sends the content
    // number and no snapshot, where a move sends the snapshot and no content number.
    const { id } = await write('sessionMakeup', { ...slot, fromSessionId: sessionId, contentSessionNo });
    // Opens the session named in the answer, or the original one when the answer has no id.
    return showSession('Đã tạo buổi học bù, giữ nội dung buổi gốc.', id || sessionId);
  }
  const { id } = await write('sessionMove', { ...slot, sessionId, expect: seenSession(context.expect) });
  return showSession('Đã điều chỉnh lịch.', id || sessionId);
}

/** An untouched field stands for the session's own room, which a make-up takes over. */
async function roomOf({ read, value }: Saving, sessionId: string): Promise<SessionPlace> {
  const room = value('room');
  const session = await read('sessionById', sessionId);
  // Keeps the stored id without asking the catalogue, so an untouched name that several campuses
  // share is not refused as ambiguous.
  if (session && room === trimmed(session.room)) return { room, roomId: text(session.roomId) };
  // The session's campus settles which room is meant when the name occurs more than once. A name
  // that matches nothing, or an empty field, is kept as plain text with an empty roomId.
  const place = await roomNamed({ read }, room, session?.campusId);
  return place ? { room: place.room, roomId: place.roomId } : { room, roomId: '' };
}

/** The session as the form showed it: the provider refuses the move when somebody has changed it since. */
function seenSession(expect: unknown): SeenSession {
  const { date, startMin, endMin, staffUid, roomKey } = fields(expect);
  return {
    date: text(date),
    startMin: Number(startMin),
    endMin: Number(endMin),
    staffUid: text(staffUid),
    roomKey: text(roomKey),
  };
}
