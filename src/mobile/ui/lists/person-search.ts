import { fold } from '../../../common/text';

/** Whom a select has offered; it holds only what the last search left. */
const wholeLists = new WeakMap<HTMLSelectElement, readonly HTMLOptionElement[]>();

/** Narrows the form's select that the search box names to the people who match. */
export function filterEnrollment(search: HTMLInputElement): void {
  const key = search.dataset.enrollmentSearch || 'uid';
  const select = search.form?.elements.namedItem(key);
  if (!(select instanceof HTMLSelectElement)) return;
  const before = select.value;
  const known = new Set([...(wholeLists.get(select) ?? []), ...select.options]);
  // Newer records take people out of the page, and so out of wherever the last search has put them.
  const choices = [...known].filter((option) => option.parentNode);
  wholeLists.set(select, choices);
  document.createDocumentFragment().append(...choices);

  const query = fold(search.value);
  const matches = choices.filter(({ value, text }) => value && fold(text).includes(query));
  const chosen = matches.some(({ value }) => value === before) ? before : '';
  select.replaceChildren(...choices.slice(0, 1), ...matches);
  select.value = chosen;

  const counter = [...(search.form?.querySelectorAll<HTMLElement>('[data-enrollment-matches]') ?? [])].find(
    ({ dataset }) => (dataset.enrollmentMatches || 'uid') === key,
  );
  const person = key === 'parentKey' ? 'phụ huynh' : 'học viên';
  if (!counter) return;
  counter.textContent =
    matches.length > 0 ? `${matches.length} ${person} có thể chọn` : `Không có ${person} phù hợp.`;
}
