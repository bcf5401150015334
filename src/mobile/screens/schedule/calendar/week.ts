/** The agenda as a week: days side by side, sessions at the height of their time. */
import { dayFirst } from '../../../../common/words';
import { addDays, startOfWeek } from '../../../../rules/schedule/dates';
import { layoutDayLanes } from '../../../../rules/schedule/view/lanes';
import { today } from '../../../model/session-facts';
import { type Html, html, type Part } from '../../../ui/html';
import {
  type AgendaEvent,
  dateFilter,
  eventsOf,
  insertAhead,
  leaveFilteredDay,
  selectedField,
} from './agenda';
import { eventButton, replaceContent } from './markup';

/**
 * Indexed together with the days counted from Monday, so the order must stay Monday to Sunday.
 */
const weekdays = ['T2', 'T3', 'T4', 'T5', 'T6', 'T7', 'CN'];
/**
 * Opening and closing are minutes since midnight, 480 and 1320, the same unit that minuteOf
 * returns.
 */
const opens = 8 * 60;
const closes = 22 * 60;
/**
 * Pixels for the whole span from opens to closes: 840 minutes on 600 pixels, so an hour is about
 * 43 pixels high.
 */
const gridHeight = 600;
/**
 * The least height of a session's box in pixels, so that a short session still has room for its
 * text.
 */
const lowestBox = 42;
const clock = ['08:00', '10:00', '12:00', '14:00', '16:00', '18:00', '20:00'];

const app = document.getElementById('app');
// The page may load the script anew; one listener is enough.
if (app && !globalThis.QuiloWeekCalendar) app.addEventListener('click', answer);

/**
 * Draws the week that holds the selected day, or only hides the host in another mode. The host is
 * made on the first call and reused after that, so the anchor and selected day in its dataset
 * outlive each redraw.
 */
export function refresh(group: HTMLElement, mode: string): void {
  const host = group.querySelector<HTMLElement>('[data-week-host]') ?? createHost(group);
  host.hidden = mode !== 'week';
  group.classList.toggle('schedule-week-view', mode === 'week');
  if (mode !== 'week') return;

  // The date filter wins, then the day chosen earlier, then today. The || matters: an empty field
  // value must fall through to the next source.
  const selected = dateFilter(group)?.value || chosenDay(group, host) || today();
  const monday = startOfWeek(selected);
  const days = weekdays.map((_, index) => addDays(monday, index));
  // Compared before the next line overwrites the anchor. A new host has no anchor yet, so its
  // first drawing counts as a new week.
  const isNewWeek = host.dataset.anchor !== monday;
  host.dataset.anchor = monday;
  choose(group, host, selected);

  const events = eventsOf(group).filter(({ day }) => days.includes(day));
  const set = (name: string, text: string) => {
    const element = host.querySelector(`[data-week-${name}]`);
    if (element) element.textContent = text;
  };
  const sunday = addDays(monday, 6);
  // Only Sunday's year is shown: the week from 2024-12-30 to 2025-01-05 ends in 2025.
  set('range', `${shortDay(monday)} – ${shortDay(sunday)}/${sunday.slice(0, 4)}`);
  set('count', `${events.length} buổi trong tuần`);
  replaceContent(host.querySelector('.week-grid'), grid(days, events, selected));
  replaceContent(host.querySelector('.day-agenda'), agenda(events, selected));
  // Must follow the drawing of the grid, since showDay looks for the pressed day in it. Within the
  // same week the scroll position is left as the user had it.
  if (isNewWeek) showDay(host);
}

/** The month view's field: the week opens where the month was left, and comes back with the screen. */
function chosenDay(group: HTMLElement, host: HTMLElement): string | undefined {
  // A field that exists but is empty still wins over the host's day, and refresh then goes on to
  // today.
  return selectedField(group)?.value ?? host.dataset.selected;
}

/**
 * Writes the day to both places that chosenDay reads, so the week and the month view agree on the
 * selection. Without the month's field the host alone remembers it.
 */
function choose(group: HTMLElement, host: HTMLElement, day: string): void {
  host.dataset.selected = day;
  const field = selectedField(group);
  if (field) field.value = day;
}

/**
 * Builds the frame with an empty grid and day list, which refresh fills. The toolbar lies outside
 * both, so its buttons survive a redraw and keep the focus.
 */
function createHost(group: HTMLElement): HTMLElement {
  const host = document.createElement('section');
  host.className = 'week-calendar card';
  host.dataset.weekHost = '';
  host.ariaLabel = 'Lịch tuần';
  host.innerHTML = html`<div class="calendar-toolbar">
      <button type="button" class="iconbtn" data-week-step="-1" aria-label="Tuần trước">‹</button>
      <b data-week-range aria-live="polite"></b>
      <button type="button" class="iconbtn" data-week-step="1" aria-label="Tuần sau">›</button>
      <button type="button" class="btn line" data-week-today>Tuần này</button>
      <span class="muted" data-week-count></span>
    </div>
    <div class="week-body"><div class="week-scroll"><div class="week-grid"></div></div><div class="day-agenda"></div></div>`.toString();
  insertAhead(group, host);
  return host;
}

/** On a phone the week is wider than the screen. */
function showDay(host: HTMLElement): void {
  const scroll = host.querySelector<HTMLElement>('.week-scroll');
  const column = host.querySelector<HTMLElement>('.week-day:has([aria-pressed=true])');
  const first = host.querySelector<HTMLElement>('.week-day');
  // Measured from the first day's column and not from the container's edge: Monday gives 0, and a
  // later day is scrolled to where Monday stands at rest.
  if (scroll && column && first) scroll.scrollLeft = column.offsetLeft - first.offsetLeft;
}

function shortDay(day: string): string {
  return dayFirst(day).slice(0, 5);
}

/**
 * Turns a minute of the day into pixels from the top of the grid: 08:00 gives 0, 15:00 gives 420 /
 * 840 * 600 = 300, and 22:00 gives 600.
 */
function topOf(minute: number): number {
  return ((minute - opens) / (closes - opens)) * gridHeight;
}

/**
 * Each day is laid out by itself, so a crowded day raises only its own --lanes.
 */
function grid(days: readonly string[], events: readonly AgendaEvent[], selected: string): Html {
  return html`<div class="week-clock"><span>Giờ</span><div>${clock.map(
    (label) => html`<span style="top: ${topOf(minuteOf(label))}px">${label}</span>`,
  )}</div></div>
    ${days.map((day, index) => {
      const { boxes, lanes } = placed(events.filter((event) => event.day === day));
      return html`<div class="week-day${day === today() ? ' today' : ''}" style="--lanes: ${lanes}">
        <button type="button" data-week-day="${day}" aria-pressed="${String(day === selected)}"><b>${weekdays[index]}</b> ${shortDay(day)}</button>
        <div>${boxes}</div></div>`;
    })}`;
}

/** One day's sessions, and the most that stand side by side: the day grows that much wider. */
function placed(events: readonly AgendaEvent[]): { readonly boxes: Part; readonly lanes: number } {
  // The layout works on plain minutes and an id. The id is the event's index, by which the box
  // finds its event again afterwards, whatever order the layout returns.
  const sessions = events.map(({ day, time }, index) => {
    const [start, end] = time.match(/\d\d:\d\d/g) ?? [];
    // Equal starts keep the order of the page.
    const id = String(index).padStart(4, '0');
    // A time text without two HH:MM parts still gets a box, from 08:00 to 09:30, so the session
    // does not vanish from the week.
    return start && end
      ? { id, date: day, startMin: minuteOf(start), endMin: minuteOf(end) }
      : { id, date: day, startMin: opens, endMin: opens + 90 };
  });
  const laidOut = layoutDayLanes(sessions);
  const boxes = laidOut.map(({ id, startMin, endMin, lane, lanes }) => {
    const event = events[Number(id)];
    // 90 minutes give about 64 pixels. 45 minutes would give about 32 and are raised to 42.
    const height = Math.max(lowestBox, topOf(endMin) - topOf(startMin));
    // The lanes share the width equally: lane 1 of 2 starts at 50% and is 50% wide.
    const box = `top: ${topOf(startMin)}px; height: ${height}px; left: ${(lane / lanes) * 100}%; width: ${100 / lanes}%`;
    return event ? weekEvent(event, box) : '';
  });
  // The 0 covers a day without sessions, where Math.max of nothing would be -Infinity.
  return { boxes, lanes: Math.max(0, ...laidOut.map(({ lanes }) => lanes)) };
}

/**
 * "09:30" gives 570. A missing part counts as 0.
 */
function minuteOf(time: string): number {
  const [hours = 0, minutes = 0] = time.split(':').map(Number);
  return hours * 60 + minutes;
}

/** A class keeps its colour from week to week. */
function weekEvent(event: AgendaEvent, box = ''): Html {
  // The tone depends on the characters of the class id alone: "A1" sums to 65 + 49 = 114, and 114
  // % 4 gives tone-2. With four tones, different classes can share one.
  const sum = [...event.classId].reduce((total, letter) => total + letter.charCodeAt(0), 0);
  return eventButton(event, `week-event tone-${sum % 4}`, '', box);
}

function agenda(events: readonly AgendaEvent[], selected: string): Html {
  // The arrow function keeps map's index out of weekEvent's second parameter, which is the box
  // style.
  const own = events.filter(({ day }) => day === selected).map((event) => weekEvent(event));
  return html`<h3>Lịch ngày ${shortDay(selected)}</h3><p class="muted">Chọn ngày để xem các buổi học</p>
    ${own.length > 0 ? own : html`<div class="empty">Không có buổi học phù hợp.</div>`}`;
}

/**
 * One listener on the app serves the buttons of every redraw. A session's button lies in the host
 * too but carries none of the week attributes, so dayAskedFor gives undefined and nothing is
 * redrawn.
 */
function answer({ target }: Event): void {
  const button = target instanceof Element ? target.closest<HTMLElement>('[data-week-host] button') : null;
  const host = button?.closest<HTMLElement>('[data-week-host]');
  const group = host?.closest<HTMLElement>('[data-filter-group]');
  if (!button || !host || !group) return;
  const day = dayAskedFor(button, host);
  if (!day) return;
  // The order counts: refresh reads back the day stored here, and it lets the date filter win over
  // that day, so the filter is dealt with before the redraw.
  choose(group, host, day);
  leaveFilteredDay(group, button.dataset.weekDay);
  refresh(group, 'week');
}

/** Another week opens on today or on its Monday. */
function dayAskedFor({ dataset }: HTMLElement, host: HTMLElement): string | undefined {
  const { weekStep, weekToday, weekDay } = dataset;
  // data-week-today has an empty value, so its presence is tested against undefined and not by
  // truth.
  if (!weekStep) return weekToday === undefined ? weekDay : today();
  // The step is -1 or 1 week from the drawn Monday: from 2024-05-06, a step of 1 gives 2024-05-13.
  // If today is 2024-05-15, that week opens on the 15th instead.
  const monday = addDays(host.dataset.anchor ?? '', 7 * Number(weekStep));
  return startOfWeek(today()) === monday ? today() : monday;
}
