/** The one dialog in which files and players show. Whatever runs in it ends when it closes. */

import { type Html, html, type Part } from '../../ui/html';
import type { Scope } from '../parts/attempt';
import { fill, partsOf } from '../parts/elements';
import { OwnedUrls, unload } from '../parts/sound';
import { ownerIdentity } from './memory';

interface Look {
  /** The dialog's accessible name. */
  readonly label: string;
  readonly heading: Html | string;
  readonly kind: 'opening' | 'file' | 'reader' | 'player';
  readonly closeLabel?: string;
  readonly body: Part;
}

let current: Viewer | undefined;

export function currentViewer(): Viewer | undefined {
  return current;
}

export function close(): void {
  current?.close();
}

/** Takes the place of any open viewer. `signedOut` is the failure for somebody who is not signed in. */
export function showViewer(look: Look, signedOut: string, trigger?: Element | null): Viewer {
  const { materials } = current?.dialog.dataset ?? {};
  close();
  const owner = ownerIdentity();
  if (!owner) throw new Error(signedOut);
  // After the close, which has given the focus back to the button that opened the viewer before.
  current = new Viewer(look, owner, trigger ?? document.activeElement);
  // A player that opens itself anew, such as with another pause, plays the same ones.
  if (materials) current.dialog.dataset.materials = materials;
  return current;
}

export class Viewer implements Scope {
  private readonly abort = new AbortController();
  private lastFocused: HTMLElement | undefined;
  readonly signal = this.abort.signal;
  readonly dialog = document.createElement('dialog');
  readonly parts = partsOf(this.dialog);
  readonly audioUrls = new OwnedUrls();
  readonly imageUrls = new OwnedUrls();
  /** A file is being read or prepared. The shell leaves such a viewer open when only the records change. */
  pendingFile = false;
  fileKey: string | undefined;
  saveProgress: (() => void) | undefined;

  constructor(
    look: Look,
    readonly owner: string,
    readonly trigger: Element | null,
  ) {
    const { dialog } = this;
    dialog.className = `course-library-dialog material-viewer-dialog viewer-${look.kind}`;
    dialog.setAttribute('aria-label', look.label);
    fill(dialog, frameOf(look));
    this.parts.button('close').addEventListener('click', () => this.close());
    // Escape may close a modal dialog without a `cancel`, so both count.
    for (const event of ['cancel', 'close']) dialog.addEventListener(event, () => this.close());
    dialog.addEventListener('focusin', ({ target }) => {
      if (target instanceof HTMLElement && target !== dialog) this.lastFocused = target;
    });
    document.body.append(dialog);
    dialog.showModal();
  }

  readonly still = (): boolean => !this.signal.aborted && this.owner === ownerIdentity();

  /** Listens for as long as the viewer is wanted. One that belongs to somebody else by now closes instead. */
  on(target: EventTarget, event: string, answer: () => unknown): void {
    target.addEventListener(event, () => (this.still() ? answer() : this.close()));
  }

  /** A screen reader speaks every change of the status line, so the same words are not written twice. */
  say(words: string, tone: '' | 'repeat' | 'failure' = ''): void {
    const status = this.parts.block('status');
    if (status.dataset.said !== words) status.textContent = words;
    Object.assign(status.dataset, { said: words, tone });
  }

  get said(): string {
    return this.parts.block('status').dataset.said ?? '';
  }

  /** A control loses the focus while it is disabled for a load. It gets it back, or `otherwise` does. */
  refocus(otherwise: HTMLElement): void {
    const last = this.lastFocused;
    const isUsable = last?.isConnected && !last.matches(':disabled') && !last.closest('[hidden]');
    const target = isUsable ? last : otherwise;
    if (target !== document.activeElement) target.focus({ preventScroll: true });
  }

  close(): void {
    if (this.signal.aborted) return;
    this.saveProgress?.();
    current = undefined;
    this.abort.abort();
    for (const media of this.dialog.querySelectorAll<HTMLMediaElement>('audio, video')) unload(media);
    this.audioUrls.revokeAll();
    this.imageUrls.revokeAll();
    this.dialog.close();
    this.dialog.remove();
    if (this.trigger instanceof HTMLElement && this.trigger.isConnected) this.trigger.focus();
  }
}

function frameOf({ heading, closeLabel = 'Đóng', body }: Look): Html {
  return html`<div class="viewer-head">
      <h2>${heading}</h2>
      <button type="button" class="btn quiet" data-part="close">${closeLabel}</button>
    </div>
    <div class="viewer-body" data-part="body">${body}</div>`;
}

export function statusLine(words: string): Html {
  return html`<p class="viewer-status" role="status" aria-live="polite" data-part="status">${words}</p>`;
}
