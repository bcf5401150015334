/*
 * Draws one month of the agenda as a grid of days, and the sessions of the selected day as a
 * separate list. The events are read from the filter group once, and the count, the grid and the
 * day's list are all drawn from them. No selection is kept here: the caller passes the chosen day
 * in and gets back the day that was really drawn.
 */
import { dayFirst } from '../../../../common/words';
import { addDays, dateParts, endOfMonth, startOfWeek } from '../../../../rules/schedule/dates';
import { today } from '../../../model/session-facts';
import { type Html, html } from '../../../ui/html';
import { type AgendaEvent, eventsOf } from './agenda';
import { eventButton, replaceContent } from './markup';

/**
 * Monday comes first because the cells below start from startOfWeek. The short form is shown, the
 * long one becomes the aria-label.
 */
const weekdays = [
  ['T2', 'Thứ 2'],
  ['T3', 'Thứ 3'],
  ['T4', 'Thứ 4'],
  ['T5', 'Thứ 5'],
  ['T6', 'Thứ 6'],
  ['T7', 'Thứ 7'],
  ['CN', 'Chủ nhật'],
] as const;

/**
 * A status without an entry gives undefined, so eventButton falls back to its empty default
 * prefix.
 */
const prefixes: Readonly<Record<string, string>> = { cancelled: 'Đã nghỉ · ', makeup: 'Học bù · ' };

/**
 * 2024-07 passes, 2024-7 and 2024-13 do not. The exact form matters because refreshMonth uses the
 * month as a prefix of ISO days.
 */
export function validMonth(month: string): boolean {
  return /^[1-9]\d{3}-(0[1-9]|1[0-2])$/.test(month);
}

/** Draws the month and answers the selected day, which may have to change with it. */
export function refreshMonth(group: HTMLElement, month: string, chosen: string): string {
  const events = eventsOf(group).filter(({ day }) => day.startsWith(month));
  const first = `${month}-01`;
  // The first candidate inside the month wins. With 2024-05-20 chosen, month 2024-06 and today
  // 2024-06-11, the answer is 2024-06-11. Without today in the month it is the first event's day,
  // and in an empty month the 1st.
  const selected = [chosen, today(), events[0]?.day].find((day) => day?.startsWith(month)) ?? first;
  const { year, month: number } = dateParts(first);
  const count = group.querySelector('[data-month-count]');
  if (count)
    count.textContent = `${events.length} buổi trong tháng ${number}/${year} · Bấm ngày để xem lịch.`;

  replaceContent(group.querySelector('[data-month-grid]'), grid(month, events, selected));
  const own = events.filter(({ day }) => day === selected).map(monthEvent);
  replaceContent(
    group.querySelector('[data-day-detail]'),
    html`<h3>Lịch ngày ${dayFirst(selected)}</h3>
      ${own.length > 0 ? own : html`<div class="empty">Không có buổi học phù hợp trong ngày này.</div>`}`,
  );
  return selected;
}

function grid(month: string, events: readonly AgendaEvent[], selected: string): Html {
  const last = endOfMonth(`${month}-01`);
  const cells: Html[] = [];
  // ISO days compare correctly as text. The loop runs past the last day until the row of seven is
  // full: 30 days starting on a Wednesday make 2 blanks, 30 days and 3 blanks, 35 cells.
  for (let day = startOfWeek(`${month}-01`); day <= last || cells.length % 7 > 0; day = addDays(day, 1)) {
    const own = events.filter((event) => event.day === day);
    cells.push(day.startsWith(month) ? cell(day, own, day === selected) : html`<div class="outside"></div>`);
  }
  return html`${weekdays.map(([short, long]) => html`<span class="month-head" aria-label="${long}">${short}</span>`)}${cells}`;
}

/**
 * At most two sessions get their own button and the rest become a number: 5 sessions give two
 * buttons and "+3 buổi", which carries the same day as the day button.
 */
function cell(day: string, events: readonly AgendaEvent[], selected: boolean): Html {
  const { year, month, day: number } = dateParts(day);
  const now = day === today();
  const { length } = events;
  const label = `Ngày ${number}/${month}/${year} · ${length} buổi${now ? ' · Hôm nay' : ''}`;
  const style = ['month-cell', now ? 'today' : '', selected ? 'selected' : ''].filter(Boolean).join(' ');
  return html`<div class="${style}">
    <button type="button" class="month-day" data-calendar-day="${day}" aria-label="${label}" aria-pressed="${String(selected)}"><b>${number}</b></button>
    ${length > 0 ? html`<small class="month-count" aria-hidden="true"><span class="figure-only">${length}</span><span class="in-full">${length} buổi</span></small>` : ''}
    ${events.slice(0, 2).map(monthEvent)}
    ${length > 2 ? html`<button type="button" class="month-more" data-calendar-day="${day}">+${length - 2} buổi</button>` : ''}
  </div>`;
}

function monthEvent(event: AgendaEvent): Html {
  return eventButton(event, 'calendar-event', prefixes[event.status]);
}
