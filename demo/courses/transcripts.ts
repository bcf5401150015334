/** Companion files, which hold the words of recordings, and the guides that point into them. */

import { reviewMethod } from '../../src/mobile/courses/media/transcript-file';
import type { TranscriptGuide } from '../../src/mobile/courses/tables';
import { digest } from './digest';
import { type CourseFile, type Library, type Place, sessionOf } from './library';

export const attribution = 'Quilo English Centre';

/**
 * Twelve characters are enough to tell versions apart in names and ids; the full digest is what
 * guides carry for checking.
 */
export const shortDigest = (content: Buffer | string): string => digest(content).slice(0, 12);

/** What every guide says of its recording and of the file with the words. */
export function guideOf(
  place: Place,
  audio: CourseFile,
  companion: CourseFile,
  title: string,
): TranscriptGuide {
  return {
    audioId: audio.id,
    audioName: audio.name,
    audioBytes: audio.size,
    audioSHA: audio.sha256,
    ...sessionOf(place),
    documentId: companion.id,
    documentName: companion.name,
    documentBytes: companion.size,
    documentSHA: companion.sha256,
    title,
    attribution,
  };
}

/**
 * The row repeats the digest of the recording beside that of the text, so the words stay tied to
 * the exact audio they were taken from.
 */
export const rowOf = (audio: CourseFile, text: string) => ({
  audioId: audio.id,
  audioSHA: audio.sha256,
  textSHA: digest(text),
  text,
});

export const sourceOf = ({ id, sha256 }: CourseFile) => ({ sourceDocumentId: id, sourceDocumentSHA: sha256 });

export function addCompanion(
  library: Library,
  places: Place | readonly Place[],
  { slug, name }: { readonly slug: string; readonly name: string },
  content: object,
): CourseFile {
  // `content` is spread last, so a `schemaVersion` of its own would replace the 1.
  const json = JSON.stringify({ schemaVersion: 1, ...content }, null, 2);
  // The id ends in a digest of the JSON itself, so any change to the words or their origin gives
  // the companion a new id.
  return library.add(places, `transcript-${slug}-${shortDigest(json)}`, name, json);
}

interface Transcript
  extends Required<Pick<TranscriptGuide, 'title' | 'sourceKind' | 'sourceSection' | 'contentType'>> {
  readonly audio: CourseFile;
  readonly text: string;
  readonly source: CourseFile;
  /** Of a source that is a PDF. */
  readonly pages?: readonly number[];
  readonly companion: { readonly slug: string; readonly name: string };
}

/** A recording with a companion file of its own. */
export function transcribe(library: Library, place: Place, transcript: Transcript): TranscriptGuide {
  // What is left in `origin` is `sourceKind`, `sourceSection` and `contentType`, which go
  // unchanged into both the companion and the guide.
  const { audio, text, source, pages = [], companion, title, ...origin } = transcript;
  const reviewed = { ...origin, ...sourceOf(source), reviewMethod };
  // The companion has to be added first, because the guide quotes its id, size and digest.
  const file = addCompanion(library, place, companion, {
    kind: 'reviewed-source-audio-transcript',
    ...reviewed,
    sourcePages: pages,
    rows: [rowOf(audio, text)],
  });
  // `textSHA` is made from the same text as the digest in the companion's row, so the two must
  // agree.
  return {
    format: 'reviewed-json-passage',
    ...guideOf(place, audio, file, title),
    ...reviewed,
    documentPages: pages,
    textSHA: digest(text),
  };
}
