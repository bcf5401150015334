import type { Route, Snapshot } from '../../runtime/phone';
import { today } from '../model/session-facts';
import type { Screen } from '../screens/screen';
import { narrowRows } from '../ui/lists/filter';
import { groupsIn, rowsOf } from '../ui/lists/group';
import { filterEnrollment } from '../ui/lists/person-search';
import { selectHistoryTab, switchPeopleTab } from '../ui/lists/tabs';
import { pageOfToday } from '../ui/sessions';
import { type FocusMark, markFocus, restoreFocus } from './focus';
import type { Shell } from './shell';

interface StoredView {
  /** The day on which it was looked at. On another one, its lessons open at today again. */
  readonly day: string;
  readonly scroll: number;
  readonly historyTab: string | undefined;
  readonly focus: FocusMark | undefined;
  readonly groups: readonly { readonly page: string; readonly filters: readonly string[] }[];
}

const controls = [
  'filter',
  'status-filter',
  'class-filter',
  'course-filter',
  'student-filter',
  'lesson-filter',
  'date',
  'role-filter',
  'calendar-view',
  'calendar-month',
  'calendar-selected',
]
  .map((name) => `[data-${name}]`)
  .join();
const daysInView = '[data-date], [data-calendar-month], [data-calendar-selected]';

let viewStates = new WeakMap<Route, StoredView>();
let shownRoute: Route | undefined;
let shownActor = '';
let shownDay = '';

/** Who looks at whose records. */
function actorKey({ user }: Snapshot): string {
  return JSON.stringify([user?.uid, user?.role, user?.selectedStudentUid]);
}

export function isShown(snapshot: Snapshot): boolean {
  return shownRoute === snapshot.route && shownActor === actorKey(snapshot);
}

/** Keeps how the user left the view on screen: where they had scrolled to, what they had searched for. */
export function rememberView({ app }: Shell): void {
  const main = app.querySelector<HTMLElement>('main[aria-busy=false]');
  if (!main || !shownRoute) return;
  viewStates.set(shownRoute, {
    day: shownDay,
    scroll: window.scrollY,
    historyTab: main.querySelector<HTMLElement>('[data-history-tab][aria-selected=true]')?.dataset.historyTab,
    focus: markFocus(app),
    groups: groupsIn(main).map((group) => ({
      page: group.dataset.uxPage ?? '1',
      filters: filtersOf(group).map(({ value }) => value),
    })),
  });
}

/** Called when an error card shows, so that it is not stored over the filters that the user had left on that screen. */
export function forgetShown(): void {
  shownRoute = undefined;
}

/** Shows the painted view as the user had left it, or from its start on a first visit. */
export function restoreView({ app, runtime }: Shell, screen: Screen): void {
  const snapshot = runtime.snapshot();
  globalThis.QuiloCalendar?.refresh(app);
  const stays = isShown(snapshot);
  if (actorKey(snapshot) !== shownActor) {
    viewStates = new WeakMap();
    shownActor = actorKey(snapshot);
  }
  shownRoute = snapshot.route;
  const stored = viewStates.get(shownRoute);
  restoreLists(app, stored);
  selectHistoryTab(app, stored?.historyTab);
  screen.shown?.(app, snapshot.route.params);

  if (stored && (stays || stored.day === shownDay))
    window.scrollTo({ top: stored.scroll, behavior: 'instant' });
  // A repaint for changed records leaves the focus where it was, in a search field too. Coming back, only the button
  // that led away gets it: a field would bring up the keyboard.
  restoreFocus(app, stays || stored?.focus?.isScreenButton ? stored?.focus : undefined);
}

export function isOfAnotherDay(): boolean {
  return shownDay !== today();
}

/** Newer records or another day have come to the view that stands: new rows are filtered and paged like their neighbours. */
export function tendView({ app }: Shell): void {
  const stored = shownRoute && viewStates.get(shownRoute);
  restoreLists(app, stored);
  for (const search of app.querySelectorAll<HTMLInputElement>('[data-enrollment-search]'))
    if (search.value) filterEnrollment(search);
  if (stored?.focus && document.activeElement === document.body) restoreFocus(app, stored.focus);
}

function restoreLists(app: HTMLElement, stored: StoredView | undefined): void {
  const main = app.querySelector<HTMLElement>('main');
  const groups = main ? groupsIn(main) : [];
  shownDay = today();
  for (const [index, left] of (stored?.groups ?? []).entries()) {
    const group = groups[index];
    if (group) restoreGroup(group, left, stored?.day === shownDay, app);
  }
  globalThis.QuiloUsability?.refresh(app);
  globalThis.QuiloCalendar?.refresh(app);
}

function restoreGroup(
  group: HTMLElement,
  { page, filters }: StoredView['groups'][number],
  isOfToday: boolean,
  app: HTMLElement,
): void {
  const given = filtersOf(group);
  const role = filters[given.findIndex((control) => control.hasAttribute('data-role-filter'))];
  const tabs = [...group.querySelectorAll<HTMLElement>('[data-people-tab]')];
  const tab = tabs.find(({ dataset }) => dataset.peopleTab === role);
  if (tab) switchPeopleTab(tab, app);
  for (const [index, control] of given.entries()) {
    const { value } = control;
    control.value = !isOfToday && control.matches(daysInView) ? '' : (filters[index] ?? value);
    // The class that was chosen may be gone.
    if (control instanceof HTMLSelectElement && control.selectedIndex < 0) control.value = value;
  }
  narrowRows(group, app);
  const days = rowsOf(group).flatMap(({ hidden, dataset }) => (hidden ? [] : (dataset.day ?? [])));
  group.dataset.uxPage = isOfToday || days.length === 0 ? page : String(pageOfToday(days));
}

function filtersOf(group: HTMLElement): readonly (HTMLInputElement | HTMLSelectElement)[] {
  return [...group.querySelectorAll(controls)].filter(
    (control) => control instanceof HTMLInputElement || control instanceof HTMLSelectElement,
  );
}
