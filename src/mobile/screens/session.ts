/*
 * Paints the detail screen of one session, named by the route's id. The session is read through
 * the runtime, while its class and the sessions linked to it by a make-up are looked up in the
 * view's model, so each lookup may come back empty. The role and the session's status then decide
 * which sections follow the summary. The sections only draw buttons that lead to other screens;
 * nothing is saved here.
 */
import { isStaffRole } from '../../common/centre/staff-role';
import { type SessionView, sessionView } from '../../runtime/phone';
import { courseEntry } from '../courses/entry';
import { isMakeup, kindOf, lessonNo, lessonText } from '../model/session-facts';
import { btn, displayDay, empty, ownFact, sessionTeacher } from '../ui/blocks';
import { type Html, html } from '../ui/html';
import { own } from '../ui/own';
import { fact } from '../ui/parts';
import { kindBadge } from '../ui/sessions';
import type { Screen, View } from './screen';

export const session: Screen = { title: 'Chi tiết buổi học', paint };

/**
 * A failed read is not caught here: the rejected promise goes to the caller of paint.
 */
async function paint(view: View): Promise<Html> {
  const { user, params, runtime } = view;
  // Without an id nothing is read and null is passed on. An id that yields no session ends in the
  // same message, so the user is not told which case it was.
  const found = sessionView(params.id ? await runtime.read('sessionById', String(params.id)) : null);
  if (!found) return empty('Không có quyền mở buổi học.');
  const staff = isStaffRole(user.role);
  // The record buttons need a staff role and a session that was not cancelled. The scheduling
  // section is for admin alone, and dispatch may still leave it empty.
  return html`${summary(view, found)}
    ${context(view, found)}
    ${learning(view, found)}
    ${staff && found.status !== 'cancelled' ? teachingRecord(found) : ''}
    ${user.role === 'admin' ? dispatch(view, found) : ''}`;
}

/**
 * Undefined when the model does not hold the class, which is why the callers read it with ?. and
 * bring their own fallback.
 */
function classOf({ model }: View, { classId }: SessionView) {
  return model.classes.find(({ id }) => id === classId);
}

/**
 * A missing program name or room is replaced by a general phrase, so the card keeps its shape.
 */
function summary(view: View, found: SessionView): Html {
  const { classId, date, start, end, room } = found;
  const ofClass = classOf(view, found);
  return html`<section class="card session-summary">
    <div class="card-head"><span class="class-code">${classId}</span>${kindBadge(kindOf(found))}</div>
    <div><h2>${own(ofClass?.programName, 'Buổi học')}</h2><p>Nội dung buổi ${lessonText(found)}</p></div>
    <div class="facts">
      ${fact('calendar_month', displayDay(date))}
      ${fact('schedule', `${start} – ${end}`)}
      ${fact('meeting_room', own(room, 'Chưa có phòng'))}
      ${fact('person', ownFact(sessionTeacher(view.model, found, ofClass)))}
    </div>
  </section>`;
}

/** What a make-up replaces, or what replaces a cancelled session. */
function context({ model: { sessions } }: View, found: SessionView): Html | '' {
  // Tested before the status, so a make-up that was itself cancelled is still explained as a
  // make-up.
  if (isMakeup(found)) {
    // The original may not be among the user's sessions. The text then stands without the button.
    const replaced = sessions.find(({ id }) => id === found.makeupOf);
    return html`<section class="card session-context">
      <h3>Học bù, giữ nội dung buổi gốc</h3>
      <p>Học liệu và nội dung chuẩn dùng buổi ${lessonText(found)}. Điểm danh và nhật ký ghi riêng cho buổi bù này.</p>
      ${replaced ? btn('Xem buổi gốc đã nghỉ', 'session', { id: replaced.id }, 'line full') : ''}
    </section>`;
  }
  if (found.status !== 'cancelled') return '';
  // Undefined both when no make-up is set and when the user's model does not hold it; one sentence
  // answers both cases.
  const replacement = sessions.find(({ id }) => id === found.makeupBy);
  return html`<section class="card session-context warning">
    <h3>Buổi này đã nghỉ</h3>
    <p>Không ghi điểm danh hoặc nhật ký mới vào buổi đã nghỉ.</p>
    ${
      replacement
        ? btn('Xem buổi học bù', 'session', { id: replacement.id }, 'teal full')
        : html`<p class="muted">Chưa có buổi bù được phép xem.</p>`
    }
  </section>`;
}

/**
 * The materials are asked for by class and lesson number, not by session id, so a make-up opens
 * those of the lesson it repeats. The class's assignments are left out when the class is marked
 * sessionOnly.
 */
function learning(view: View, found: SessionView): Html {
  const { classId } = found;
  const ofClass = classOf(view, found);
  const lesson = lessonNo(found);
  return html`<div class="heading"><h2>Học tập của buổi</h2></div>
    <div class="actions">
      ${courseEntry(view.user.role, ofClass, lesson)}
      ${btn('Học liệu buổi này', 'materials', { classId, sessionNo: lesson }, 'teal')}
      ${ofClass?.sessionOnly ? '' : btn('Bài tập của lớp', 'assignments', { classId }, 'line')}
    </div>`;
}

/**
 * Passes only the session's id on. The check of role and status is made in paint, not here.
 */
function teachingRecord({ id }: SessionView): Html {
  return html`<div class="heading"><h2>Ghi nhận giảng dạy</h2></div>
    <p class="muted">Điểm danh và nhật ký được lưu trên hai màn riêng. Nội dung đào tạo chuẩn chỉ đọc.</p>
    <div class="actions">${btn('Điểm danh', 'attendance', { id }, 'teal')}${btn('Nhật ký', 'journal', { id }, 'line')}</div>`;
}

/**
 * Three outcomes: a session that stands can be moved or cancelled, a cancelled one without a
 * make-up can be made up for, and otherwise nothing is drawn. For a cancelled make-up the original
 * decides, so if that still names a make-up in makeupBy, no button appears.
 */
function dispatch({ model: { sessions } }: View, found: SessionView): Html | '' {
  const isCancelled = found.status === 'cancelled';
  // Only the original can be made up for, also when its make-up was cancelled too.
  const original = isCancelled && isMakeup(found) ? sessions.find(({ id }) => id === found.makeupOf) : found;
  // Once a make-up is set, changes are made on the make-up's screen.
  if (!original || (isCancelled && original.makeupBy)) return '';
  // Takes the id of the original, which differs from the session on screen when that is a
  // cancelled make-up.
  const edit = (label: string, mode: string, style: string) =>
    btn(label, 'sessionEdit', { id: original.id, mode }, style);
  const buttons = isCancelled
    ? edit('Học bù cả lớp', 'makeup', 'teal')
    : [edit('Điều chỉnh lịch', 'move', 'line'), edit('Nghỉ cả lớp', 'cancel', 'line')];
  return html`<div class="heading"><h2>Điều phối buổi học</h2></div><div class="actions">${buttons}</div>`;
}
