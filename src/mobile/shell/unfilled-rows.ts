/** A long list may paint its rows empty; the screen's `fillRow` gives each its content when it first shows. */
import { screenOf } from '../screens';
import { rowsShown } from '../ui/lists/group';
import type { Shell } from './shell';

export function listenToPager(shell: Shell): void {
  shell.app.addEventListener(rowsShown, () => fillShownRows(shell));
}

/** The filled rows on the page, with what they were filled with. */
const filled = new WeakMap<Element, { readonly key: string; readonly content: string }>();

export function fillShownRows({ app, model }: Shell): void {
  // The screen on the page: the route is ahead of it while a paint waits for a save to end.
  const screen = screenOf(app.querySelector('main')?.dataset.screen);
  if (!screen.fillRow) return;
  for (const row of app.querySelectorAll<HTMLElement>('[data-unfilled]:not([hidden])')) {
    const key = row.dataset.unfilled ?? '';
    const content = screen.fillRow(model, key).toString();
    row.innerHTML = content;
    filled.set(row, { key, content });
    delete row.dataset.unfilled;
  }
}

/** The markup of a list says nothing of what its filled rows hold. */
export function refillRows({ app, model }: Shell): void {
  const { fillRow } = screenOf(app.querySelector('main')?.dataset.screen);
  for (const row of app.querySelectorAll('main [data-search]')) {
    const { key = '', content } = filled.get(row) ?? {};
    const fresh = content === undefined ? undefined : fillRow?.(model, key).toString();
    if (fresh === undefined || fresh === content) continue;
    row.innerHTML = fresh;
    filled.set(row, { key, content: fresh });
  }
}
