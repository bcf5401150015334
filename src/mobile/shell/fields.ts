import { filterRows } from '../ui/lists/filter';
import { filterEnrollment } from '../ui/lists/person-search';
import { navigate } from './drafts';
import type { Shell } from './shell';

const typed = '[data-filter], [data-date]';
const chosen =
  '[data-status-filter], [data-class-filter], [data-course-filter], [data-student-filter], [data-lesson-filter], [data-date]';

/** The search fields and selects of the lists. */
export function listenToFields(shell: Shell): void {
  const { app } = shell;
  app.addEventListener('input', ({ target }) => {
    if (target instanceof HTMLInputElement && target.matches('[data-enrollment-search]'))
      filterEnrollment(target);
    else if (target instanceof Element && target.matches(typed)) filterRows(target, app);
  });
  app.addEventListener('change', ({ target }) => {
    if (!(target instanceof Element) || !target.matches(chosen)) return;
    const lesson = target.closest<HTMLElement>('[data-learner-lesson-detail]');
    if (lesson && target.matches('[data-class-filter], [data-lesson-filter]')) openLesson(shell, lesson);
    else filterRows(target, app);
  });
}

function openLesson(shell: Shell, detail: HTMLElement): void {
  const chosenIn = (selector: string) => detail.querySelector<HTMLSelectElement>(selector)?.value ?? '';
  navigate(shell, 'materials', {
    classId: chosenIn('[data-class-filter]'),
    sessionNo: chosenIn('[data-lesson-filter]'),
  });
}
