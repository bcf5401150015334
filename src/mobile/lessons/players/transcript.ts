/** The words of a class's track, read only from the reviewed file. */

import type { ClassTranscriptGuide as Guide } from '../../courses/media';
import { messageOf } from '../../ui/notice';
import { type Scope, wanted } from '../parts/attempt';
import { TranscriptFold } from '../parts/transcript-fold';
import { isReviewedCompanion, transcriptFailure, transcriptOf } from '../parts/transcript-text';
import { bytesOf, isCompanionText, type Read, takeFile, typeOf } from '../viewer/file';
import type { Viewer } from '../viewer/frame';
import { practicePhraseCard } from './deck';
import type { Track } from './track';

/**
 * Offers the words of the playing track in one of two ways. A practice phrase is read at once and
 * put on the card; the words of other tracks go to the fold as a function that reads them when
 * called. Both ways end in readTranscript, so the same checks apply whichever one is taken.
 */
export class TranscriptPanel {
  private readonly fold: TranscriptFold;

  constructor(
    private readonly viewer: Viewer,
    private readonly read: Read,
  ) {
    this.fold = new TranscriptFold(viewer.dialog, viewer.signal);
  }

  reset(): void {
    this.fold.reset();
  }

  /** `digest` is that of the bytes which play: the transcript of other bytes is not offered. */
  offer({ transcriptGuide: guide }: Track, digest: string, scope: Scope): void {
    // A track without a guide ends here too, because undefined never equals a digest; below this
    // line the guide is known to exist.
    if (!globalThis.QuiloCourseMedia || guide?.audioSHA !== digest) return;
    // The promise can be left alone because showPhrase catches its own failures.
    if (isPhrase(guide)) void this.showPhrase(guide, scope);
    else this.fold.offer(guide, scope, () => readTranscript(guide, this.read, scope));
  }

  /** A phrase is short enough to stand on the card. */
  private async showPhrase(guide: Guide, scope: Scope): Promise<void> {
    try {
      practicePhraseCard(this.viewer.dialog, await readTranscript(guide, this.read, scope), guide);
    } catch (error) {
      // A failure that arrives after the scope has ended is dropped, so it can't overwrite the
      // message of a later track.
      if (scope.still()) this.viewer.say(messageOf(error, transcriptFailure), 'failure');
    }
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
    // The guide decides the format: a JSON guide takes companion text, while any other guide takes
    // a PDF and nothing else.
    accepts: (file) => (isJson(guide) ? isCompanionText(file) : typeOf(file) === 'application/pdf'),
    unfit: 'Chưa có tài liệu lời bài nghe được phép xem.',
    unreadable: 'Chưa đọc được lời bài nghe.',
  });
  const bytes = await bytesOf(blob);
  // The check covers the downloaded bytes themselves and comes before transcriptOf reads them, so
  // words that differ from the reviewed ones are not shown.
  if (!(await wanted(scope, isReviewedCompanion(bytes, guide)))) {
    throw new Error('Lời bài nghe đã thay đổi; cần đối chiếu lại nguồn.');
  }
  return transcriptOf(bytes, guide, scope);
}
