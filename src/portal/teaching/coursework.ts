/*
 * Holds one set of assignments, submissions and grades, and says what of it must go when rights or
 * the viewed child change. If a single loaded class is no longer allowed, the whole set is reset;
 * a set that spans classes is cut down to the allowed rows. The hooks that drop records return
 * patches and don't write to the page themselves.
 */
import type { Assignment, Grade, Submission } from '../../records';
import type { Loaded } from '../frame/records';
import { keptRows, spansClasses } from '../frame/rights/class-rows';
import type { Dropped, Patch, Portal } from '../portal';

/** The assignments in view, with what was handed in and marked. One set at a time, for every role. */
interface State {
  /** The class whose coursework is loaded, or a key that spans classes. */
  readonly fbWorkClass: string;
  readonly fbWorkErr: string;
  readonly fbAssignments: Loaded<Assignment>;
  readonly fbSubmissions: Loaded<Submission>;
  readonly fbGrades: Loaded<Grade>;
  readonly asgPickId: string;
  readonly gradeDraft: Readonly<Record<string, unknown>>;
}

export const state: State = {
  fbWorkClass: '',
  fbWorkErr: '',
  fbAssignments: null,
  fbSubmissions: null,
  fbGrades: null,
  asgPickId: '',
  gradeDraft: {},
};

export const fields = { _workReq: 0, _subReq: 0 };

export function classesAllowed({ state: now }: Portal, allowed: readonly string[]): Dropped | undefined {
  const { fbWorkClass, fbAssignments, fbSubmissions, fbGrades } = now;
  if (!fbWorkClass || allowed.includes(fbWorkClass)) return undefined;
  if (!spansClasses(fbWorkClass)) return { lost: fbWorkClass, patch: state };
  const kept = fbAssignments && keptRows(fbAssignments, allowed);
  // No patch when nothing is loaded or no row was lost, so the state keeps its present lists.
  if (!kept || kept.length === fbAssignments.length) return undefined;
  const ids = new Set(kept.map(({ id }) => id));
  // Submissions and grades follow their assignment: if a1 is kept and a2 is not, a grade for a2
  // goes too. One without an assignment id is taken as having an empty id, which matches no kept
  // assignment.
  const ofKept = ({ assignmentId = '' }: { readonly assignmentId?: string }) => ids.has(assignmentId);
  return {
    patch: {
      fbAssignments: kept,
      fbSubmissions: fbSubmissions?.filter(ofKept) ?? null,
      fbGrades: fbGrades?.filter(ofKept) ?? null,
    },
  };
}

export function loadsOutdated(page: Portal): void {
  page._workReq += 1;
}

export const childChanged = (): Patch => state;
/**
 * Only the lists are emptied; the class key, the chosen assignment and the typed grades stay.
 */
export const accountClosed = (): Patch => ({ fbAssignments: null, fbSubmissions: null, fbGrades: null });
