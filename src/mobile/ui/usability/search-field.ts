/** Gives each search field a button that empties it. */
export function refreshSearchFields(root: HTMLElement): void {
  for (const field of root.querySelectorAll<HTMLInputElement>('input[data-filter]')) {
    if (!field.parentElement?.classList.contains('ux-search-field')) wrap(field);
    showClear(field);
  }
}

function wrap(field: HTMLInputElement): void {
  const wrapper = document.createElement('div');
  wrapper.className = field.classList.contains('full') ? 'ux-search-field full' : 'ux-search-field';
  const clear = document.createElement('button');
  clear.type = 'button';
  clear.className = 'ux-search-clear';
  clear.dataset.uxSearchClear = '';
  clear.ariaLabel = 'Xóa từ khóa tìm kiếm';
  clear.textContent = '×';
  // The wrapper takes the field's place before the field moves into it. The other way round, the
  // field would be asked to replace itself with its own parent, which the DOM refuses.
  field.replaceWith(wrapper);
  wrapper.append(field, clear);
}

/**
 * Looks among the field's neighbours, so a field that has no wrapper yet is left alone.
 */
export function showClear(field: HTMLInputElement): void {
  const clear = field.parentElement?.querySelector<HTMLElement>('.ux-search-clear');
  if (clear) clear.hidden = field.value === '';
}

/** True when the click was on such a button. */
export function clearSearch(target: Element): boolean {
  const button = target.closest('[data-ux-search-clear]');
  const field = button?.parentElement?.querySelector('input');
  if (!field) return false;
  field.value = '';
  // Setting `value` from code fires no event. This one bubbles, so listeners higher up react as
  // they do to typing.
  field.dispatchEvent(new Event('input', { bubbles: true }));
  field.focus({ preventScroll: true });
  return true;
}
