import { sha256Of } from '../../../common/sha256';
import { openPdf } from '../../../runtime/pdf';
import type { TranscriptGuide } from '../../courses/tables';
import { attemptWithin, type Scope, wanted } from './attempt';

export const transcriptFailure = 'Chưa mở được lời bài nghe. Đóng rồi mở lại để thử.';

export async function isReviewedCompanion(
  bytes: Uint8Array<ArrayBuffer>,
  guide: TranscriptGuide,
): Promise<boolean> {
  return bytes.length === guide.documentBytes && (await sha256Of(bytes)) === guide.documentSHA;
}

/** The words of a track, cut out of its companion file. The caller has checked the bytes against the guide. */
export async function transcriptOf(
  bytes: Uint8Array<ArrayBuffer>,
  guide: TranscriptGuide,
  scope: Scope,
): Promise<string> {
  const media = globalThis.QuiloCourseMedia;
  if (!media) throw new Error(transcriptFailure);
  const reading = attemptWithin(scope);
  try {
    const words = media.isJSONTranscriptGuide(guide)
      ? media.transcriptJSON(bytes, guide, reading.still)
      : media.transcriptDocument(await openPdf(bytes, reading.signal), guide, reading.still);
    return (await wanted(reading, words)) ?? '';
  } finally {
    // Releases the PDF and its worker.
    reading.cancel();
  }
}
