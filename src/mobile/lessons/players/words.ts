/** The word player: a whole series in one file, with a pause after every word for saying it back. */

import { sha256Of } from '../../../common/sha256';
import { html } from '../../ui/html';
import { messageOf } from '../../ui/notice';
import { attemptWithin, type Scope, wanted } from '../parts/attempt';
import { atMostEvery } from '../parts/sound';
import { type Demand, isAudio, type Read, revalidateAll, type Taken, takeFile } from '../viewer/file';
import { currentViewer } from '../viewer/frame';
import { createAudioStore, deviceStorage, fixedGap } from '../viewer/memory';
import { ChapterPlayer } from './chapters';
import { Deck, wordCard } from './deck';
import { openPlaylist } from './playlist';
import { type PlayOptions, setKeyOf, type Track, titleOf } from './track';
import { type Clip, type Compiled, canDecode, compileShortAudio, decode } from './wav';

interface WordOptions extends PlayOptions {
  readonly startIndex?: number;
  /** Opens another player, for "Nghe từng đoạn". */
  readonly fallback?: () => unknown;
}

const preparing = 'Đang chuẩn bị cả bộ nghe…';
/**
 * Set lower, the wait grows; set higher, more downloads and decodings are in memory together.
 */
const downloadsAtOnce = 3;

/**
 * The revalidate method is demanded up front because download calls for a second check once all
 * files are in.
 */
const verifiedSound: Demand = {
  accepts: (file) => isAudio(file) && typeof file.revalidate === 'function',
  unfit: 'Chưa có tệp nghe được xác minh.',
  unreadable: 'Chưa đọc đủ bộ nghe.',
};

/** A series that is too large to hold in memory goes to the playlist player. */
export async function openContinuous(
  words: readonly Track[],
  read: Read,
  options: WordOptions = {},
): Promise<true> {
  if (!isShortSeries(words) || !canDecode()) {
    return openPlaylist(words, read, { ...options, gap: options.gap ?? '2' });
  }
  // This resolves to true even when the preparation fails: prepare catches the error and shows it
  // in the dialog with a way to retry.
  await new WordPlayer(words, read, options).prepare();
  return true;
}

function isShortSeries(words: readonly Track[]): boolean {
  if (!Array.isArray(words) || words.length < 2 || words.length > 32) return false;
  // An unknown size counts as 0 and fails the check below, so one track without a size sends the
  // whole series to the playlist. Sixteen files of 128 KB reach the total of 2 MB exactly.
  const sizes = words.map(({ fileSize }) => (typeof fileSize === 'number' ? fileSize : 0));
  const total = sizes.reduce((sum, size) => sum + size);
  return sizes.every((size) => size > 0 && size <= 128 * 1024) && total <= 2 * 1024 * 1024;
}

/**
 * Shows the words at once, then fetches, decodes and joins them in prepare, and hands the result
 * to the ChapterPlayer. The constructor downloads nothing, so prepare must follow it; the
 * ChapterPlayer is given the same method to call. An instance keeps to one pause: a change of the
 * gap opens a new one.
 */
class WordPlayer {
  private readonly deck: Deck;
  private readonly player: ChapterPlayer;
  private readonly store: ReturnType<typeof createAudioStore>;
  private readonly picture: HTMLImageElement;
  private readonly oneByOne: HTMLButtonElement;
  /**
   * Keyed by the word's index. Words without an image have no entry, and the addresses belong to
   * the viewer, which revokes them.
   */
  private readonly pictures = new Map<number, string>();
  /**
   * Empty until the file is compiled; remember saves nothing before that.
   */
  private set = '';
  /** The digest of the compiled file: with another pause, a remembered second would be another word's. */
  private source = '';

  constructor(
    private readonly words: readonly Track[],
    private readonly read: Read,
    options: WordOptions,
  ) {
    const deck = wordDeck(words, options);
    const { viewer, audio, gap } = deck;
    const title = (index: number) => titleOf(words[index]);
    this.deck = deck;
    this.store = createAudioStore(deviceStorage(), viewer.owner);
    this.picture = viewer.parts.of('picture', HTMLImageElement);
    this.oneByOne = viewer.parts.button('one-by-one');
    this.player = new ChapterPlayer(deck, {
      show: (index) => this.showWord(index),
      hearing: (index) => `Từ ${index + 1} / ${words.length} · ${title(index)}`,
      repeating: (index) => `Nhắc lại: ${title(index)} · nghỉ ${gap.value} giây`,
      endedAlone: (index) => ['Nghe lại từ', `Nhắc lại: ${title(index)}`],
      endedAll: () => [
        'Nghe lại cả bộ',
        `Đã nghe hết ${words.length} từ. Bạn có thể nghe lại cả bộ hoặc chọn từng từ.`,
      ],
      prepare: () => this.prepare(),
      playbackFailed: () => this.showFailure('Chưa phát được bộ nghe. Thử lại hoặc nghe từng đoạn.'),
    });
    // Brings any start into the list: in ten words 40 becomes 9, −3 becomes 0, and NaN falls back
    // to 0. It has to come before showWord, which reads the index.
    this.player.index = Math.max(0, Math.min(words.length - 1, Math.trunc(options.startIndex ?? 0) || 0));
    gap.value = fixedGap(options.gap) ?? '2';
    this.showWord(this.player.index);

    const remember = () => this.remember();
    // The position is saved every two seconds at most while playing, and also on a pause, at the
    // end and whenever the viewer asks.
    viewer.saveProgress = remember;
    viewer.on(audio, 'timeupdate', atMostEvery(2000, remember));
    for (const event of ['pause', 'ended']) viewer.on(audio, event, remember);
    viewer.on(gap, 'change', () => {
      // openContinuous runs at once as far as its first await, so the new deck is already built
      // when the focus moves. The index goes along, so the learner stays at the same word.
      void openContinuous(words, read, { ...options, gap: gap.value, startIndex: this.player.index });
      // The next arrow key is meant for the same choice, in the new dialog.
      currentViewer()?.parts.block('gap').focus();
    });
    viewer.on(this.oneByOne, 'click', () => {
      // This dialog closes first, so that two players are never open together.
      viewer.close();
      return options.fallback
        ? options.fallback()
        : openPlaylist(words, read, { ...options, gap: gap.value });
    });
  }

  async prepare(): Promise<void> {
    const { viewer, gap } = this.deck;
    // A second call while a file is pending does nothing; otherwise two batches would write to the
    // same pictures and status.
    if (viewer.pendingFile) return;
    viewer.pendingFile = true;
    // The old sound and pictures go before the new batch, since a retry downloads every word
    // again.
    this.player.clear();
    this.dropPictures();
    this.oneByOne.hidden = true;
    viewer.say(preparing);
    const batch = attemptWithin(viewer);
    try {
      const clips = await this.download(batch);
      const compiled = compileShortAudio(clips, Number(gap.value));
      const seconds = await this.rememberedSecond(compiled, batch);
      this.player.start(compiled, clips, 'Nghe cả bộ', seconds);
    } catch (error) {
      // The first failure stops the other downloads.
      batch.cancel();
      // A closed dialog is left alone: there is nobody to tell, and the cancelled downloads end up
      // here as well.
      if (!viewer.still()) return;
      // Pictures from a batch that broke off halfway are released, so the next attempt starts
      // without leftovers.
      this.dropPictures();
      this.showFailure(messageOf(error, 'Chưa chuẩn bị được bộ nghe. Thử lại hoặc nghe từng đoạn.'));
    }
  }

  private async download(batch: Scope): Promise<Clip[]> {
    const { viewer } = this.deck;
    const files: Taken[] = [];
    const clips: Clip[] = [];
    // The three workers share this one iterator, so each word is taken once and a worker that
    // finishes early goes on to the next free one.
    const waiting = this.words.entries();
    const work = async () => {
      for (const [index, { id }] of waiting) {
        const keepImage = (href: string) => this.pictures.set(index, viewer.imageUrls.adopt(href));
        const file = await takeFile(this.read, id, batch, verifiedSound, keepImage);
        // Stored by index, because downloads finish in any order: if the third word comes first it
        // still lands in clips[2], and the file keeps the order of the series.
        clips[index] = await wanted(batch, decode(file.blob));
        files.push(file);
        viewer.say(`Đang chuẩn bị ${files.length} / ${this.words.length} từ…`);
      }
    };
    await Promise.all(Array.from({ length: downloadsAtOnce }, work));
    // A file accepted early may have changed by the time the last one is in, so all are checked
    // again before a clip is used.
    await revalidateAll(files, batch);
    return clips;
  }

  private async rememberedSecond({ bytes, duration }: Compiled, batch: Scope): Promise<number | undefined> {
    // Both keys are set before the player starts, because remember writes under them from the
    // first event on.
    [this.set, this.source] = await wanted(
      batch,
      Promise.all([setKeyOf(this.words, 'continuous'), sha256Of(bytes)]),
    );
    // A position counts only for identical bytes. One in the last quarter second would end at
    // once, so playing then starts from the beginning.
    const position = this.store.get(this.set, this.words);
    if (position?.source === this.source)
      return position.seconds < duration - 0.25 ? position.seconds : undefined;
    // The position was saved for other bytes, for instance with another pause, and its second no
    // longer points at the same word.
    if (position) this.store.remove(this.set);
    return undefined;
  }

  private remember(): void {
    const { audio } = this.deck;
    const { index, isPlayingAll } = this.player;
    // A word played alone must not overwrite the place reached in the whole series.
    if (!isPlayingAll || !this.source) return;
    // A series heard to its end is forgotten, so the next opening starts at the first word.
    if (audio.ended) this.store.remove(this.set);
    else this.store.save(this.set, index, this.words[index]?.id ?? '', this.source, audio.currentTime);
  }

  private showWord(index: number): void {
    const href = this.pictures.get(index);
    wordCard(this.deck.viewer.dialog, this.words[index]);
    // The image element is shared by all words; hiding it keeps the previous word's picture from
    // standing beside a word that has none.
    this.picture.hidden = !href;
    if (href) Object.assign(this.picture, { src: href, alt: titleOf(this.words[index]) });
  }

  private dropPictures(): void {
    this.picture.hidden = true;
    this.pictures.clear();
    // Revoked last, when the image is hidden and the map is empty, so showWord can't pick up a
    // dead address.
    this.deck.viewer.imageUrls.revokeAll();
  }

  private showFailure(message: string): void {
    this.oneByOne.hidden = false;
    this.deck.showFailure(message, 'Thử lại cả bộ');
  }
}

/**
 * The picture and the one-by-one button are added here because the WordPlayer constructor looks
 * both up by their data-part. The gaps offered are the three that encodeShortAudio accepts, in
 * another order.
 */
function wordDeck(words: readonly Track[], { title }: WordOptions): Deck {
  return new Deck({
    label: title || 'Luyện từ',
    status: preparing,
    listen: 'Đang chuẩn bị…',
    previous: 'Từ trước',
    next: 'Từ sau',
    repeat: 'Nghe lại từ',
    gapLabel: 'Khoảng nghỉ giữa các từ',
    gaps: [2, 4, 0],
    list: { summary: `Chọn từ (${words.length})`, label: 'Danh sách từ', tracks: words },
    aboveStatus: html`<img class="player-picture" alt="" data-part="picture" hidden>`,
    moreButtons: html`<button type="button" class="btn line" data-part="one-by-one" hidden>Nghe từng đoạn</button>`,
  });
}
