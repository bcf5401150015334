/*
 * Narrows a list by its own controls and keeps the result in the page itself, as `hidden` and data
 * attributes, not in variables of this module. `filterRows` does the whole job: it narrows, sets
 * the page, then refreshes pager and calendars. `narrowRows` does only the first part. It trims
 * the selects before it reads them, marks the rows, and then derives day blocks, empty lines and
 * counters from those marks, so that order must stay.
 */
import { list } from '../../../common/record';
import { fold } from '../../../common/text';
import type { Params } from '../../../runtime/phone';
import { edition } from '../../edition';
import { groupOf, ownElements, rowsOf } from './group';

type Control = HTMLInputElement | HTMLSelectElement;

/** Shows the rows of the control's list that all its filters allow, from the first page on. */
export function filterRows(control: Element, app: HTMLElement, page = 1): void {
  // Rows and page are settled before the refreshes, which would otherwise run over the previous
  // state.
  narrowRows(control, app);
  groupOf(control, app).dataset.uxPage = String(page);
  globalThis.QuiloUsability?.refresh(app);
  globalThis.QuiloCalendar?.refresh(app);
}

/** Filters without refreshing pager and calendars: that costs a layout, so a caller with several lists does it once. */
export function narrowRows(control: Element, app: HTMLElement): void {
  const group = groupOf(control, app);
  const chosen = (attribute: string) => controlIn(group, attribute)?.value ?? '';
  // Comes before any value is read, because it can clear a class or learner that no longer fits.
  // `chosen` reads the control anew at each call, so the lines below see the cleared value.
  narrowChoices(group);
  const query = edition.searchForm(chosen('data-filter'));
  const equal = [
    ['program', chosen('data-course-filter')],
    ['student', chosen('data-student-filter')],
    ['role', chosen('data-role-filter')],
    ['day', chosen('data-date')],
    ['status', chosen('data-status-filter')],
    ['class', chosen('data-class-filter')],
  ] as const;
  const lesson = chosen('data-lesson-filter');
  const matches = textMatch(group, query);

  let count = 0;
  for (const row of rowsOf(group)) {
    // An empty filter value lets every row pass. With class `A` and no day chosen, only
    // `data-class` is compared, and a row without that attribute is hidden.
    const shown =
      equal.every(([name, value]) => !value || row.dataset[name] === value) &&
      isOfLesson(row, lesson) &&
      matches(row);
    row.hidden = !shown;
    row.dataset.uxFiltered = String(!shown);
    if (shown) count += 1;
  }

  filterAudioBooks(group, query);
  const ofClass = chosen('data-class-filter');
  for (const fact of ownElements(group, '[data-class-fact]')) {
    fact.hidden = ofClass !== '' && fact.dataset.classFact !== ofClass;
  }
  // Under a class whose option carries `data-session-only`, the buttons for adding something new
  // are hidden.
  const isSubstitutes = optionsOf(controlIn(group, 'data-class-filter')).some(
    (option) => option.selected && 'sessionOnly' in option.dataset,
  );
  for (const add of ownElements(group, '[data-in-chosen-place]')) add.hidden = isSubstitutes;
  // Needs the loop over the rows to be done: a day shows only while it holds a searchable row that
  // is not hidden.
  for (const day of ownElements(group, '[data-agenda-day]')) {
    day.hidden = !day.querySelector('[data-search]:not([hidden])');
  }
  for (const line of ownElements(group, '[data-filter-empty]')) {
    line.hidden = count > 0;
    if (isLessonLibrary(group)) line.textContent = emptyLibraryText(query);
  }
  for (const counter of ownElements(group, '[data-filter-count]')) counter.textContent = `${count} kết quả`;
}

/** The class that the list shows. */
export function chosenPlace(element: Element, app: HTMLElement): Params {
  return { classId: controlIn(groupOf(element, app), 'data-class-filter')?.value ?? '' };
}

function controlIn(group: HTMLElement, attribute: string): Control | undefined {
  // Only the first match counts. Callers read a missing control as an empty value, which is a
  // filter that is not set.
  const [control] = ownElements(group, `[${attribute}]`);
  return control instanceof HTMLInputElement || control instanceof HTMLSelectElement ? control : undefined;
}

/** A chosen programme leaves its own classes to choose from, and both leave their own learners. */
function narrowChoices(group: HTMLElement): void {
  const course = controlIn(group, 'data-course-filter');
  if (!course) return;
  const classes = optionsOf(controlIn(group, 'data-class-filter'));
  const program = course.value;
  keepOptions(
    controlIn(group, 'data-class-filter'),
    (option) => !program || option.dataset.program === program,
  );

  // Read after the classes were narrowed, since that may have just cleared the chosen one.
  const chosenClass = controlIn(group, 'data-class-filter')?.value ?? '';
  const programOf = (id: unknown) => classes.find((option) => option.value === id)?.dataset.program;
  // With programme `P` and no class chosen, a learner in `A` and `B` stays if either belongs to
  // `P`. Once `A` is chosen, only `A` can count. The programme is looked up in the class options,
  // hidden ones included.
  const fits = (id: unknown) =>
    (!chosenClass || id === chosenClass) && (!program || programOf(id) === program);
  keepOptions(controlIn(group, 'data-student-filter'), (option) => {
    if (!program && !chosenClass) return true;
    return list(JSON.parse(option.dataset.classes || '[]')).some(fits);
  });
}

function optionsOf(control: Control | undefined): readonly HTMLOptionElement[] {
  // Options with an empty value are left out, so the choice that filters nothing is never hidden
  // or disabled.
  return control instanceof HTMLSelectElement ? [...control.options].filter((option) => option.value) : [];
}

function keepOptions(control: Control | undefined, keeps: (option: HTMLOptionElement) => boolean): void {
  for (const option of optionsOf(control)) {
    const gone = !keeps(option);
    option.hidden = gone;
    option.disabled = gone;
    // A choice that has gone must not go on filtering unseen, so the select falls back to its
    // empty value.
    if (gone && option.selected && control) control.value = '';
  }
}

function textMatch(group: HTMLElement, query: string): (row: HTMLElement) => boolean {
  const lessons = isLessonLibrary(group) ? globalThis.QuiloMaterialLessons : undefined;
  // The query has been through `searchForm` already, so a row's words take the same form before
  // they are compared.
  if (!query) return () => true;
  // A row that names no words of its own is searched by what it shows.
  if (!lessons) return (row) => edition.searchForm(row.dataset.search || row.textContent).includes(query);
  return ({ dataset }) => lessons.matchesQuery(dataset.lesson ?? '', dataset.search ?? '', query);
}

/**
 * Lesson `3` shows its own rows and those that name no lesson, but not `personal` ones. `general`
 * shows only rows that name no lesson.
 */
function isOfLesson(row: HTMLElement, chosen: string): boolean {
  const lesson = row.dataset.lesson ?? '';
  if (!chosen) return true;
  if (chosen === 'general') return !lesson;
  if (chosen === 'personal') return lesson === 'personal';
  return !lesson || lesson === chosen;
}

function filterAudioBooks(group: HTMLElement, query: string): void {
  for (const book of ownElements(group, '[data-audio-book]')) {
    // A match on the book shows all its items; otherwise each item must match by itself.
    const whole = fold(book.dataset.audioBookSearch).includes(query);
    for (const item of book.querySelectorAll<HTMLElement>('[data-audio-search]')) {
      item.hidden = !whole && !fold(item.dataset.audioSearch).includes(query);
    }
  }
}

function isLessonLibrary(group: HTMLElement): boolean {
  return group.classList.contains('learner-lesson-library');
}

function emptyLibraryText(query: string): string {
  // Both `5` and `buoi 5` give 5 and the sentence about that lesson. Other words, and 0, give the
  // general one.
  const lesson = Number(/^(?:buoi\s*)?(\d+)$/.exec(query)?.[1] ?? 0);
  return lesson > 0
    ? `Buổi ${lesson} chưa có học liệu đã phát hành cho con đang chọn.`
    : 'Chưa có học liệu đã phát hành phù hợp.';
}
