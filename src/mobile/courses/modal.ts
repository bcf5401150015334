import { elementOf, setDisabled } from '../lessons/parts/elements';
import { askBeforeUnload, askToDiscard } from '../ui/discard';
import { isTouched } from '../ui/form-fields';
import type { Html } from '../ui/html';

type Control = HTMLButtonElement | HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement;

/** Disables the controls until the answer is called. That gives back the focus too, which a disabled control loses. */
export function holdControls(controls: Iterable<Control>): () => void {
  const held = [...controls].filter(({ disabled }) => !disabled);
  const focused = held.find((control) => control === document.activeElement);
  setDisabled(held, true);
  return () => {
    setDisabled(held, false);
    if (document.activeElement === document.body) focused?.focus({ preventScroll: true });
  };
}

/** A modal dialog that stays open while bytes move. */
export class Modal {
  private readonly abort = new AbortController();
  /** Aborted when the dialog has gone. */
  readonly signal = this.abort.signal;
  readonly dialog: HTMLDialogElement = document.createElement('dialog');
  isHeld = false;
  /** Answers the question whether typed text may go; false when nobody was asked. */
  private stay = () => false;

  constructor(className: string, label: string, content: Html) {
    const { dialog, signal } = this;
    dialog.className = `course-dialog ${className}`;
    dialog.setAttribute('aria-label', label);
    dialog.append(elementOf(content));
    dialog.addEventListener('cancel', (event) => {
      event.preventDefault();
      this.close();
    });
    // A second Escape closes a modal dialog whatever `cancel` says, so the key itself is stopped. On the document:
    // while every control is disabled the focus is not in the dialog.
    const guard = (event: KeyboardEvent) => this.isHeld && event.key === 'Escape' && event.preventDefault();
    document.addEventListener('keydown', guard, { signal });
    // A phone's back gesture is no key.
    dialog.addEventListener('close', () => (this.isHeld ? dialog.showModal() : this.remove()), { signal });
    askBeforeUnload(() => this.typed.length > 0, signal);
    document.body.append(dialog);
    dialog.showModal();
  }

  /** Nothing in the dialog can be pressed, and it does not close, until the work has ended. */
  async hold<T>(work: () => Promise<T>): Promise<T> {
    const release = holdControls(this.dialog.querySelectorAll<Control>('button, input, select, textarea'));
    this.isHeld = true;
    try {
      return await work();
    } finally {
      this.isHeld = false;
      release();
    }
  }

  private get typed(): readonly HTMLFormElement[] {
    return [...this.dialog.querySelectorAll('form')].filter(isTouched);
  }

  /** For whatever takes a form of the dialog away: asks when something was typed there. */
  async mayDiscard(): Promise<boolean> {
    const { typed } = this;
    if (typed.length === 0) return true;
    return new Promise((answer) => {
      this.stay = askToDiscard(
        this.dialog,
        () => answer(false),
        () => {
          for (const form of typed) form.reset();
          answer(true);
        },
      );
    });
  }

  close(): void {
    // Back pressed over the question means to stay.
    if (this.isHeld || this.stay()) return;
    if (this.typed.length === 0) this.remove();
    else void this.mayDiscard().then((may) => may && this.remove());
  }

  /** Also while it is held. */
  remove(): void {
    if (this.signal.aborted) return;
    this.dialog.close();
    this.dialog.remove();
    this.abort.abort();
  }
}

export type Tone = '' | 'failure';

export function writeStatus(line: HTMLElement, words: string, tone: Tone = ''): void {
  line.textContent = words;
  line.classList.toggle('cb-error', tone === 'failure');
}

/** What to do for a button, by the attribute that it carries. */
export type Buttons<Context> = Readonly<
  Record<`data-${string}`, (context: Context, value: string, button: HTMLButtonElement) => unknown>
>;

/** The answer to a click on one of the table's buttons; of several attributes the table's first decides. */
export function answerTo<Context>({ target }: Event, buttons: Buttons<Context>) {
  const button = target instanceof Element ? target.closest('button') : null;
  const found = Object.entries(buttons).find(([attribute]) => button?.hasAttribute(attribute));
  if (!button || !found) return undefined;
  const [attribute, answer] = found;
  return (context: Context) => answer(context, button.getAttribute(attribute) ?? '', button);
}
