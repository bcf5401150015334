/** Lets the agenda be seen as a list, a week or a month. It only rearranges what the agenda has painted. */

import { firstOfMonth } from '../../../../rules/schedule/dates';
import { today } from '../../../model/session-facts';
import { html } from '../../../ui/html';
import { agendaIn, clearDate, dateFilter, insertAhead, leaveFilteredDay } from './agenda';
import { refreshMonth, validMonth } from './month';

/**
 * The first item of each pair is the value kept in the view field and in each button's
 * `data-calendar-mode`, and `refresh` compares against it; the second is the label.
 */
const modes = [
  ['week', 'Tuần'],
  ['list', 'Danh sách'],
  ['month', 'Tháng'],
] as const;

/**
 * Keeps a second `install` from doubling the listeners, without keeping a discarded element alive.
 */
const installed = new WeakSet<HTMLElement>();

export function install(app: HTMLElement): void {
  if (installed.has(app)) return;
  installed.add(app);
  // Listening on `app` covers buttons that are created later. The order matters too: `answer` can
  // hold back just those listeners on `app` that were added after this one.
  app.addEventListener('click', (event) => answer(app, event));
  app.addEventListener('change', ({ target }) => {
    const group = agendaIn(app);
    // While a date filter is set, `showMonth` would put the month back to that date. Clearing it
    // sends a change from the date field, not the month field, so this listener does not answer
    // itself.
    if (group && target === stateOf(group, 'month')) clearDate(group);
  });
}

/**
 * Can be called repeatedly: the views are created once per group, and the rest is brought in line
 * with the fields each time.
 */
export function refresh(app: HTMLElement): void {
  const group = agendaIn(app);
  if (!group) return;
  if (!stateOf(group, 'view')) createViews(group);
  countFilters(group);
  const view = stateOf(group, 'view');
  if (!view) return;
  // The marker stays on the group, so a wide window picks the week just once and a later choice by
  // the user stands.
  if (group.dataset.calendarInitialized === undefined) {
    group.dataset.calendarInitialized = '';
    if (window.matchMedia('(min-width: 1100px)').matches) view.value = 'week';
  }

  const mode = view.value;
  for (const button of group.querySelectorAll<HTMLElement>('[data-calendar-mode]')) {
    button.setAttribute('aria-pressed', String(button.dataset.calendarMode === mode));
  }
  group.classList.toggle('schedule-month-view', mode === 'month');
  // Called in every mode with the mode itself, not just for the week.
  globalThis.QuiloWeekCalendar?.refresh(group, mode);
  const reset = group.querySelector('[data-schedule-reset]');
  if (reset) reset.textContent = mode === 'month' ? 'Xóa bộ lọc' : 'Xem tất cả';
  const month = group.querySelector<HTMLElement>('[data-month-host]');
  if (month) month.hidden = mode !== 'month';
  if (mode === 'month') showMonth(group);
}

/** The views keep their state in input fields, which the shell stores and restores along with the list's filters. */
function stateOf(group: HTMLElement, name: 'view' | 'selected' | 'month'): HTMLInputElement | null {
  return group.querySelector<HTMLInputElement>(`[data-calendar-${name}]`);
}

/**
 * Starts as a list, in both the pressed button and the hidden field; `refresh` then sets what the
 * state calls for.
 */
function createViews(group: HTMLElement): void {
  const choice = document.createElement('div');
  choice.className = 'calendar-view-switch';
  choice.innerHTML = html`<div class="ux-tabs" role="group" aria-label="Kiểu lịch">${modes.map(
    ([mode, label]) =>
      html`<button type="button" data-calendar-mode="${mode}" aria-pressed="${String(mode === 'list')}">${label}</button>`,
  )}</div>
    <input type="hidden" data-calendar-view value="list"><input type="hidden" data-calendar-selected>`.toString();
  group.querySelector('.agenda-filters')?.before(choice);

  const host = document.createElement('section');
  host.className = 'month-calendar card';
  host.dataset.monthHost = '';
  host.hidden = true;
  host.ariaLabel = 'Lịch tháng';
  host.innerHTML = html`<div class="calendar-toolbar">
      <button type="button" class="iconbtn" data-month-step="-1" aria-label="Tháng trước">‹</button>
      <label>Tháng đang xem<input type="month" data-calendar-month value="${today().slice(0, 7)}"></label>
      <button type="button" class="iconbtn" data-month-step="1" aria-label="Tháng sau">›</button>
    </div>
    <p class="muted" data-month-count aria-live="polite"></p>
    <div class="month-grid" data-month-grid></div>
    <div class="day-agenda" data-day-detail></div>`.toString();
  insertAhead(group, host);
}

function countFilters(group: HTMLElement): void {
  // Counts fields with a non-empty value: a class chosen and a room left blank makes 1.
  const fields = [...group.querySelectorAll<HTMLInputElement>('.schedule-filter-details :is(input, select)')];
  const used = fields.filter(({ value }) => value).length;
  const counter = group.querySelector('[data-active-schedule-filters]');
  if (counter) counter.textContent = used > 0 ? `· ${used} đang dùng` : '';
}

function showMonth(group: HTMLElement): void {
  const [month, selected] = [stateOf(group, 'month'), stateOf(group, 'selected')];
  if (!month || !selected) return;
  const filtered = dateFilter(group)?.value ?? '';
  // A date filter decides the view: 2025-03-14 opens 2025-03 with that day selected.
  if (validMonth(filtered.slice(0, 7))) {
    month.value = filtered.slice(0, 7);
    selected.value = filtered;
  }
  if (!validMonth(month.value)) month.value = today().slice(0, 7);
  // `refreshMonth` has the last word on the selected day, so its result is stored.
  selected.value = refreshMonth(group, month.value, selected.value);
}

function answer(app: HTMLElement, event: Event): void {
  const group = agendaIn(app);
  // A click may land on an element inside the button, hence `closest`.
  const button = event.target instanceof Element ? event.target.closest('button') : null;
  if (!group || !button || !group.contains(button)) return;
  const [view, month, selected] = [
    stateOf(group, 'view'),
    stateOf(group, 'month'),
    stateOf(group, 'selected'),
  ];
  if (!view || !month || !selected) return;
  const { calendarMode, calendarDay, monthStep, scheduleToday } = button.dataset;
  if (calendarMode) {
    view.value = calendarMode;
    // The month opens where the week was left.
    if (selected.value) month.value = selected.value.slice(0, 7);
    refresh(app);
  } else if (calendarDay) {
    selected.value = calendarDay;
    // The day is stored before the filter is cleared, because clearing already refreshes the
    // calendars.
    leaveFilteredDay(group, calendarDay);
    refresh(app);
  } else if (monthStep) {
    // From 2025-12 a step of 1 leads to 2026-01. Both months are checked before the field changes,
    // so an empty or out-of-range month leaves it alone.
    const next = firstOfMonth(`${month.value}-01`, Number(monthStep)).slice(0, 7);
    if (!validMonth(month.value) || !validMonth(next)) return;
    month.value = next;
    clearDate(group);
  } else if (scheduleToday !== undefined && view.value === 'month') {
    // The shell would filter for today and leave the month all but empty.
    event.stopImmediatePropagation();
    month.value = today().slice(0, 7);
    selected.value = today();
    clearDate(group);
  }
}
