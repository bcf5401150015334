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
  // Last, because it measures the header: the browser then lays the page out once, with the long lists already cut.
  refreshToolbars(app);
}

export default Object.freeze({ install, refresh });
