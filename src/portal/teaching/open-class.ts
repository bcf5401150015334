import { filled } from '../../common/record';
import type { ClassRecord } from '../../records';
import { classIdOf } from '../frame/rights/class-rows';
import type { Dropped, Portal } from '../portal';

/** The class that a teacher has open, and the session in it. */
interface State {
  readonly gvClass: ClassRecord['code'];
  readonly gvSessionNo: number;
  /** The place in the catalogue of the open lesson, when that is a supplementary one, which has no number. */
  readonly gvExtraPlace: number | null;
  readonly gvSessPick: string;
  readonly gvMakeupSid: string;
  readonly gvLogKey: string;
  readonly gvSessLoad: string;
  readonly gvSaved: boolean;
}

const noSession = {
  gvSessionNo: 0,
  gvExtraPlace: null,
  gvSessPick: '',
  gvMakeupSid: '',
  gvLogKey: '',
  gvSessLoad: 'idle',
  gvSaved: false,
};

export const state: State = { gvClass: 'WAY-01', ...noSession };

export const fields = { _sessReq: 0 };

export function actorChanged(page: Portal): undefined {
  page.dropSessionContent();
}

export function loadsOutdated(page: Portal): void {
  page.dropSessionContent();
}

/** `gvClass` names a class before any is opened, so it counts as lost only when it was on screen or the user's. */
export function classesAllowed({ state: now }: Portal, allowed: readonly string[]): Dropped | undefined {
  const ids = filled(now.fbClasses).map(classIdOf);
  const isOnScreen = now.page === 'gvClass' || now.page === 'gvSession';
  if (!now.gvClass || allowed.includes(now.gvClass) || !(isOnScreen || ids.includes(now.gvClass)))
    return undefined;
  const gvClass = ids.find((id) => allowed.includes(id)) ?? '';
  return { lost: now.gvClass, patch: isOnScreen ? { gvClass, page: 'gvHome', ...noSession } : { gvClass } };
}
