/** The words of the playing track, folded away. They are read when somebody asks for them. */

import type { TranscriptGuide } from '../../courses/tables';
import { html } from '../../ui/html';
import { messageOf } from '../../ui/notice';
import { type Scope, wanted } from './attempt';
import { partsOf, sayOrHide } from './elements';
import { transcriptFailure } from './transcript-text';

/**
 * Starts hidden and stays so until a track offers a transcript. The text can take the focus, so a
 * keyboard can scroll it.
 */
export const transcriptPanel = html`<details class="fold quiet-fold player-transcript" data-part="transcript" hidden>
  <summary>Lời bài nghe · Transcript</summary>
  <small data-part="transcript-note"></small>
  <p tabindex="0" data-part="transcript-text"></p>
  <small data-part="transcript-source"></small>
</details>`;

/**
 * Serves one track at a time: `reset` clears the last one, `offer` stores how to read the next,
 * and opening the panel starts the reading.
 */
export class TranscriptFold {
  private readonly parts: ReturnType<typeof partsOf>;
  private readonly panel: HTMLDetailsElement;
  /** What the next opening reads. */
  private unread: { readonly read: () => Promise<string>; readonly scope: Scope } | undefined;

  /**
   * The player must already hold the markup of `transcriptPanel`, because a missing part throws.
   * The toggle event also comes on closing, hence the test of `open`.
   */
  constructor(player: Element, signal: AbortSignal) {
    this.parts = partsOf(player);
    this.panel = this.parts.of('transcript', HTMLDetailsElement);
    this.panel.addEventListener('toggle', () => this.panel.open && this.load(), { signal });
  }

  /**
   * Does not stop a reading under way; the scope of that reading keeps its late result off the
   * panel.
   */
  reset(): void {
    this.unread = undefined;
    this.panel.hidden = true;
    this.panel.open = false;
    this.showText('', 'message');
  }

  offer(guide: TranscriptGuide, scope: Scope, read: () => Promise<string>): void {
    sayOrHide(this.parts.block('transcript-note'), guide.playbackNote);
    sayOrHide(
      this.parts.block('transcript-source'),
      globalThis.QuiloCourseMedia?.transcriptSourceLabel(guide),
    );
    // Nothing is read yet. A panel that is already open would fire no toggle, so `reset` has to
    // close it first.
    this.unread = { read, scope };
    this.panel.hidden = false;
  }

  private async load(): Promise<void> {
    const { unread } = this;
    if (!unread?.scope.still()) return;
    // Taken away before the wait, so closing and reopening meanwhile does not read twice. After a
    // success it stays away and the words remain.
    this.unread = undefined;
    this.showText('Đang nạp lời bài nghe…', 'message');
    try {
      this.showText(await wanted(unread.scope, unread.read()), 'words');
    } catch (error) {
      // By now `unread` may belong to the next track, and putting the old one back would overwrite
      // it.
      if (!unread.scope.still()) return;
      // Put back so that the next opening tries again.
      this.unread = unread;
      this.showText(messageOf(error, transcriptFailure), 'message');
    }
  }

  /**
   * Words are marked as English and kept from translation; a message must lose both marks, since
   * the same element shows either.
   */
  private showText(text: string, kind: 'words' | 'message'): void {
    const block = this.parts.block('transcript-text');
    block.textContent = text;
    block.toggleAttribute('data-no-translate', kind === 'words');
    if (kind === 'words') block.lang = 'en';
    else block.removeAttribute('lang');
  }
}
