/** A practice phrase and a reviewed series of words are played as the learners hear them, by the material viewer. */

import { onlyOne } from '../../../common/lists';
import type { LibraryItem } from '../../../provider/shared-demo/protocol';
import { loadScript, viewerWith } from '../../lessons/load-script';
import type { Track as Row } from '../../lessons/players/track';
import { media } from '../connection';
import { isVerified } from '../media/items';
import { type AudioSet, itemOf, type Lesson } from './lesson';
import type { Library } from './library';
import { phraseReader, type Word, wordReader } from './reading/row-readers';

/**
 * The item's id serves as both row id and source id. The storage path is built from programme and
 * item: programme P14 and item a give "course:P14:a".
 */
function rowOf({ programId, sessionNo }: Lesson, { id, bytes }: LibraryItem, title: string): Row {
  const classId = `course:${programId}`;
  return { id, title, fileSize: bytes, sourceId: id, classId, sessionNo, storagePath: `${classId}:${id}` };
}

/** The viewer's player ends with the library. */
function makeWay(library: Library, viewer: QuiloMaterialViewer): void {
  // What the library is playing stops first, so that it does not sound together with the viewer.
  library.playing?.cancel();
  library.signal.addEventListener('abort', viewer.close);
}

/** False for a track that is no practice phrase. */
export async function playPhrase(
  library: Library,
  lesson: Lesson,
  set: AudioSet,
  index: number,
): Promise<boolean> {
  const { view } = library;
  const asset = set.tracks[index]?.asset;
  const guide =
    asset && media().audioTranscriptGuide(asset, lesson.items, lesson.programId, lesson.sessionNo);
  // A guide without practice rounds leaves this falsy, and so does a document that is not among
  // the lesson's items; the next check then returns false before any viewer is loaded.
  const text = guide?.practiceRounds && itemOf(lesson, guide.documentId);
  if (!asset || !guide || !text) return false;
  const viewer = await viewerWith('openPlaylist');
  // Loading the viewer takes time, and the user may have moved on. This check has to come before
  // makeWay, which would otherwise cancel playback that belongs to the new view.
  if (!view.still()) return false;
  makeWay(library, viewer);
  const transcriptGuide = { ...guide, materialId: guide.documentId };
  const row = { ...rowOf(lesson, asset, guide.title), expectedSHA: guide.audioSHA, transcriptGuide };
  // The reader gets the audio and its text together, each with the digest that the guide states
  // for it.
  const read = phraseReader(lesson.programId, view, [
    { item: asset, sha256: guide.audioSHA },
    { item: text, sha256: guide.documentSHA },
  ]);
  return viewer.openPlaylist([row], read, { title: guide.title, gap: '2' });
}

/** False unless the set is exactly the session's reviewed words. */
export async function playContinuousWords(library: Library, lesson: Lesson, set: AudioSet): Promise<boolean> {
  const { view } = library;
  // The typeof test does not throw where the browser lacks the global. A set of fewer than two
  // tracks is turned down as well.
  if (set.tracks.length < 2 || typeof OfflineAudioContext !== 'function') return false;
  // A failed load is swallowed on purpose: the guide then stays undefined, and the function
  // answers false below instead of throwing.
  if (!globalThis.QuiloMaterialLessons?.vocabularyGuide) await loadScript('material-lessons').catch(() => {});
  const guide = globalThis.QuiloMaterialLessons?.vocabularyGuide(lesson.programId, lesson.sessionNo);
  const words = (guide?.tracks ?? []).flatMap(
    ({ sourceId, fileName, fileSize, label, ipa, sha256 }): Word[] => {
      // Id, name and size must all agree with the guide, so a file replaced under the same id with
      // another size does not count as the reviewed word.
      const isIt = (item: LibraryItem) =>
        item.id === sourceId && item.name === fileName && item.bytes === fileSize && isVerified(item);
      // A guide entry without a matching track adds nothing to words, which makes the list shorter
      // than the guide and fails the count below.
      const track = onlyOne(set.tracks.filter(({ asset }) => isIt(asset)));
      return track ? [{ item: track.asset, image: track.image, label, ipa, sha256 }] : [];
    },
  );
  const [first] = words;
  // Both counts are needed. Nine matches for a guide of ten mean a missing word; ten matches in a
  // set of eleven tracks mean one that was not reviewed.
  if (!guide || !first || words.length !== guide.tracks.length || words.length !== set.tracks.length)
    return false;
  const viewer = await viewerWith('openContinuous');
  if (!view.still()) return false;
  makeWay(library, viewer);
  // The place is remembered as the first word at second 0, before the viewer opens.
  library.remember(lesson, { itemId: first.item.id, kind: 'audio', seconds: 0, sha256: first.sha256 });
  const rows = words.map(({ item, label, ipa }) => ({
    ...rowOf(lesson, item, label),
    ipa,
    vocabulary: true,
  }));
  const read = wordReader(lesson.programId, view, words);
  const { title } = guide;
  return viewer.openContinuous(rows, read, {
    title,
    // The fallback reuses the same rows and reader, so the words keep their order and labels in
    // the ordinary playlist.
    fallback: () => viewer.openPlaylist(rows, read, { title, gap: '2' }),
  });
}
