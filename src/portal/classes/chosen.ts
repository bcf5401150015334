import { classStatuses, classStatusLabel } from '../../common/centre/class-status';
import type { ClassRecord } from '../../records';
import type { Notice } from '../kit/notice';
import type { Portal } from '../portal';

interface State {
  /** The class that the list, the workspace and their dialogs work on. */
  readonly classEditCode: ClassRecord['code'];
  /** What came of the last change of a class. It shows in the class form while that is open, else on the page. */
  readonly classNotice: Notice | null;
}

export const state: State = { classEditCode: '', classNotice: null };

export const methods = {
  focusClass(this: Portal, code: ClassRecord['code']): void {
    this.setState({ classEditCode: code, classNotice: null, enrollNotice: null, rosterAsk: '' });
    this.loadClassRoster(code);
  },

  mayWriteClasses(this: Portal): boolean {
    const { mode } = this.liveAuth();
    return this.isAdminNow() && (mode === 'firebase' || mode === 'emulator');
  },

  /** After a write: whatever shows a class reads it again, and the roster where it is this class's. */
  afterClassWrite(this: Portal, ...codes: ClassRecord['code'][]): void {
    const auth = this.liveAuth();
    const { fbRosterClass } = this.state;
    if (auth.status === 'signed') this.loadPortalData(auth);
    if (codes.includes(fbRosterClass)) this.loadClassRoster(fbRosterClass);
  },
};

export const shows = (page: Portal): boolean =>
  page.isAdminNow() &&
  (['adminClasses', 'adminClass'].includes(page.state.page) || page.state.modal === 'class');

/** Every write empties the class cache. */
export function updated(page: Portal): void {
  page.ensureClasses([page.state.classEditCode]);
}

export const sharesBindings = true;

export function bindings() {
  return { classStatuses: classStatuses.map((id) => ({ id, label: classStatusLabel(id) })) };
}
