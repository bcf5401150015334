import type { Modal, Patch, Portal } from '../../portal';
import { focusFirstField, holdPage, keepTabInside, letNotesScroll, onceDrawn } from './focus';
import { dialogFor, headingOf, kindFlags, openDialog, openKind } from './kinds';

/** `true` after the user has agreed to lose the input, `done` after a save or when a flow moves on by itself. */
export type Force = boolean | 'done';

/** What the dialog asks before typed input is lost. */
export interface Question {
  readonly title: string;
  readonly text: string;
  readonly keep: string;
  readonly discard: string;
  /** What happens in place of closing once the user has agreed, such as emptying the form for a new record. */
  readonly agreed?: (page: Portal) => void;
}

const beforeClosing: Question = {
  title: 'Đóng mà chưa lưu?',
  text: 'Những gì bạn vừa nhập sẽ mất.',
  keep: 'Quay lại nhập tiếp',
  discard: 'Đóng và bỏ',
};

const beforeGoingOn: Omit<Question, 'agreed'> = {
  title: 'Bỏ nội dung vừa nhập?',
  text: 'Những gì bạn vừa nhập ở đây chưa lưu và sẽ mất.',
  keep: 'Quay lại nhập tiếp',
  discard: 'Bỏ và đi tiếp',
};

interface State {
  /** The kind of the open dialog, for some with a record's id: `grade:A1`. */
  readonly modal: Modal | '';
  readonly modalDirty: boolean;
  readonly modalAsk: boolean;
  readonly modalBusyNote: string;
}

export const state: State = {
  modal: '',
  modalDirty: false,
  modalAsk: false,
  modalBusyNote: '',
};

interface Fields {
  _opener: Element | null;
  _openerId: string;
  /** Fills the form once it stands. */
  _fill: (() => void) | undefined;
  /** Set with the keystroke itself: Escape and the app's Back may ask before the page has drawn again. */
  _edited: boolean;
  /** Where the user was typing when the question came up. */
  _askedFrom: Element | null;
  _question: Question;
  /** From `openModal` until the dialog is drawn: a change of page in that same render leaves it open. */
  _isOpening: boolean;
  _shownModal: string;
  _unwatchModal: (() => void) | undefined;
}

export const fields: Fields = {
  _opener: null,
  _openerId: '',
  _fill: undefined,
  _edited: false,
  _askedFrom: null,
  _question: beforeClosing,
  _isOpening: false,
  _shownModal: '',
  _unwatchModal: undefined,
};

const clean = { modalDirty: false, modalAsk: false };
const dialog = () => document.getElementById('oe-modal');

export const methods = {
  /**
   * Opens a dialog in place of the one that may be open, and asks first where something was typed into that. Focus returns
   * to the opener when it closes. Called right after a change of page, it opens on the new page.
   */
  openModal(this: Portal, kind: Modal, fill?: () => void, openerId = ''): void {
    const isSame = kind === this.state.modal;
    // A warning leads back to the form that it interrupts, whose page holds what was typed.
    if (!isSame && this.hasDialogInput() && !dialogFor(this, kind)?.leadsBackTo) {
      this.leaveForm(() => this.openModal(kind, fill, openerId));
      return;
    }
    const opener = document.activeElement;
    // A dialog that follows another returns to where the first was opened from.
    if (!dialog()?.contains(opener)) {
      this._opener = opener === document.body ? null : opener;
      this._openerId = this._opener?.id ?? '';
    }
    if (openerId) this._openerId = openerId;
    this._fill = fill;
    this._edited = false;
    this._isOpening = true;
    const isOpenAlready = kind === this._shownModal;
    this.setState({ modal: kind, ...clean, modalBusyNote: '', menuOpen: false, staffNavOpen: false }, () => {
      this._isOpening = false;
      if (isOpenAlready) onceDrawn(() => enter(this));
    });
  },

  closeModal(this: Portal, force: Force = false): void {
    const interrupted = !force && openDialog(this)?.leadsBackTo?.(this);
    if (force !== 'done' && openDialog(this)?.staysOpen?.(this)) {
      this.setState({ modalAsk: false });
    } else if (force !== 'done' && this.modalBusy()) {
      this.setState({
        modalAsk: false,
        modalBusyNote: 'Đang lưu — chờ xong rồi đóng để không mất kết quả.',
      });
    } else if (interrupted) {
      this.openModal(interrupted, () => this.markEdited());
    } else if (!force && this.hasDialogInput()) {
      this.askDiscard(beforeClosing);
    } else {
      const { _opener: opener, _openerId: openerId } = this;
      this.setState(this.droppedDialog(), () =>
        onceDrawn(() => {
          // A flow may have moved on to its next dialog meanwhile.
          if (!this.state.modal) focus(openerId, opener);
        }),
      );
    }
  },

  /** The patch that closes the dialog without a question; the caller sets it along with its own. */
  droppedDialog(this: Portal): Patch {
    const kind = openKind(this);
    this._edited = false;
    this._fill = undefined;
    const dropped =
      kind &&
      this.patchOfFeatures(({ dialogs, dialogClosed }) => ({
        ...dialogs?.[kind]?.closed?.(this),
        ...dialogClosed?.(this, kind),
      }));
    return { modal: '', ...clean, modalBusyNote: '', ...dropped };
  },

  modalBusy(this: Portal): boolean {
    return this.isSaving();
  },

  hasDialogInput(this: Portal): boolean {
    if (!this.state.modal) return false;
    return this.state.modalDirty || this._edited;
  },

  markModalDirty(this: Portal): void {
    if (!this.state.modalDirty) this.setState({ modalDirty: true });
  },

  /** For changes made by a click. Callers leave it out when the choice stays the same. */
  markEdited(this: Portal): void {
    this._edited = true;
    this.markModalDirty();
  },

  /** The form has nothing to lose any more: it was saved or emptied. */
  markClean(this: Portal): void {
    this._edited = false;
    this.setState(clean);
  },

  /** Asks inside the dialog whether what was typed may go. */
  askDiscard(this: Portal, question: Question): void {
    if (!this.state.modalAsk) this._askedFrom = document.activeElement;
    this._question = question;
    this.setState({ modalDirty: true, modalAsk: true }, () => focus('oe-ask-keep'));
  },

  /** For a button of the dialog that leads to another form or view: asks first where that would drop what was typed. */
  leaveForm(this: Portal, goOn: () => void): void {
    if (!this.hasDialogInput()) {
      goOn();
      return;
    }
    const agreed = () => {
      this.markClean();
      goOn();
    };
    this.askDiscard({ ...beforeGoingOn, agreed });
  },

  /** After every render: gives an opened dialog its fill, its focus and its keys. */
  syncModal(this: Portal): void {
    const { modal, modalBusyNote, menuOpen, staffNavOpen } = this.state;
    if (modalBusyNote && !this.modalBusy()) this.setState({ modalBusyNote: '' });
    holdPage(modal !== '' || menuOpen || staffNavOpen);
    if (modal) letNotesScroll(dialog());
    if (modal === this._shownModal) return;
    this._shownModal = modal;
    if (modal) {
      this._unwatchModal ??= watch(this);
      onceDrawn(() => enter(this));
    } else {
      this._unwatchModal?.();
      this._unwatchModal = undefined;
      this._opener = null;
      this._openerId = '';
    }
  },
};

function enter(page: Portal): void {
  const box = dialog();
  if (!box) return;
  const fill = page._fill;
  page._fill = undefined;
  if (fill) fill();
  else openDialog(page)?.fill?.(page);
  if (!box.contains(document.activeElement)) focusFirstField(box, 'oe-modal-close');
}

/** By its id where it has one: the element itself may have been drawn anew. */
function focus(id: string, element: Element | null = null): void {
  const target = (id && document.getElementById(id)) || element;
  if (target?.isConnected && target instanceof HTMLElement) target.focus();
}

function watch(page: Portal): () => void {
  const onKey = (event: KeyboardEvent) => {
    // While an input method composes a letter, Escape and Tab are its own keys.
    if (event.isComposing) return;
    if (event.key === 'Escape') {
      event.preventDefault();
      close(page);
    } else if (event.key === 'Tab') {
      const box = dialog();
      if (box) keepTabInside(box, event);
    }
  };
  const onInput = ({ target }: Event) => {
    if (!(target instanceof Element) || !dialog()?.contains(target) || target.closest('[data-no-dirty]'))
      return;
    page._edited = true;
    // A render now would put the field's old value back before its own handler has read the new one.
    setTimeout(() => page._edited && page.state.modal && page.markModalDirty());
  };
  document.addEventListener('keydown', onKey, true);
  document.addEventListener('input', onInput, true);
  document.addEventListener('change', onInput, true);
  return () => {
    document.removeEventListener('keydown', onKey, true);
    document.removeEventListener('input', onInput, true);
    document.removeEventListener('change', onInput, true);
  };
}

/** Closes at the user's request, after a render: a save begun by the previous press is not in the state before that. */
function close(page: Portal): void {
  page.forceUpdate(() => page.closeModal());
}

function keep(page: Portal): void {
  page.setState({ modalAsk: false }, () => focus('', page._askedFrom));
}

function discard(page: Portal): void {
  const { agreed } = page._question;
  if (!agreed) {
    page.closeModal(true);
  } else if (page.modalBusy()) {
    page.setState({
      modalAsk: false,
      modalBusyNote: 'Đang lưu — chờ xong rồi thử lại.',
    });
  } else {
    page.setState({ modalAsk: false });
    agreed(page);
  }
}

export const shows = (page: Portal): boolean => page.state.modal !== '';

export function bindings(page: Portal) {
  const { modal, modalAsk, modalBusyNote } = page.state;
  const { title, lead, size, kicker, tone } = headingOf(page);
  const question = page._question;
  const isBusy = page.modalBusy();
  return {
    ...kindFlags(page),
    modalOn: modal !== '',
    modalTitle: title,
    modalLead: lead,
    modalLeadOn: lead !== '',
    modalClass: `mdl mdl-${size}`,
    modalKicker: kicker,
    modalKickerOn: kicker !== '',
    modalTone: tone,
    modalBusyNow: isBusy,
    modalBusyNote,
    modalBusyNoteOn: modalBusyNote !== '' && isBusy && !openDialog(page)?.tellsOfSaving,
    modalAsk,
    askTitle: question.title,
    askText: question.text,
    askKeepLabel: question.keep,
    askDiscardLabel: question.discard,
    onModalClose: () => close(page),
    // The second click of a double click on what opened the dialog lands here.
    onModalVeil: ({ detail }: MouseEvent) => detail < 2 && close(page),
    onModalKeep: () => keep(page),
    onModalDiscard: () => discard(page),
  };
}
