import type { Course, CoursePlan, LibraryItem, Listing } from '../../../provider/shared-demo/protocol';
import type { Tone } from '../modal';

/** The course that is being built. Plans are never changed in place, so `saved` may share what `plan` has not edited. */
export interface OpenCourse {
  readonly pid: string;
  catalog: Listing;
  plans: readonly CoursePlan[];
  plan: CoursePlan;
  saved: CoursePlan;
  /** Sent, and the answer was lost: it may be stored. */
  lost?: CoursePlan;
  /** The session's files that an activity may hold. */
  items: readonly LibraryItem[];
  /** The id of the one activity whose card is open. */
  openActivity: string;
}

/** All that the screen shows. The shell paints the page anew whenever the shared records change, and must lose nothing. */
export interface BuilderState {
  courses: readonly Course[];
  /** None while the list of courses shows. */
  course: OpenCourse | undefined;
  dirty: boolean;
  busy: boolean;
  courseQuery: string;
  lessonQuery: string;
  notice: { readonly words: string; readonly tone: Tone };
}

export function sessionOf({ catalog }: Pick<OpenCourse, 'catalog'>, sessionNo: number) {
  return catalog.sessions?.find(({ no }) => no === sessionNo);
}

/** Of the curriculum's sessions and the saved plans. */
export function sessionNumbers({ catalog, plans }: OpenCourse): number[] {
  return [...(catalog.sessions ?? []).map(({ no }) => no), ...plans.map(({ sessionNo }) => sessionNo)];
}

export function isReadOnly({ catalog, pid }: OpenCourse): boolean {
  return catalog.courses.some(({ programId, readOnly }) => programId === pid && readOnly);
}
