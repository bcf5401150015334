/*
 * Switches between tabs by click or key, for two kinds: history tabs each show a panel of their
 * own, while people tabs share one list and set its role filter. `kinds` pairs each selector with
 * its switch, so the key handler serves both. Which tab is selected is kept only in the tabs'
 * attributes.
 */
import { filterRows } from './filter';
import { groupOf } from './group';

const headings: Readonly<Record<string, string>> = {
  staff: 'Danh sách nhân sự',
  student: 'Danh sách học viên',
};

export function switchHistoryTab(tab: HTMLElement, app: HTMLElement): void {
  for (const other of app.querySelectorAll<HTMLElement>('[data-history-tab]')) {
    mark(other, other === tab);
    // The panel is found by its id, `history-` and the tab's name, so the two must agree in the
    // markup.
    const panel = document.getElementById(`history-${other.dataset.historyTab}`);
    if (panel) panel.hidden = other !== tab;
  }
}

export function switchPeopleTab(tab: HTMLElement, app: HTMLElement): void {
  const group = groupOf(tab, app);
  const role = tab.dataset.peopleTab ?? '';
  const filter = group.querySelector<HTMLInputElement>('[data-role-filter]');
  // Setting a value from code fires no event, so `filterRows` is called below, once the new role
  // is in place.
  if (filter) filter.value = role;
  for (const other of group.querySelectorAll<HTMLElement>('[data-people-tab]')) mark(other, other === tab);
  group.querySelector('[role=tabpanel]')?.setAttribute('aria-labelledby', tab.id);
  const heading = group.querySelector('[data-people-heading]');
  if (heading) heading.textContent = headings[role] ?? 'Danh sách phụ huynh';
  filterRows(tab, app);
}

function mark(tab: HTMLElement, selected: boolean): void {
  tab.setAttribute('aria-selected', String(selected));
  // Only the selected tab can be reached with the Tab key; the arrows lead to the others.
  tab.tabIndex = selected ? 0 : -1;
}

const kinds = [
  { selector: '[data-history-tab]', select: switchHistoryTab },
  { selector: '[data-people-tab]', select: switchPeopleTab },
] as const;

/** Arrow keys, Home and End move along a row of tabs. */
export function listenToTabKeys(app: HTMLElement): void {
  for (const { selector, select } of kinds) {
    app.addEventListener('keydown', (event) => {
      const tab = event.target instanceof Element ? event.target.closest<HTMLElement>(selector) : null;
      const tabs = [...(tab?.parentElement?.querySelectorAll<HTMLElement>(selector) ?? [])];
      const next = tab && tabs.at(stepped(event.key, tabs.indexOf(tab), tabs.length));
      // `stepped` takes any key but Home, End and ArrowRight for a step back, so other keys must
      // be stopped here.
      if (!next || !keys.has(event.key)) return;
      event.preventDefault();
      select(next, app);
      next.focus();
    });
  }
}

const keys = new Set(['ArrowLeft', 'ArrowRight', 'Home', 'End']);

function stepped(key: string, index: number, count: number): number {
  if (key === 'Home') return 0;
  if (key === 'End') return count - 1;
  // Among three tabs, right from index 2 gives 3 % 3 = 0. Left from index 0 gives -1, which `at`
  // reads as the last tab.
  return (index + (key === 'ArrowRight' ? 1 : -1)) % count;
}

export function selectHistoryTab(app: HTMLElement, name: unknown): void {
  const tabs = [...app.querySelectorAll<HTMLElement>('[data-history-tab]')];
  // An absent or unknown name finds no tab, and the open one stays.
  const tab = tabs.find(({ dataset }) => name && dataset.historyTab === name);
  if (tab) switchHistoryTab(tab, app);
}
