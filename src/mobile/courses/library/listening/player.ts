/** The library's own player: one set at a time, through all its tracks or one track alone. */

import { type Attempt, attemptWithin, type Scope, wanted } from '../../../lessons/parts/attempt';
import { atMostEvery, Gap, hasSource, startPlaying, unload } from '../../../lessons/parts/sound';
import { TranscriptFold } from '../../../lessons/parts/transcript-fold';
import { transcriptOf } from '../../../lessons/parts/transcript-text';
import { bytesOf } from '../../../lessons/viewer/file';
import { messageOf } from '../../../ui/notice';
import { media, shared } from '../../connection';
import type { TranscriptGuide } from '../../tables';
import type { AudioSet, AudioTrack, Lesson } from '../lesson';
import type { Library } from '../library';
import { PlayerBlock } from './player-block';
import { Tracks } from './tracks';

/** In seconds. A shorter track is a single word: it needs no time line, and is not resumed in its middle. */
const shortTrack = 5;

/** What an open workbook listens to, on the library's dialog. */
export const playerEvents = { changed: 'player-changed', trackReady: 'player-track-ready' } as const;

/**
 * Shared by the whole module, so there is one player at a time. playerFor sets it, and the
 * player's own stopMedia clears it.
 */
let current: Player | undefined;

export function currentPlayer(): Player | undefined {
  return current;
}

/** The set's player, which takes the place of another set's. */
export function playerFor(library: Library, lesson: Lesson, set: AudioSet): Player {
  if (current?.set === set) return current;
  // Must come before the new player is made. Cancelling runs the old player's stopMedia, which
  // clears current and would otherwise wipe out the new one.
  library.playing?.cancel();
  library.playing = attemptWithin(library.view);
  current = new Player(library, lesson, set, library.playing);
  return current;
}

interface Start {
  readonly continuous?: boolean;
  /** Loads the track at that second and waits for a press. */
  readonly resumeAt?: number;
}

export class Player {
  private readonly tracks: Tracks;
  private readonly transcript: TranscriptFold;
  private readonly gap = new Gap(() => this.playNext());
  private starting: Attempt | undefined;
  /**
   * A place waiting to be applied once the audio's length is known; 0 means there is none, or that
   * it has been used.
   */
  private resumeSeconds = 0;
  /**
   * Empty until the present track has been fetched. While it is empty, remember stores nothing.
   */
  private sha256 = '';
  readonly block: PlayerBlock;
  index = 0;
  continuous = true;

  constructor(
    private readonly library: Library,
    private readonly lesson: Lesson,
    readonly set: AudioSet,
    private readonly scope: Scope,
  ) {
    this.block = new PlayerBlock(library.body, set);
    this.tracks = new Tracks(lesson.programId, set.tracks, scope);
    this.transcript = new TranscriptFold(this.block.element, scope.signal);
    this.block.show(true);
    this.listenToAudio();
    scope.signal.addEventListener('abort', () => this.stopMedia());
  }

  /**
   * The order of the checks matters. Audio that failed may still have a source, so failure comes
   * first; during the gap between tracks the audio has itself ended, so the gap is asked before
   * audio.ended.
   */
  get phase(): 'unready' | 'failed' | 'playing' | 'paused' | 'ended' {
    const { audio, hasFailed } = this.block;
    if (hasFailed) return 'failed';
    if (!hasSource(audio)) return 'unready';
    if (this.gap.state !== 'none') return this.gap.state === 'running' ? 'playing' : 'paused';
    if (audio.ended) return 'ended';
    return audio.paused ? 'paused' : 'playing';
  }

  /** It goes on from one track to the next. */
  get runsOn(): boolean {
    return this.continuous && this.set.tracks.length > 1;
  }

  /**
   * Loads one track and starts it, or leaves it ready at resumeAt. An index outside the set is
   * ignored, and a later call overtakes one that is still loading.
   */
  async play(index: number, { continuous = this.continuous, resumeAt }: Start = {}): Promise<void> {
    const { block, set } = this;
    const track = set.tracks[index];
    if (!track) return;
    this.starting?.cancel();
    const starting = attemptWithin(this.scope);
    // The checksum is emptied together with the change of index, so the old track's time cannot be
    // stored under the new track. An unmapped set never runs on, whatever the caller asks.
    Object.assign(this, { starting, index, continuous: continuous && !set.unmapped, sha256: '' });
    this.gap.drop();
    unload(block.audio);
    this.transcript.reset();
    block.showLoading(track, index);
    this.label('Đang nạp…');
    try {
      const prepared = await wanted(starting, this.tracks.prepare(track, this.continuous));
      // Must be read before remember below, which overwrites the stored checksum. If the file has
      // changed since, the old second no longer fits and the track starts from 0.
      const isSameFile = this.library.savedPosition(this.lesson, track.asset.id)?.sha256 === prepared.sha256;
      this.resumeSeconds = isSameFile ? (resumeAt ?? 0) : 0;
      this.sha256 = prepared.sha256;
      this.remember(this.resumeSeconds);
      // The bytes are here: a resumed track shows its length and its place before it is played.
      Object.assign(block.audio, { preload: 'auto', src: prepared.sound });
      block.showExtras(track, prepared);
      this.offerTranscript(track, starting);
      this.label('Nghe');
      block.say(set.tracks.length === 1 ? 'Đang nghe bài.' : this.modeText);
      this.tell(playerEvents.trackReady);
      if (resumeAt !== undefined) block.say('Sẵn sàng nghe tiếp. Nhấn Nghe để bắt đầu.');
      else startPlaying(block.audio, () => block.say('Nhấn Nghe hoặc nút phát để bắt đầu.'));
    } catch (error) {
      // A later play or the closing of the player has ended this attempt, so its error must not
      // cover the newer state.
      if (!starting.still()) return;
      block.showFailure(messageOf(error));
      this.label('Chưa tải được');
    }
  }

  /** The main button, here and in an open workbook. */
  toggle(refused: () => void): void {
    const { block, gap, phase } = this;
    if (phase === 'playing') {
      // In the gap the audio is already silent, and what has to be stopped is the timer that would
      // start the next track.
      if (gap.state === 'running') gap.hold();
      block.audio.pause();
      block.say('Đã tạm dừng. Nhấn Tiếp tục để nghe tiếp.');
      this.label('Tiếp tục');
    } else if (gap.state === 'held') {
      this.playNext();
    } else if (phase === 'ended' && this.continuous) {
      // After a continuous run has ended, the button begins the set again from its first track
      // instead of repeating the last one.
      void this.play(0);
    } else {
      startPlaying(block.audio, refused);
    }
  }

  private get modeText(): string {
    return this.runsOn ? 'Tự chuyển sang đoạn tiếp theo.' : 'Đang nghe riêng đoạn đã chọn.';
  }

  /**
   * With five tracks and index 4 there is no track 5: the result is 0 if the loop box is ticked
   * and undefined if not. The box is read at each call, so a change during playback counts.
   */
  private get nextIndex(): number | undefined {
    if (this.set.tracks[this.index + 1]) return this.index + 1;
    return this.block.loops ? 0 : undefined;
  }

  private playNext(): void {
    // If the loop box is cleared during the gap after the last track, nextIndex is undefined and
    // the first track plays all the same.
    if (this.scope.still()) void this.play(this.nextIndex ?? 0);
  }

  private label(words: string): void {
    const { toggle } = this.block;
    toggle.textContent = words;
    // Depends on the audio's source, so play calls this only after it has set or removed that
    // source.
    toggle.disabled = !hasSource(this.block.audio);
    this.tell(playerEvents.changed);
  }

  private tell(event: string): void {
    this.library.dialog.dispatchEvent(new Event(event));
  }

  private listenToAudio(): void {
    const { block } = this;
    const { audio } = block;
    // Events that arrive after the source has been unloaded are ignored, and the scope's signal
    // removes the listeners when the player closes.
    const whileLoaded = (event: string, answer: () => void) =>
      audio.addEventListener(event, () => hasSource(audio) && answer(), { signal: this.scope.signal });
    whileLoaded('loadedmetadata', () => this.knowLength());
    // Until the resumed place has been applied, currentTime is still near 0 and would overwrite
    // the saved place. That is why resumeSeconds goes first, at most once in five seconds.
    whileLoaded(
      'timeupdate',
      atMostEvery(5000, () => this.remember(this.resumeSeconds || audio.currentTime)),
    );
    whileLoaded('play', () => {
      // The platform's own button may start the track again in the pause after it.
      this.gap.drop();
      this.label('Tạm dừng');
      block.say(this.modeText);
    });
    // Browsers also send a pause when a track ends. That one is left to reachEnd, which chooses
    // its own label.
    whileLoaded('pause', () => audio.ended || this.label(audio.currentTime > 0 ? 'Tiếp tục' : 'Nghe lại'));
    whileLoaded('ended', () => this.reachEnd());
    whileLoaded('error', () => {
      // A set of one track has no list to choose from.
      block.parts.block('listen-all').hidden = false;
      block.say('Không mở được âm thanh. Chọn đoạn để thử lại hoặc tải tệp gốc.', 'failure');
      // Drops the fetched copy, so that choosing the track again does not return the same bytes
      // that failed.
      if (this.track) this.tracks.forget(this.track);
      this.tell(playerEvents.changed);
    });
  }

  get track(): AudioTrack | undefined {
    return this.set.tracks[this.index];
  }

  private knowLength(): void {
    const { audio, toggle } = this.block;
    const isLong = audio.duration >= shortTrack;
    // Stays a tenth of a second before the end, or the track would finish at once. A saved 200
    // seconds in a track of 180 becomes 179.9.
    if (this.resumeSeconds && isLong) audio.currentTime = Math.min(this.resumeSeconds, audio.duration - 0.1);
    this.resumeSeconds = 0;
    audio.controls = isLong;
    // A long single track has the platform's own controls, so the extra button is needed only for
    // short tracks or for sets of several.
    toggle.hidden = isLong && this.set.tracks.length === 1;
  }

  private reachEnd(): void {
    const { block } = this;
    // Stops here when one track was chosen alone, or when no track follows and the set does not
    // loop.
    if (!this.continuous || this.nextIndex === undefined) {
      block.say('Đã nghe xong.', 'repeat');
      this.label(this.runsOn ? 'Nghe lại cả bài' : 'Nghe lại');
      return;
    }
    const seconds = media().audioGapSeconds(block.gap.value, block.audio.duration);
    block.say(seconds > 0 ? `Nghỉ ${seconds} giây rồi chuyển đoạn.` : 'Đang chuyển đoạn…', 'repeat');
    // The gap takes milliseconds, so 3 seconds become 3000. When it is over, it calls playNext.
    this.gap.run(seconds * 1000);
    if (seconds > 0) this.label('Tạm dừng');
  }

  private offerTranscript({ asset }: AudioTrack, scope: Scope): void {
    const { items, programId, sessionNo } = this.lesson;
    const guide = media().audioTranscriptGuide(asset, items, programId, sessionNo);
    // The guide is offered only for the very recording it was made from; for another version its
    // words might not match what is heard.
    if (guide?.audioSHA === this.sha256)
      this.transcript.offer(guide, scope, () => readTranscript(guide, scope));
  }

  private remember(seconds: number): void {
    const { track, sha256 } = this;
    if (track && sha256)
      this.library.remember(this.lesson, { itemId: track.asset.id, kind: 'audio', seconds, sha256 });
  }

  private stopMedia(): void {
    const { audio } = this.block;
    // Saved before unload, which loses the current time. A finished track is stored at 0 and so
    // starts from the beginning next time.
    this.remember(audio.ended ? 0 : this.resumeSeconds || audio.currentTime);
    this.gap.drop();
    unload(audio);
    this.block.show(false);
    // Cleared before the event is sent, so that listeners who ask for the current player find
    // none.
    current = undefined;
    this.tell(playerEvents.changed);
  }
}

async function readTranscript(guide: TranscriptGuide, scope: Scope): Promise<string> {
  const { blob, sha256 } = await shared().courseFile(
    guide.programId,
    guide.documentId,
    undefined,
    scope.signal,
  );
  // Checksum and size are both compared before the document is read, because the guide describes
  // one exact file. A mismatch rejects instead of giving words from a changed source.
  if (sha256 !== guide.documentSHA || blob.size !== guide.documentBytes) {
    throw new Error('Tài liệu lời bài nghe đã thay đổi; cần đối chiếu lại nguồn.');
  }
  return transcriptOf(await bytesOf(blob), guide, scope);
}
