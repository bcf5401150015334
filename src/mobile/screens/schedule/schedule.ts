import { text } from '../../../common/text';
import type { SessionView } from '../../../runtime/phone';
import type { Model } from '../../model';
import { kindLabels, kindOf, lessonText, today } from '../../model/session-facts';
import { badge, btn, displayDay, icon, sessionTeacher } from '../../ui/blocks';
import { type Html, html, trusted } from '../../ui/html';
import type { IconName } from '../../ui/icons';
import { filterRows } from '../../ui/lists/filter';
import { groupOf } from '../../ui/lists/group';
import { choice, emptyLine, fact, searchField } from '../../ui/parts';
import { kindBadge, pageOfToday } from '../../ui/sessions';
import type { Click, Screen, View } from '../screen';

const headings: Readonly<Record<string, string>> = {
  admin: 'Điều phối lịch',
  gv: 'Lịch dạy của bạn',
  ph: 'Lịch học của con',
};

/** The agenda. The calendars draw their weeks and months from its rows. */
export const schedule: Screen = {
  title: 'Lịch học',
  paint,
  clicks: {
    'data-schedule-today': (click) => resetFilters(click, today()),
    'data-schedule-reset': (click) => resetFilters(click, ''),
  },
};

function paint({ user: { role }, model }: View): Html {
  const { sessions, classes } = model;
  const days = [...new Set(sessions.map(({ date }) => date))].sort();
  return html`${summary(model)}
    <div class="agenda" data-filter-group data-ux-page="${pageOfToday(sessions)}">
      <div class="heading list-heading"><h2>${headings[role] ?? 'Lịch học của bạn'}</h2>
        <span class="badge" data-filter-count>${sessions.length} kết quả</span></div>
      <div class="card agenda-filters">
        ${searchField('Tìm lịch theo lớp, giáo viên hoặc phòng', 'Tìm lớp, giáo viên, phòng')}
        <details class="schedule-filter-details">
          <summary><span>Bộ lọc nâng cao <span data-active-schedule-filters></span></span>${icon('expand_more')}</summary>
          <div class="schedule-filter-fields">
            <label>Ngày học<input type="date" data-date aria-label="Lọc ngày học"></label>
            ${choice(
              'Lớp học',
              'class-filter',
              'Tất cả lớp',
              classes.map(({ id, code }) => [id, text(code)]),
            )}
            ${choice('Loại buổi', 'status-filter', 'Tất cả buổi', Object.entries(kindLabels))}
          </div>
        </details>
        <button type="button" class="btn teal" data-schedule-today>Hôm nay</button>
        <button type="button" class="btn line" data-schedule-reset>Xem tất cả</button>
      </div>
      ${days.map((day) => dayBlock(model, day))}
      ${emptyLine('Chưa có buổi học phù hợp trong quyền truy cập.', sessions.length > 0)}
    </div>`;
}

/** For wide screens alone. */
function summary({ classes, sessions }: Model): Html {
  const distinct = (values: readonly string[]) => new Set(values.filter(Boolean)).size;
  const tiles: readonly (readonly [IconName, number, string])[] = [
    ['school', classes.length, 'Lớp học'],
    ['calendar_month', sessions.filter(({ status }) => status !== 'cancelled').length, 'Buổi đã xếp'],
    ['meeting_room', distinct(sessions.map(({ room }) => room)), 'Phòng học'],
    ['person', distinct(sessions.map(({ staffUid }) => staffUid)), 'Giáo viên'],
  ];
  return html`<div class="desktop-summary">${tiles.map(
    ([name, count, label]) =>
      html`<div class="card">${icon(name)}<div><b>${count}</b><span>${label}</span></div></div>`,
  )}</div>`;
}

function dayBlock(model: Model, day: string): Html {
  const now = trusted(day === today() ? 'class="today"' : '');
  const sessions = model.sessions.filter(({ date }) => date === day);
  return html`<div class="agenda-day" data-agenda-day><h3 ${now}><span>${displayDay(day)}</span></h3>
    ${sessions.map((session) => agendaCard(model, session))}</div>`;
}

function agendaCard(model: Model, session: SessionView): Html {
  const { id, classId, date, start, end, room } = session;
  const ofClass = model.classes.find((row) => row.id === classId);
  const teacher = sessionTeacher(model, session, ofClass);
  const kind = kindOf(session);
  const lesson = lessonText(session);
  const search = [classId, ofClass?.programName, teacher, room].map(text).join(' ');
  return html`<article class="agenda-card ${kind}" data-search="${search}" data-class="${classId}" data-status="${kind}" data-day="${date}">
    <div class="agenda-card-head"><b>${start} – ${end}</b>${kindBadge(kind)}</div>
    <h4>${ofClass?.programName || classId}</h4>
    ${badge(`${classId} · Buổi ${lesson}`)}
    <div class="agenda-facts">${fact('meeting_room', room || 'Chưa có phòng')}${fact('person', teacher)}</div>
    ${btn(`Xem buổi ${lesson}`, 'session', { id }, 'line full')}
  </article>`;
}

function resetFilters({ app, button }: Click, day: string): void {
  const group = groupOf(button, app);
  for (const control of group.querySelectorAll<HTMLInputElement>('.agenda-filters :is(input, select)')) {
    control.value = '';
  }
  const date = group.querySelector<HTMLInputElement>('[data-date]');
  if (date) date.value = day;
  filterRows(group, app);
}
