import type { PhoneRuntime } from '../../runtime/phone';
import { unsaved } from '../../runtime/unsaved';
import { emptyModel, type Model } from '../model';

/** What the parts of the shell share for the life of the page. */
export interface Shell {
  readonly app: HTMLElement;
  readonly runtime: PhoneRuntime;
  /** The records of the latest finished paint. */
  model: Model;
  /** When the latest paint began. */
  paintedAt: number;
  /** Rises with every paint: what an earlier one still brings is dropped. */
  generation: number;
  /** The latest paint that a change of state has started. */
  renderPromise: Promise<void>;
  /** Answers the question about a draft that the user stays; false when nobody was asked. */
  stay: () => boolean;
  /** Rises with every opening and closing of an inline editor: a late editor is dropped. */
  inlineRequest: number;
}

export function newShell(app: HTMLElement, runtime: PhoneRuntime): Shell {
  return {
    app,
    runtime,
    model: emptyModel,
    paintedAt: 0,
    generation: 0,
    renderPromise: Promise.resolve(),
    stay: () => false,
    inlineRequest: 0,
  };
}

/** Throws while something is being saved or a form holds a draft. */
export function refuseWhileEditing(runtime: PhoneRuntime): void {
  if (runtime.isBusy()) throw new Error('Đang lưu. Vui lòng chờ.');
  refuseDraft(runtime);
}

export function refuseDraft(runtime: PhoneRuntime): void {
  if (runtime.hasUnsavedChanges()) throw unsaved();
}
