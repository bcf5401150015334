/** A long list may paint its rows empty; the screen's `fillRow` gives each its content when it first shows. */
import { screenOf } from '../screens';
import { rowsShown } from '../ui/lists/group';
import type { Shell } from './shell';

export function listenToPager(shell: Shell): void {
  shell.app.addEventListener(rowsShown, () => fillShownRows(shell));
}

export function fillShownRows({ app, model }: Shell): void {
  // The screen on the page: the route is ahead of it while a paint waits for a save to end.
  const screen = screenOf(app.querySelector('main')?.dataset.screen);
  if (!screen.fillRow) return;
  for (const row of app.querySelectorAll<HTMLElement>('[data-unfilled]:not([hidden])')) {
    row.innerHTML = screen.fillRow(model, row.dataset.unfilled ?? '').toString();
    delete row.dataset.unfilled;
  }
}
