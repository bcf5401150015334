/** Makes every painted screen handier: long lists in pages, search fields to clear, a save bar that stays in view. */
import { refreshToolbars } from './editor-toolbar';
import { refreshLists, turnPage } from './pager';
import { clearSearch, refreshSearchFields, showClear } from './search-field';

const installed = new WeakSet<HTMLElement>();

function install(app: HTMLElement): void {
  if (installed.has(app)) return;
  installed.add(app);
  app.addEventListener('click', ({ target }) => {
    if (!(target instanceof Element)) return;
    if (clearSearch(target)) refresh(app);
    else turnPage(app, target);
  });
  app.addEventListener('input', ({ target }) => {
    if (target instanceof HTMLInputElement && target.matches('[data-filter]')) showClear(target);
  });
  refresh(app);
}

function refresh(app: HTMLElement): void {
  refreshSearchFields(app);
  refreshLists(app);
  // Last, since it measures: the page is laid out once.
  refreshToolbars(app);
}

export default Object.freeze({ install, refresh });
