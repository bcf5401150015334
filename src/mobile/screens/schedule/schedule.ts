/*
 * Draws the timetable as day blocks of session rows, under a row of totals and a set of filters.
 * Each row carries its facts as data attributes, which the filters and calendars read, while its
 * visible card may be left out. A row without a card is marked with its session id, and fillRow
 * later turns that id into the card. The two buttons of the filter card clear the controls, set
 * the date anew and run the filter again.
 */
import { text } from '../../../common/text';
import type { SessionView } from '../../../runtime/phone';
import type { Model } from '../../model';
import { kindLabels, kindOf, lessonText, today } from '../../model/session-facts';
import { badge, btn, displayDay, icon, ownFact, sessionTeacher } from '../../ui/blocks';
import { filterSelect } from '../../ui/choices';
import { type Html, html, trusted } from '../../ui/html';
import type { IconName } from '../../ui/icons';
import { filterRows } from '../../ui/lists/filter';
import { groupOf, rowsOf } from '../../ui/lists/group';
import { emptyLine, fact, searchField } from '../../ui/parts';
import { kindBadge, pageOfToday } from '../../ui/sessions';
import type { Click, Screen, View } from '../screen';

/**
 * A role without an entry gets the general heading in agenda.
 */
const headings: Readonly<Record<string, string>> = {
  admin: 'Điều phối lịch',
  gv: 'Lịch dạy của bạn',
  ph: 'Lịch học của con',
};

/** The agenda. The calendars draw their weeks and months from its rows. */
export const schedule: Screen = {
  title: 'Lịch học',
  paint,
  fillRow: agendaCard,
  clicks: {
    'data-schedule-today': (click) => resetFilters(click, today()),
    'data-schedule-reset': (click) => resetFilters(click, ''),
  },
};

/**
 * What a caller of agenda may vary: the frame around the filter fields, and whether the cards are
 * drawn at once.
 */
interface AgendaLayout {
  /**
   * The result is placed inside .agenda-filters, where resetFilters looks for the controls. It
   * must contain the given fields, or there is nothing to filter by or reset.
   */
  frameFilters(fields: Html): Html;
  /** Without it a row starts empty, and is filled when the pager first shows it. */
  readonly card?: typeof sessionCard;
}

/**
 * No card is passed, so this screen's rows start empty and depend on fillRow.
 */
function paint(view: View): Html {
  return html`${summary(view.model)}${agenda(view, { frameFilters: folded })}`;
}

function folded(fields: Html): Html {
  return html`<details class="schedule-filter-details">
    <summary><span>Bộ lọc nâng cao <span data-active-schedule-filters></span></span>${icon('expand_more')}</summary>${fields}
  </details>`;
}

/**
 * The option values are class ids and session kinds, the same values that agendaRow writes to
 * data-class and data-status. The two sides must change together.
 */
function filterFields({ classes }: Model): Html {
  const codes = classes.map(({ id, code }) => [id, text(code)] as const);
  return html`<div class="schedule-filter-fields">
    <label>Ngày học<input type="date" data-date aria-label="Lọc ngày học"></label>
    ${filterSelect('Lớp học', 'class', 'Tất cả lớp', codes)}
    ${filterSelect('Loại buổi', 'status', 'Tất cả buổi', Object.entries(kindLabels))}
  </div>`;
}

/**
 * Draws all sessions of the model, so the count starts at their full number. The page that holds
 * today is worked out from the dates in the same order and handed over in data-ux-page.
 */
export function agenda({ user: { role }, model }: View, layout: AgendaLayout): Html {
  const { sessions } = model;
  // Without layout.card the third argument is undefined, which makes agendaRow mark the row as
  // unfilled.
  const rowOf = (session: SessionView) => agendaRow(model, session, layout.card?.(model, session));
  return html`<div class="agenda" data-filter-group data-ux-page="${pageOfToday(sessions.map(({ date }) => date))}">
      <div class="heading list-heading"><h2>${headings[role] ?? 'Lịch học của bạn'}</h2>
        <span class="badge" data-filter-count>${sessions.length} kết quả</span></div>
      <div class="card agenda-filters">
        ${searchField('Tìm lịch theo lớp, giáo viên hoặc phòng', 'Tìm lớp, giáo viên, phòng')}
        ${layout.frameFilters(filterFields(model))}
        <button type="button" class="btn teal" data-schedule-today>Hôm nay</button>
        <button type="button" class="btn line" data-schedule-reset>Xem tất cả</button>
      </div>
      ${[...byDay(sessions)].map(([day, own]) => dayBlock(day, own.map(rowOf)))}
      ${emptyLine('Chưa có buổi học phù hợp trong quyền truy cập.', sessions.length > 0)}
    </div>`;
}

/** For wide screens alone. */
function summary({ classes, sessions }: Model): Html {
  // Empty values are dropped before counting, so sessions without a room or teacher add nothing:
  // "A", "" and "A" count as 1.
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

/**
 * A Map keeps the order of insertion, so the days stand in the order in which the model first
 * names them, and the sessions of a day keep theirs. Nothing is sorted here.
 */
function byDay(sessions: readonly SessionView[]): ReadonlyMap<string, readonly SessionView[]> {
  const days = new Map<string, SessionView[]>();
  for (const session of sessions) days.set(session.date, [...(days.get(session.date) ?? []), session]);
  return days;
}

function dayBlock(day: string, rows: readonly Html[]): Html {
  // The whole attribute is inserted as markup, quotes included. It is one of two fixed strings; no
  // session data may be put into it.
  const now = trusted(day === today() ? 'class="today"' : '');
  return html`<div class="agenda-day" data-agenda-day="${day}"><h3 ${now}><span>${displayDay(day)}</span></h3>${rows}</div>`;
}

/**
 * Shared by the row's attributes and the visible card, so that what is filtered is also what is
 * read. A session whose class is not in the model has no program, and an empty room becomes a
 * phrase.
 */
function factsOf(model: Model, session: SessionView) {
  const ofClass = model.classes.find(({ id }) => id === session.classId);
  return {
    program: ofClass?.programName,
    time: `${session.start} – ${session.end}`,
    room: session.room || 'Chưa có phòng',
    teacher: sessionTeacher(model, session, ofClass),
  };
}

/** A year has thousands of sessions and a page shows ten: a row starts with only what filters and calendars read. */
function agendaRow(model: Model, session: SessionView, card?: Html): Html {
  const { id, classId, date } = session;
  const { program, time, room, teacher } = factsOf(model, session);
  const kind = kindOf(session);
  // Takes session.room and not the room from factsOf, so a search does not match the words that
  // stand in for a missing room.
  const search = [classId, program, teacher, session.room].map(text).join(' ');
  // data-unfilled holds the key that agendaCard receives later. A row that already has its card
  // goes without the attribute, so it is not asked for again.
  return html`<article class="agenda-card ${kind}" ${card ? '' : html`data-unfilled="${id}"`} data-session="${id}" data-search="${search}" data-class="${classId}" data-status="${kind}" data-day="${date}" data-time="${time}" data-room="${room}" data-teacher="${teacher}">${card}</article>`;
}

/**
 * The key is a session id from data-unfilled. An id that the model does not hold gives empty
 * content instead of an error.
 */
function agendaCard(model: Model, id: string): Html {
  const session = model.sessions.find((one) => one.id === id);
  return session ? sessionCard(model, session) : html``;
}

/**
 * Has the shape that AgendaLayout.card asks for, so another layout can pass it to draw the cards
 * at once. Without a program name the class id serves as the title.
 */
export function sessionCard(model: Model, session: SessionView): Html {
  const { program, time, room, teacher } = factsOf(model, session);
  const lesson = lessonText(session);
  return html`<div class="agenda-card-head"><b>${time}</b>${kindBadge(kindOf(session))}</div>
    <h4 data-no-translate>${program || session.classId}</h4>
    ${badge(`${session.classId} · Buổi ${lesson}`)}
    <div class="agenda-facts">${fact('meeting_room', ownFact(room))}${fact('person', ownFact(teacher))}</div>
    ${btn(`Xem buổi ${lesson}`, 'session', { id: session.id }, 'line full')}`;
}

/**
 * A day sets the date filter to it; an empty string leaves every filter clear.
 */
function resetFilters({ app, button }: Click, day: string): void {
  const group = groupOf(button, app);
  for (const control of group.querySelectorAll<HTMLInputElement>('.agenda-filters :is(input, select)')) {
    control.value = '';
  }
  // Comes after the loop, which empties the date field as well, and before filterRows, which is
  // given no values and has to find them in the group.
  const date = group.querySelector<HTMLInputElement>('[data-date]');
  if (date) date.value = day;
  // "Xem tất cả" shows the list as it opened: at today, not where the timetable began months ago.
  filterRows(group, app, day ? 1 : pageOfToday(rowsOf(group).map((row) => text(row.dataset.day))));
}
