import type { RosterRow } from '../../../provider/contract';
import type { ClassRecord } from '../../../records';
import { begin, load } from '../../kit/load';
import { readNow, unread } from '../../kit/outdated';
import type { Patch, Portal } from '../../portal';

type Code = ClassRecord['code'];

interface State {
  /** The class that the two lists belong to. */
  readonly fbRosterClass: Code;
  /** Who learns there now; null until that is read. */
  readonly fbRoster: readonly RosterRow[] | null;
  /** Also those who have left. */
  readonly fbRosterAll: readonly RosterRow[] | null;
  /** The lists are empty because they could not be read, not because the class is. */
  readonly rosterReadError: boolean;
}

export const state: State = { fbRosterClass: '', fbRoster: null, fbRosterAll: null, rosterReadError: false };

export const fields = { _rosterReq: 0, _isRosterOutdated: unread };

export const methods = {
  /** One roster is held at a time: the teacher's pages show that of `gvClass`, all others that of the chosen class. */
  rosterTargets(this: Portal, classId: Code): boolean {
    const { page, gvClass, classEditCode } = this.state;
    return classId === (page === 'gvClass' || page === 'gvSession' ? gvClass : classEditCode);
  },

  /** For `updated`. The rows of the same class stay while they are read again, and when that fails. */
  wantClassRoster(this: Portal, classId: Code): void {
    const { fbRosterClass, rosterReadError } = this.state;
    const isHeld = fbRosterClass === classId && !rosterReadError;
    if (this._isRosterOutdated()) this.loadClassRoster(classId, isHeld ? 'quietly' : undefined);
  },

  async loadClassRoster(this: Portal, classId: Code, how?: 'quietly'): Promise<void> {
    this._isRosterOutdated = readNow(this);
    // The caller may have chosen the class a moment ago, and the state shows that only after a render.
    if (!this.rosterTargets(classId)) await new Promise<void>((rendered) => this.forceUpdate(rendered));
    if (!this.rosterTargets(classId)) return;
    const isLatest = begin(this, '_rosterReq');
    const show = (fbRoster: readonly RosterRow[], fbRosterAll: readonly RosterRow[], hasFailed: boolean) =>
      this.setState({ fbRosterClass: classId, fbRoster, fbRosterAll, rosterReadError: hasFailed });
    if (!classId) return show([], [], false);
    this.setState((now) =>
      now.fbRosterClass === classId && !now.rosterReadError ? {} : { ...state, fbRosterClass: classId },
    );
    await load(
      () => isLatest() && this.rosterTargets(classId),
      (data) => data.roster(classId),
      { done: ({ current, all }) => show(current, all, false), failed: () => !how && show([], [], true) },
    );
  },
};

export function classesChanged(page: Portal): void {
  if (page.state.rosterReadError) page.setState(state);
}

export function loadsOutdated(page: Portal): void {
  page._rosterReq += 1;
}

export const classLost = (): Patch => state;
