import { fields as fieldsOf } from '../../../common/record';
import type { Portal } from '../../portal';

/** How the app around the page learns what would be lost, before it goes back or changes the user. */
interface Navigation {
  hasUnsavedChanges(): boolean;
  isBusy(): boolean;
  /** The user agrees to lose the input. False while a save runs; then nothing changes. */
  discardConfirmed(): boolean;
}

declare global {
  var QuiloNavigation: Navigation | undefined;
}

export function mounted(page: Portal): () => void {
  const isBusy = () =>
    (page.state.modal !== '' && page.modalBusy()) || Boolean(fieldsOf(page.state).gvAttBusy);
  const navigation: Navigation = {
    hasUnsavedChanges: () => page.hasDialogInput() || page.gvAttendanceDirty(),
    isBusy,
    discardConfirmed() {
      if (isBusy()) return false;
      if (page.state.modal) page.closeModal(true);
      page.setState(loadedAttendance(page.state));
      return true;
    },
  };
  globalThis.QuiloNavigation = navigation;
  return () => {
    if (globalThis.QuiloNavigation === navigation) globalThis.QuiloNavigation = undefined;
  };
}

/** The teacher's attendance sheet as it was last loaded: without marks when nobody had any. */
function loadedAttendance(state: object): object {
  const base = Object.entries(fieldsOf(fieldsOf(state).gvAttBase));
  const column = (name: string) => Object.fromEntries(base.map(([uid, mark]) => [uid, fieldsOf(mark)[name]]));
  return { attend: column('status'), gvAttNote: column('note') };
}
