import type { Dialogs, Portal } from '../../portal';

interface Fields {
  /** Where the user was going when the question came up. */
  _goOn: () => void;
}

export const fields: Fields = { _goOn: () => {} };

export const dialogs: Dialogs<'leave'> = {
  leave: {
    title: 'Rời đi mà chưa lưu?',
    lead: 'Bạn còn nội dung đã nhập mà chưa lưu. Rời đi thì nội dung đó sẽ mất.',
    size: 's',
    kicker: 'Chưa lưu',
    tone: 'warn',
  },
};

export const methods = {
  /** Whether some screen, shown or not, holds input outside any dialog that is not stored. */
  hasPageInput(this: Portal): boolean {
    return this.askFeatures(({ pageInput }) => pageInput?.isUnsaved(this)).includes(true);
  },

  /** Asks before input is lost. Another page needs no question: what was entered waits there for the return. */
  mayLeave(this: Portal, goOn: () => void): void {
    if (!this.hasPageInput()) {
      goOn();
      return;
    }
    this._goOn = goOn;
    this.openModal('leave');
  },
};

/** A reload and a closed tab end this page. The browser asks in words of its own. */
export function mounted(): () => void {
  const beforeUnload = (event: BeforeUnloadEvent) => {
    const { QuiloNavigation: navigation } = globalThis;
    if (navigation?.hasUnsavedChanges() || navigation?.isBusy()) event.preventDefault();
  };
  addEventListener('beforeunload', beforeUnload);
  return () => removeEventListener('beforeunload', beforeUnload);
}

function discard(page: Portal): void {
  const discarded = page.patchOfFeatures(({ pageInput }) => pageInput?.discarded(page));
  page.setState({ ...discarded, ...page.droppedDialog() }, page._goOn);
}

export const shows = (page: Portal): boolean => page.state.modal === 'leave';

export function bindings(page: Portal) {
  return { leaving: { keep: () => page.closeModal(), discard: () => discard(page) } };
}
