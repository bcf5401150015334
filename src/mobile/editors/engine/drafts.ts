import type { PhoneRuntime } from '../../../runtime/phone';

export const editorForms = 'form[data-editor]';
const heldMark = 'data-held';
const controls = 'input, select, textarea, button';
/** Would hide the row that an inline editor stands in. A list itself carries `data-ux-page` too. */
const listControls = `.library-filters :is(${controls}), button[data-ux-page]`;

type Control = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement | HTMLButtonElement;

interface Drafts {
  /** At every edit. The first one makes the form the draft and locks the others. */
  edited(form: HTMLFormElement): void;
  /** At the start of a save, so that no repaint takes the form, or its error, away. */
  hold(form: HTMLFormElement): void;
  /** The save was refused, and may have renewed the rest of the screen. */
  refused(form: HTMLFormElement): void;
  saved(): void;
}

export function draftsOf(app: HTMLElement, runtime: PhoneRuntime, notify: (text: string) => void): Drafts {
  let unlock = () => {};
  /**
   * The draft is only a save's hold on this form, which nobody has edited. It locks nothing, gives way to an edit, and is
   * left without a question.
   */
  let held: HTMLFormElement | undefined;

  function release(): void {
    unlock();
    unlock = () => {};
    letGo();
  }

  function letGo(): void {
    held?.removeAttribute(heldMark);
    held = undefined;
  }

  function lockOthers(form: HTMLFormElement): boolean {
    unlock();
    const others = [...app.querySelectorAll<HTMLFormElement>(editorForms)].filter((other) => other !== form);
    const ofList = isInline(form) ? app.querySelectorAll<Control>(listControls) : [];
    unlock = lock([...others.flatMap((other) => [...other.querySelectorAll<Control>(controls)]), ...ofList]);
    return others.length > 0;
  }

  function mark(form: HTMLFormElement): void {
    runtime.markDraft(() => {
      form.reset();
      release();
    });
  }

  return {
    edited(form) {
      if (runtime.hasUnsavedChanges() && !held) return;
      letGo();
      const hasOthers = lockOthers(form);
      mark(form);
      if (hasOthers) notify('Lưu hoặc bỏ thay đổi đang sửa trước khi dùng biểu mẫu khác.');
    },
    hold(form) {
      if (runtime.hasUnsavedChanges()) return;
      held = form;
      form.setAttribute(heldMark, '');
      mark(form);
    },
    refused(form) {
      if (!held) lockOthers(form);
    },
    saved() {
      release();
      runtime.saved();
    },
  };
}

export function isInline(form: HTMLFormElement): boolean {
  return form.closest('[data-inline-panel]') !== null;
}

/** Answers what gives each control its former state back. */
function lock(locked: readonly Control[]): () => void {
  const before = new Map(locked.map((control) => [control, control.disabled]));
  for (const control of locked) {
    control.disabled = true;
    control.dataset.editorLocked = 'true';
  }
  return () => {
    for (const [control, disabled] of before) {
      control.disabled = disabled;
      delete control.dataset.editorLocked;
    }
  };
}
