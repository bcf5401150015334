/*
 * Splits the rows of each filter group into pages by setting `hidden`, and keeps one pager per
 * group element in a WeakMap. A full refresh and a button press both end in `refreshList`, which
 * picks the page, shows its rows and updates the bar. The wanted page travels through the group's
 * `data-ux-page`, counted from 1. The filter's own verdict stays in `data-ux-filtered`, because
 * `hidden` on its own can also mean that a row is on another page.
 */
import { html } from '../html';
import { groupsIn, ownElements, rowsOf, rowsShown } from '../lists/group';

export const pageSize = 10;

interface Pager {
  readonly bar: HTMLElement;
  readonly count: HTMLElement;
  readonly buttons: readonly HTMLButtonElement[];
  matched: readonly HTMLElement[];
  /** From 0. */
  page: number;
}

const pagers = new WeakMap<HTMLElement, Pager>();
let created = 0;

export function refreshLists(root: HTMLElement): void {
  for (const group of groupsIn(root)) refreshList(group);
}

function refreshList(group: HTMLElement): void {
  const rows = rowsOf(group);
  const present = pagers.get(group);
  if (rows.length === 0 && !present) return;
  // A lesson painted in place takes the bar of the last one away: its list starts anew.
  const pager = present?.bar.parentElement === group ? present : createPager(group);
  // This must run before paging touches `hidden`. The first pass saves what the filter decided;
  // later passes keep the saved value, or rows of other pages would count as filtered out.
  for (const row of rows) row.dataset.uxFiltered ??= String(row.hidden);
  const matched = rows.filter((row) => row.dataset.uxFiltered !== 'true');

  const pages = Math.max(1, Math.ceil(matched.length / pageSize));
  // `askedPage` compares with the previous `matched`, so that list is replaced afterwards. With 23
  // matches there are 3 pages, and a wish for page 5 (index 4) lands on index 2, rows 21–23.
  pager.page = Math.min(askedPage(group, pager, matched), pages - 1);
  pager.matched = matched;
  group.dataset.uxPage = String(pager.page + 1);

  const first = pager.page * pageSize;
  const shown = new Set(matched.slice(first, first + pageSize));
  for (const row of rows) row.hidden = !shown.has(row);
  // Days follow the rows: one without a visible row would leave a bare heading.
  for (const day of ownElements(group, '[data-agenda-day]')) {
    day.hidden = !day.querySelector('[data-search]:not([hidden])');
  }
  group.dispatchEvent(new Event(rowsShown, { bubbles: true }));

  pager.bar.hidden = matched.length <= pageSize;
  for (const button of pager.buttons) {
    button.disabled = pager.page === (button.dataset.uxPage === '1' ? pages - 1 : 0);
  }
  const range = `${first + 1}–${first + shown.size} / ${matched.length} kết quả · Trang ${pager.page + 1}/${pages}`;
  pager.count.textContent = matched.length > 0 ? range : '0 kết quả';
}

/**
 * A valid attribute wins, and a malformed one such as "0" means the first page. Without it, the
 * page survives if the same rows match in the same order.
 */
function askedPage(group: HTMLElement, pager: Pager, matched: readonly HTMLElement[]): number {
  const { uxPage } = group.dataset;
  if (uxPage !== undefined) return /^[1-9]\d*$/.test(uxPage) ? Number(uxPage) - 1 : 0;
  const same = matched.length === pager.matched.length && matched.every((row, i) => row === pager.matched[i]);
  return same ? pager.page : 0;
}

function createPager(group: HTMLElement): Pager {
  created += 1;
  const id = `ux-page-count-${created}`;
  const bar = document.createElement('nav');
  bar.className = 'ux-pager';
  bar.ariaLabel = 'Phân trang danh sách';
  bar.dataset.uxPager = '';
  bar.innerHTML = html`<p id="${id}" class="ux-pager-count" aria-live="polite" aria-atomic="true"></p>
    <button type="button" class="btn line" data-ux-page="-1" aria-label="Xem trang trước của danh sách" aria-describedby="${id}">← Trước</button>
    <button type="button" class="btn line" data-ux-page="1" aria-label="Xem trang sau của danh sách" aria-describedby="${id}">Sau →</button>`.toString();
  group.append(bar);
  const count = bar.querySelector('p') ?? bar;
  const pager = { bar, count, buttons: [...bar.querySelectorAll('button')], matched: [], page: 0 };
  pagers.set(group, pager);
  return pager;
}

/** A list group carries `data-ux-page` too; only the buttons turn pages. */
export function turnPage(app: HTMLElement, target: Element): void {
  const button = target.closest<HTMLButtonElement>('button[data-ux-page]');
  const group = button?.closest<HTMLElement>('[data-filter-group]');
  const pager = group && pagers.get(group);
  const step = Number(button?.dataset.uxPage);
  if (!button || button.disabled || !group || !pager || !app.contains(group) || Math.abs(step) !== 1) return;
  // The attribute counts from 1: on index 0, the next button writes "2", which is read back as
  // index 1.
  group.dataset.uxPage = String(pager.page + 1 + step);
  refreshList(group);
  pager.matched[pager.page * pageSize]?.scrollIntoView({ block: 'start', behavior: 'instant' });
  // Reaching either end disables the pressed button, so keyboard focus moves to the other one.
  if (button.disabled) pager.buttons.find((other) => other !== button)?.focus({ preventScroll: true });
}
