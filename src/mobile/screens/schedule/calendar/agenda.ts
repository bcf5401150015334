/** The calendars show what the agenda's rows say, as its filters have left them. */

/** One session as its row tells it. */
export interface AgendaEvent {
  readonly id: string;
  /** YYYY-MM-DD */
  readonly day: string;
  readonly status: string;
  readonly classId: string;
  /** "18:00 – 19:30" */
  readonly time: string;
  /** Room and teacher. */
  readonly facts: readonly string[];
}

export function agendaIn(app: HTMLElement): HTMLElement | undefined {
  const groups = [...app.querySelectorAll<HTMLElement>('[data-filter-group]')];
  return groups.find((group) => group.querySelector('.agenda-filters'));
}

export function eventsOf(group: HTMLElement): readonly AgendaEvent[] {
  const rows = [...group.querySelectorAll<HTMLElement>('[data-agenda-day] [data-search]')];
  return rows.filter(({ dataset }) => dataset.uxFiltered !== 'true').map(eventOf);
}

/** From the attributes alone: a row that the pager has not shown yet is empty. */
function eventOf({ dataset }: HTMLElement): AgendaEvent {
  const {
    session: id = '',
    day = '',
    status = '',
    class: classId = '',
    time = '',
    room = '',
    teacher = '',
  } = dataset;
  return { id, day, status, classId, time, facts: [room, teacher] };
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
