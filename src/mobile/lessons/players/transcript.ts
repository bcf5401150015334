/** The words of the playing track. They are read when somebody asks for them, and only from the reviewed file. */

import type { ClassTranscriptGuide as Guide } from '../../courses/media';
import { html } from '../../ui/html';
import { messageOf } from '../../ui/notice';
import { type Scope, wanted } from '../parts/attempt';
import { sayOrHide } from '../parts/elements';
import { isReviewedCompanion, transcriptFailure, transcriptOf } from '../parts/transcript-text';
import { bytesOf, isCompanionText, type Read, takeFile, typeOf } from '../viewer/file';
import type { Viewer } from '../viewer/frame';
import { practicePhraseCard } from './deck';
import type { Track } from './track';

export const transcriptPanel = html`<details class="fold quiet-fold player-transcript" data-part="transcript" hidden>
  <summary>Lời bài nghe · Transcript</summary>
  <small data-part="transcript-note"></small>
  <p tabindex="0" data-part="transcript-text"></p>
  <small data-part="transcript-source"></small>
</details>`;

export class TranscriptPanel {
  private readonly panel: HTMLDetailsElement;
  /** What the next opening of the panel reads. */
  private unread: { readonly guide: Guide; readonly scope: Scope } | undefined;

  constructor(
    private readonly viewer: Viewer,
    private readonly read: Read,
  ) {
    this.panel = viewer.parts.of('transcript', HTMLDetailsElement);
    viewer.on(this.panel, 'toggle', () => this.panel.open && this.load());
  }

  reset(): void {
    this.unread = undefined;
    this.panel.hidden = true;
    this.panel.open = false;
    this.showText('', 'message');
  }

  /** `digest` is that of the bytes which play: the transcript of other bytes is not offered. */
  offer({ transcriptGuide: guide }: Track, digest: string, scope: Scope): void {
    const media = globalThis.QuiloCourseMedia;
    if (!media || guide?.audioSHA !== digest) return;
    const { parts } = this.viewer;
    sayOrHide(parts.block('transcript-note'), guide.playbackNote);
    sayOrHide(parts.block('transcript-source'), media.transcriptSourceLabel(guide));
    this.unread = { guide, scope };
    if (isPhrase(guide)) void this.load();
    else this.panel.hidden = false;
  }

  private async load(): Promise<void> {
    const { unread, viewer } = this;
    if (!unread) return;
    const { guide, scope } = unread;
    this.unread = undefined;
    this.showText('Đang nạp lời bài nghe…', 'message');
    try {
      const words = await readTranscript(guide, this.read, scope);
      if (isPhrase(guide)) practicePhraseCard(viewer.dialog, words, guide);
      this.showText(words, 'words');
    } catch (error) {
      if (!scope.still()) return;
      const message = messageOf(error, transcriptFailure);
      this.unread = unread;
      this.showText(message, 'message');
      if (isPhrase(guide)) viewer.say(message, 'failure');
    }
  }

  private showText(text: string, kind: 'words' | 'message'): void {
    const block = this.viewer.parts.block('transcript-text');
    block.textContent = text;
    block.toggleAttribute('data-no-translate', kind === 'words');
    if (kind === 'words') block.lang = 'en';
    else block.removeAttribute('lang');
  }
}

function isJson(guide: Guide): boolean {
  return globalThis.QuiloCourseMedia?.isJSONTranscriptGuide(guide) === true;
}

function isPhrase(guide: Guide): boolean {
  return guide.contentType === 'practice-phrase' && isJson(guide);
}

async function readTranscript(guide: Guide, read: Read, scope: Scope): Promise<string> {
  const { blob } = await takeFile(read, guide.materialId, scope, {
    accepts: (file) => (isJson(guide) ? isCompanionText(file) : typeOf(file) === 'application/pdf'),
    unfit: 'Chưa có tài liệu lời bài nghe được phép xem.',
    unreadable: 'Chưa đọc được lời bài nghe.',
  });
  const bytes = await bytesOf(blob);
  if (!(await wanted(scope, isReviewedCompanion(bytes, guide)))) {
    throw new Error('Lời bài nghe đã thay đổi; cần đối chiếu lại nguồn.');
  }
  return transcriptOf(bytes, guide, scope);
}
