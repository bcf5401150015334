/*
 * Builds the page of one class: its card, the actions open to the role, and its sessions with a
 * search field. Sessions are taken from the model by class id and keep the order they have there.
 * Their dates go to pageOfToday in that same order, so the page it picks fits the cards below.
 */
import { isStaffRole } from '../../../common/centre/staff-role';
import type { SessionView } from '../../../runtime/phone';
import { edition } from '../../edition';
import type { Model, PhoneClass } from '../../model';
import { lessonNo, lessonText } from '../../model/session-facts';
import { badge, btn, displayDay, icon } from '../../ui/blocks';
import { type Html, html } from '../../ui/html';
import { own } from '../../ui/own';
import { emptyLine, searchField } from '../../ui/parts';
import { kindBadge, pageOfToday } from '../../ui/sessions';
import type { View } from '../screen';
import { classCard } from './class-card';

/** One class with what can be done there and its sessions. */
export function oneClass({ user: { role } }: View, model: Model, row: PhoneClass): Html {
  const sessions = model.sessions.filter(({ classId }) => classId === row.id);
  return html`${classCard(model, role, row)}
    <div class="heading"><h2>Tác vụ của lớp</h2></div>
    <div class="actions">${actions(role, row)}</div>
    <div data-filter-group data-ux-page="${pageOfToday(sessions.map(({ date }) => date))}">
      ${edition.searchesClassSessions ? searchField('Tìm buổi học của lớp', 'Tìm ngày, số buổi hoặc phòng') : ''}
      <div class="heading"><h2>Buổi học của lớp</h2>${badge(`${sessions.length} buổi`)}</div>
      ${sessions.map(sessionCard)}
      ${emptyLine(edition.noClassSessions, sessions.length > 0)}
    </div>`;
}

/** A substitute teacher gets no further than the materials. */
function actions(role: string, { id, sessionOnly }: PhoneClass): readonly (Html | '')[] {
  // Two things decide what is offered: the role, and whether the class is only known through a
  // session. Materials are offered in either case, homework and roster not for a session-only
  // class, editing and enrolment to administrators alone.
  const staff = isStaffRole(role);
  return [
    btn('Học liệu', 'materials', { classId: id }, 'teal'),
    sessionOnly ? '' : btn('Bài tập', 'assignments', { classId: id }, 'line'),
    staff && !sessionOnly ? btn('Danh sách học viên', 'roster', { classId: id }, 'line') : '',
    role === 'admin' ? btn('Sửa thông tin lớp', 'classEdit', { id }, 'line') : '',
    role === 'admin' ? btn('Ghi danh học viên', 'enrollment', { id }, 'line') : '',
  ];
}

function sessionCard(session: SessionView): Html {
  const { id, date, start, end, room, status, makeupOf } = session;
  // Cancellation goes before make-up: a make-up session that was itself called off carries the
  // cancelled badge.
  const cancelled = status === 'cancelled';
  const day = displayDay(date);
  // The day as it is stored and as it is shown: people type what they see.
  const search = `${date} Buổi ${lessonNo(session) ?? ''} ${room} ${day}`;
  // The lesson number in the search text is the one on the card, so a make-up for lesson 5 is
  // found under "Buổi 5". A session without a number adds nothing there, where the card shows a
  // dash.
  return html`<section class="card class-session" data-search="${search}" data-day="${date}">
    <div class="card-head">${icon(cancelled ? 'event_busy' : 'event')}<div class="body"><b>${day}</b><span>${start}–${end}</span></div>
      ${kindBadge(cancelled ? 'cancelled' : makeupOf ? 'makeup' : 'scheduled')}</div>
    <div><h3>Buổi ${lessonText(session)}</h3><p class="muted">${own(room, 'Chưa có phòng')}</p></div>
    ${btn('Mở buổi học', 'session', { id }, 'line full')}
  </section>`;
}
