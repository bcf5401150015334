/** The calendars show what the agenda's rows say, as its filters have left them. */

/** One session as its row tells it. */
export interface AgendaEvent {
  /** YYYY-MM-DD */
  readonly day: string;
  readonly status: string;
  readonly classId: string;
  /** "18:00 – 19:30" */
  readonly time: string;
  /** Room and teacher. */
  readonly facts: readonly string[];
  /** Of the button that opens the session; a row may have none. */
  readonly params: string | undefined;
}

export function agendaIn(app: HTMLElement): HTMLElement | undefined {
  const groups = [...app.querySelectorAll<HTMLElement>('[data-filter-group]')];
  return groups.find((group) => group.querySelector('.agenda-filters'));
}

export function eventsOf(group: HTMLElement): readonly AgendaEvent[] {
  const rows = [...group.querySelectorAll<HTMLElement>('[data-agenda-day] [data-search]')];
  return rows.filter(({ dataset }) => dataset.uxFiltered !== 'true').map(eventOf);
}

function eventOf(row: HTMLElement): AgendaEvent {
  const { day = '', status = '', class: classId = '' } = row.dataset;
  const facts = [...row.querySelectorAll('.agenda-facts p')];
  return {
    day,
    status,
    classId,
    time: row.querySelector('.agenda-card-head b')?.textContent?.trim() ?? '',
    facts: facts.map((fact) => fact.lastElementChild?.textContent?.trim() ?? '').filter(Boolean),
    params: row.querySelector<HTMLElement>('button[data-go=session]')?.dataset.params,
  };
}

/** Where a calendar stands: ahead of the list that it takes the place of. */
export function insertAhead(group: HTMLElement, calendar: HTMLElement): void {
  const list = group.querySelector('[data-agenda-day]') ?? group.querySelector('[data-filter-empty]');
  if (list) list.before(calendar);
  else group.append(calendar);
}

export function dateFilter(group: HTMLElement): HTMLInputElement | null {
  return group.querySelector<HTMLInputElement>('[data-date]');
}

/** Holds the day in view, which the month and the week share. */
export function selectedField(group: HTMLElement): HTMLInputElement | null {
  return group.querySelector<HTMLInputElement>('[data-calendar-selected]');
}

/** The filters hear the change and refresh the calendars. */
export function clearDate(group: HTMLElement): void {
  const date = dateFilter(group);
  if (!date) return;
  date.value = '';
  date.dispatchEvent(new Event('change', { bubbles: true }));
}

/** Filtered for one day, the agenda has nothing to show of any other. */
export function leaveFilteredDay(group: HTMLElement, next?: string): void {
  const filtered = dateFilter(group)?.value;
  if (filtered && filtered !== next) clearDate(group);
}
