/** What the reader says about the place in the lesson, and where its arrows lead. */

import type { StudyStep as Step } from '../../courses/tables';
import { isPaperPractice, lastPageOf, pageAfter, pageBefore, stepAt } from '../parts/study-steps';

/**
 * All that the arrows and hints depend on. The functions here keep no state, so a new page or mode
 * needs a new Place and a fresh call.
 */
export interface Place {
  /** None for a document without a guide. */
  readonly steps: readonly Step[];
  /**
   * When false the arrows go page by page, even if the document has steps.
   */
  readonly followSteps: boolean;
  readonly page: number;
  readonly pages: number;
}

interface Arrow {
  readonly target: number | undefined;
  readonly label: string;
}

export function forward(place: Place): Arrow {
  const { steps, followSteps, page, pages } = place;
  // No target means there is nowhere further to go: on page 5 of 5, or after the last activity
  // when steps are followed.
  const target = followSteps ? pageAfter(steps, page) : page < pages ? page + 1 : undefined;
  const step = otherStep(place, target);
  return { target, label: step ? `Hoạt động tiếp: ${step.label}` : 'Trang sau' };
}

export function backward(place: Place): Arrow {
  const { steps, followSteps, page } = place;
  const target = followSteps ? pageBefore(steps, page) : page > 1 ? page - 1 : undefined;
  const step = otherStep(place, target);
  return { target, label: step ? `Hoạt động trước: ${step.label}` : 'Trang trước' };
}

/**
 * Gives the target's activity only if it differs from the current one, so an arrow that stays
 * within an activity keeps its plain page label. Steps are compared by identity, not by label.
 */
function otherStep({ steps, followSteps, page }: Place, target: number | undefined): Step | undefined {
  const step = followSteps && target ? stepAt(steps, target) : undefined;
  return step === stepAt(steps, page) ? undefined : step;
}

interface Hints {
  readonly position: string;
  readonly paper: string;
  readonly next: string;
  /** The last page of the last activity is reached. */
  readonly isDone: boolean;
}

export function hintsOf(place: Place): Hints {
  const { steps, followSteps, page } = place;
  const step = stepAt(steps, page);
  const outside = steps.length > 0 ? 'Đang xem toàn bộ tài liệu' : '';
  // A page outside every activity says that the whole document is being viewed; a document without
  // steps says nothing.
  return {
    position: step ? `Hoạt động ${steps.indexOf(step) + 1} / ${steps.length} · ${step.label}` : outside,
    paper: step && isPaperPractice(step) ? 'Cùng con luyện trên giấy hoặc bản in.' : '',
    next: step && followSteps ? whatFollows(place, step) : '',
    isDone: followSteps && forward(place).target === undefined,
  };
}

function whatFollows(place: Place, step: Step): string {
  const { target } = forward(place);
  if (target === undefined) return 'Đã đến cuối phần hoạt động.';
  const next = otherStep(place, target);
  // In an activity that ends on page 7, page 5 has 2 pages left.
  return next ? `Tiếp: ${next.label}` : `Còn ${lastPageOf(step) - place.page} trang trong hoạt động này`;
}
