/**
 * A letter typed in a dialog redraws the dialog alone, so that it costs the same over a full timetable as over an empty
 * page. The screen under the dialog follows when the typing pauses, or with any other render before that.
 */
import type { Portal } from '../../portal';

interface Fields {
  _letter: Event | undefined;
  _typingPause: ReturnType<typeof setTimeout> | undefined;
}

export const fields: Fields = { _letter: undefined, _typingPause: undefined };

const PAUSE_MS = 400;

export const methods = {
  /** The runtime draws what a field's handler has changed while the letter's event is still on its way. */
  isTypingInDialog(this: Portal): boolean {
    return Boolean(this._letter?.currentTarget) && this.state.modal !== '';
  },
};

export function mounted(page: Portal): () => void {
  const onInput = (event: Event) => {
    if (event instanceof InputEvent && page.state.modal) page._letter = event;
  };
  addEventListener('input', onInput, true);
  return () => removeEventListener('input', onInput, true);
}

export function updated(page: Portal): void {
  clearTimeout(page._typingPause);
  if (page.isTypingInDialog()) page._typingPause = setTimeout(() => page.forceUpdate(), PAUSE_MS);
}
