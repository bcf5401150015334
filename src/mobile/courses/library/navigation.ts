/** The ways into a lesson: from a class, from a list, and from where the teacher stopped last time. */

import type { Buttons } from '../modal';
import type { Position } from '../progress';
import { playContinuousWords } from './hand-off';
import { neighbourOf } from './lesson-view';
import type { Library } from './library';
import { bringPlayer, type InLesson } from './listening/listening';

/**
 * Each key is a data attribute. Its handler gets the library, then the attribute's text and, for a
 * lesson button, the element itself. Numbers arrive as text, so they go through Number here.
 */
export const navigationButtons: Buttons<Library> = {
  'data-library-close': ({ modal }) => modal.close(),
  'data-library-search': (library) => library.load(),
  'data-library-page': (library, page) => library.load(Number(page)),
  'data-course-resume': resume,
  'data-library-course': (library, programId) => library.chooseCourse(programId),
  'data-library-lesson': (library, sessionNo, { dataset }) =>
    openSession(library, Number(sessionNo), Number(dataset.libraryPracticePage)),
  'data-session-step': (library, step) => {
    const neighbour = neighbourOf(library.listing, Number(step));
    return neighbour && library.chooseSession(neighbour);
  },
  'data-clear-lesson-query': ({ picker, listing }) => picker.clear(listing),
  'data-lesson-page': ({ picker, listing }, page) => picker.turnTo(listing, Number(page)),
};

/** A class's course and session count only when the catalogue has them: neither is ever guessed. */
export async function enter(library: Library, { courseProgram, courseSession }: DOMStringMap): Promise<void> {
  // The catalogue loads even when the class names no course, so the person still gets the list to
  // choose from.
  if (!(await library.load()) || !courseProgram) return;
  if (!library.hasCourse(courseProgram)) {
    library.message('Khóa của lớp chưa có trong kho được phép xem.', 'failure');
    return;
  }
  // A missing session number becomes NaN, which fails the test for more than 0. The person then
  // stays at the course's sessions with no message, and the same goes for session 0.
  const sessionNo = Number(courseSession);
  if (!(await library.chooseCourse(courseProgram)) || !(sessionNo > 0)) return;
  if (library.hasSession(sessionNo)) await library.chooseSession(sessionNo);
  else library.message('Buổi của lớp chưa có trong giáo trình. Chọn buổi hiện có.', 'failure');
}

/**
 * Goes through the button already on the page, so whatever a real press does happens here too. The
 * answer tells whether the button was there, not whether its work succeeded.
 */
function press({ body }: Library, selector: string): boolean {
  const button = body.querySelector<HTMLElement>(selector);
  button?.click();
  return button !== null;
}

async function openSession(library: Library, sessionNo: number, practicePage: number): Promise<void> {
  // Session 0 skips the check against the list, because the picker's button for the course's
  // general documents carries it.
  if (sessionNo !== 0 && !library.hasSession(sessionNo)) return;
  if (!(await library.chooseSession(sessionNo))) return;
  // A button without a practice page gives NaN, which equals no page, so the lesson opens with no
  // step pressed. If the third step starts on the wanted page, the index is 2 and the button for
  // step 2 is pressed.
  const step = library.lesson?.guide?.steps.findIndex(({ page }) => page === practicePage) ?? -1;
  if (step >= 0) press(library, `[data-study-step="${step}"]`);
}

const gone = {
  pdf: 'Tài liệu trước không còn trong buổi này. Chọn bài hiện có.',
  image: 'Hình trước không còn trong buổi này. Chọn bài hiện có.',
  audio: 'Bài nghe trước không còn trong buổi này. Chọn bài hiện có.',
};

async function resume(library: Library): Promise<void> {
  const last = library.lastPosition();
  if (!last || !library.hasCourse(last.programId)) return;
  library.query.value = '';
  // The session is checked after the course is chosen, since the sessions at hand before that may
  // be another course's.
  if (!(await library.chooseCourse(last.programId)) || !library.hasSession(last.sessionNo)) return;
  if (!(await library.chooseSession(last.sessionNo)) || !library.lesson) return;
  // The earlier exits are silent. Words are shown here when the lesson did open but the remembered
  // item is no longer in it.
  if (!(await reopen({ library, lesson: library.lesson }, last))) library.message(gone[last.kind], 'failure');
}

async function reopen(place: InLesson, { kind, itemId, seconds }: Position): Promise<boolean> {
  const { library, lesson } = place;
  // The id goes inside a quoted attribute selector, where a quote or backslash would otherwise
  // break the query.
  const id = CSS.escape(itemId);
  // A step's button would open its own page.
  if (kind === 'pdf') return press(library, `[data-library-preview="${id}"]:not([data-study-step])`);
  if (kind === 'image') return press(library, `[data-library-image="${id}"]`);
  for (const set of lesson.audioSets) {
    const index = set.tracks.findIndex(({ asset }) => asset.id === itemId);
    if (index < 0) continue;
    // When the hand-off answers true, no player is started here. The lesson is compared again
    // after the wait, so that a person who has moved on does not hear the old one. True is
    // returned below in either case, because the track itself was found.
    if (!(await playContinuousWords(library, lesson, set)) && library.lesson === lesson) {
      await bringPlayer(place, set).play(index, { continuous: true, resumeAt: seconds });
    }
    return true;
  }
  return false;
}
