import type { Pages, Portal } from '../portal';
import {
  classNameOf,
  currentClass,
  currentLesson,
  isLive,
  learnersOf,
  lessonsOf,
  numberOf,
  rosterHeadline,
} from './class-context';
import { lessonStates, progressOf } from './progress';
import { markLabel, sheetOf } from './session/sheet';

export const pages: Pages = ['gvClass'];

/** Reports that came with the home page's records may be old by now. */
export function entered(page: Portal): void {
  const { gvClass, fbReports, fbOpsIds } = page.state;
  if (fbReports && fbOpsIds.includes(gvClass)) page.loadClassReports(gvClass);
}

export function updated(page: Portal): void {
  if (isLive(page) && currentClass(page).id) page.wantWork(page.state.gvClass);
  revealNextLesson();
}

/** Once for each visit, the list begins at the last recorded lesson: the one to record stands right below it. */
function revealNextLesson(): void {
  const list = document.querySelector<HTMLElement>('#oe-gv-lessons ul:not([data-revealed])');
  const last = [...(list?.querySelectorAll('li:has(.lms-chip:not([data-tone="plain"]))') ?? [])].at(-1);
  if (!list || !last) return;
  list.dataset.revealed = '';
  if (list.scrollTop === 0)
    list.scrollTop = last.getBoundingClientRect().top - list.getBoundingClientRect().top;
}

export function bindings(page: Portal) {
  const card = currentClass(page);
  const headline = rosterHeadline(page);
  const stateOf = lessonStates(page, card);
  const hasMarks = card.sample || page.state.gvLogKey.startsWith(`${card.id}_`);
  const lessons = lessonsOf(card).map((lesson, place) => ({
    id: lesson.id,
    no: page.sessionItemLabel(lesson.no),
    unit: lesson.unit,
    ...stateOf(lesson),
    open: () =>
      page.openLesson(numberOf(lesson) ? { gvSessionNo: numberOf(lesson) } : { gvExtraPlace: place }),
  }));
  const records = page.opsStatus();
  return {
    classPage: {
      id: card.id || page.state.gvClass,
      isKnown: card.id !== '',
      lead: card.id
        ? [classNameOf(card), headline.text, progressOf(page, card).label].join(' · ')
        : classNameOf(card),
      catalog: page.catalogBanner(),
      rosterNote: headline.text,
      learners: sheetOf(page.state, learnersOf(page)).map((row) => ({
        ...row,
        mark: markLabel(hasMarks ? row.status : ''),
      })),
      records: { ...records, loading: records.loading && !card.sample },
      lessons,
      materials: { ...page.teacherMaterials(), ...(card.sample && { loading: false }) },
      openSession: () => page.openLesson({ gvSessionNo: currentLesson(page).sessionNo }),
    },
  };
}
