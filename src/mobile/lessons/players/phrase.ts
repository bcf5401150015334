/** Phrase practice: one reviewed recording, cut into turns with a pause after each for saying it back. */

import { sha256Of } from '../../../common/sha256';
import type { ClassTranscriptGuide as Guide } from '../../courses/media';
import { messageOf } from '../../ui/notice';
import { type Scope, wanted } from '../parts/attempt';
import { transcriptOf } from '../parts/transcript-text';
import {
  bytesOf,
  type Demand,
  isAudio,
  isCompanionText,
  type Read,
  revalidateAll,
  takeFile,
} from '../viewer/file';
import { createAudioStore, deviceStorage, fixedGap } from '../viewer/memory';
import { ChapterPlayer } from './chapters';
import { Deck, practicePhraseCard, wordCard } from './deck';
import type { PlayOptions, Track } from './track';
import { canDecode, decode, encodeShortAudio, hasTurns, longestTurn, practiceBuffers } from './wav';

const preparing = 'Đang chuẩn bị câu luyện…';
const retry = 'Thử lại câu luyện';

/**
 * Throws before a dialog opens when the guide is not fit for practice. Later failures are shown in
 * the deck with a retry, so the promise still resolves to true.
 */
export async function openPhrasePractice(track: Track, read: Read, options: PlayOptions = {}): Promise<true> {
  const guide = reviewedGuideOf(track);
  const turns = guide.practiceRounds ?? [];
  const deck = new Deck({
    label: options.title || 'Luyện phát âm',
    heading: 'Luyện phát âm',
    status: preparing,
    listen: 'Đang chuẩn bị…',
    previous: 'Lượt trước',
    next: 'Lượt sau',
    repeat: 'Nghe lại lượt',
    gapLabel: 'Khoảng nghỉ giữa các lượt',
    gaps: [2, 4, 0],
  });
  const { viewer, gap } = deck;
  const store = createAudioStore(deviceStorage(), viewer.owner);
  // The stored choice may be 'auto', which this player does not offer; it starts with 2 seconds
  // then.
  gap.value = fixedGap(store.getGap()) ?? '2';

  const player = new ChapterPlayer(deck, {
    show: () => {},
    // The first of three turns labelled 'Chậm' reads 'Lượt 1 / 3 · Chậm'; without a label only the
    // count is shown.
    hearing: (index) =>
      [`Lượt ${index + 1} / ${turns.length}`, turns[index]?.label].filter(Boolean).join(' · '),
    repeating: () => `Nhắc lại câu luyện · nghỉ ${gap.value} giây`,
    endedAlone: () => ['Nghe lại lượt', 'Đã nghe hết lượt này.'],
    endedAll: () => ['Nghe lại từ đầu', 'Đã nghe hết các lượt. Bạn có thể nghe lại.'],
    prepare,
    playbackFailed: () => deck.showFailure('Chưa phát được câu luyện. Chọn Thử lại.', retry),
  });

  // Runs at opening, when the pause is changed and when the main button is pressed after a
  // failure. Each run reads and checks both files again, because nothing is kept from the last
  // one.
  async function prepare(): Promise<void> {
    // Works as a lock against a second run. Both player.start and deck.showFailure release it.
    if (viewer.pendingFile) return;
    viewer.pendingFile = true;
    player.clear();
    // gap.value is read only after the files have arrived, so it must not change in between.
    gap.disabled = true;
    viewer.say(preparing);
    try {
      const { recording, phrase } = await readPhrase(track, guide, read, viewer);
      // Decoding takes a while, and wanted ties the wait to the viewer.
      const clips = practiceBuffers(await wanted(viewer, decode(recording)), turns);
      // The pause is built into the compiled audio, which is why another choice needs a new file
      // and not just a new timer.
      const compiled = encodeShortAudio(clips, Number(gap.value), longestTurn);
      // Comes before start because it throws when the phrase or a transcription does not fit;
      // nothing has begun to play then.
      practicePhraseCard(viewer.dialog, phrase, guide);
      gap.disabled = false;
      player.start(compiled, clips, 'Nghe các lượt');
    } catch (error) {
      // After the dialog has closed there is nobody to show the failure to.
      if (!viewer.still()) return;
      // Takes away a card left by an earlier run that succeeded.
      wordCard(viewer.dialog, undefined);
      gap.disabled = false;
      deck.showFailure(messageOf(error, 'Chưa chuẩn bị được câu luyện.'), retry);
    }
  }

  viewer.on(gap, 'change', () => {
    store.saveGap(gap.value);
    return prepare();
  });
  await prepare();
  return true;
}

/**
 * All conditions must hold together: the browser can decode, the guide is a reviewed practice
 * phrase, its turns are usable, and the track and the guide name the same recording.
 */
function reviewedGuideOf({ transcriptGuide: guide, expectedSHA }: Track): Guide {
  const isPhrase = guide?.contentType === 'practice-phrase' && guide.format === 'reviewed-json-passage';
  if (!canDecode() || !isPhrase || !hasTurns(guide.practiceRounds) || expectedSHA !== guide.audioSHA) {
    throw new Error('Bài luyện chưa có đủ nguồn và lượt đọc được đối chiếu.');
  }
  return guide;
}

/** Nothing is decoded or shown before both files have proved to be the reviewed ones, and still allowed. */
async function readPhrase(track: Track, guide: Guide, read: Read, scope: Scope) {
  // Compares the digest of the bytes actually received, so a file that was replaced under the same
  // id is refused.
  async function verified(id: string, accepts: Demand['accepts'], digest: string) {
    const file = await takeFile(read, id, scope, {
      accepts,
      unfit: 'Chưa có tệp luyện được phép xem.',
      unreadable: 'Chưa đọc được câu luyện.',
    });
    const bytes = await bytesOf(file.blob);
    if ((await wanted(scope, sha256Of(bytes))) !== digest) {
      throw new Error('Nguồn câu luyện đã thay đổi; cần đối chiếu lại.');
    }
    return { ...file, bytes };
  }
  // The text is not requested until the recording has passed its digest and size checks.
  const sound = await verified(track.id, isAudio, guide.audioSHA);
  if (sound.bytes.length !== guide.audioBytes) throw new Error('Kích thước bài luyện không khớp nguồn.');
  const companion = await verified(guide.materialId, isCompanionText, guide.documentSHA);
  const phrase = await transcriptOf(companion.bytes, guide, scope);
  // Time has passed since each file was read, so the rights to both are checked once more just
  // before anything is handed out.
  await revalidateAll([sound, companion], scope);
  return { recording: sound.blob, phrase };
}
