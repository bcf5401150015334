import type { Row } from '../../provider/contract';
import type { ClassRecord } from '../../records';
import { classIdOf } from '../frame/rights/class-rows';
import type { Dropped, Patch, Portal, PortalState } from '../portal';

/** The class that a learner has open, and the lesson in it. */
interface State {
  readonly lmsClassId: ClassRecord['code'];
  readonly lmsProgramId: string;
  readonly lmsSession: number | null;
}

export const state: State = { lmsClassId: '', lmsProgramId: '', lmsSession: null };

export const fields = { _lmsViewReq: 0 };

export function classesLoaded(page: Portal): void {
  if (page.myRole() === 'hv') page.loadOpsData('hv');
}

export function classesAllowed(
  { state: { lmsClassId } }: Portal,
  allowed: readonly string[],
): Dropped | undefined {
  return lmsClassId && !allowed.includes(lmsClassId) ? { lost: lmsClassId, patch: state } : undefined;
}

export function classesReread(
  { lmsClassId }: PortalState,
  classes: readonly Row<ClassRecord>[],
): Patch | undefined {
  if (!lmsClassId || classes.some((row) => classIdOf(row) === lmsClassId)) return undefined;
  return {
    ...state,
    fbWorkClass: '',
    fbAssignments: null,
    fbSubmissions: null,
    fbGrades: null,
    fbMaterialsClass: '',
    fbMaterials: null,
  };
}

export const childChanged = (): Patch => state;
