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
    page.isSaving() || page.askFeatures(({ pageInput }) => pageInput?.isSaving(page)).includes(true);
  const navigation: Navigation = {
    hasUnsavedChanges: () => page.hasDialogInput() || page.hasPageInput(),
    isBusy,
    discardConfirmed() {
      if (isBusy()) return false;
      if (page.state.modal) page.closeModal(true);
      page.setState(page.patchOfFeatures(({ pageInput }) => pageInput?.discarded(page)));
      return true;
    },
  };
  globalThis.QuiloNavigation = navigation;
  return () => {
    if (globalThis.QuiloNavigation === navigation) globalThis.QuiloNavigation = undefined;
  };
}
