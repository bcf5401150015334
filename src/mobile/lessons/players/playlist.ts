/** The playlist player: track after track with a pause between, or one chosen track at a time. */

import { messageOf } from '../../ui/notice';
import { type Attempt, attemptWithin } from '../parts/attempt';
import { setDisabled } from '../parts/elements';
import { atMostEvery, Gap, hasSource, startPlaying, unload } from '../parts/sound';
import type { Read } from '../viewer/file';
import { createAudioStore, deviceStorage, fixedGap, type Position } from '../viewer/memory';
import { Deck, wordCard } from './deck';
import { openPhrasePractice } from './phrase';
import {
  gapSeconds,
  hintText,
  openingText,
  playlistLook,
  playlistTexts,
  positionText,
  shortTrack,
} from './playlist-texts';
import { type PlayOptions, setKeyOf, type Track, titleOf } from './track';
import { TrackSource } from './track-source';
import { TranscriptPanel } from './transcript';

const retry = 'Thử lại đoạn này';

/**
 * A single track with practice turns goes to phrase practice instead. A first track that fails to
 * load is shown in the deck, so the promise resolves to true all the same.
 */
export async function openPlaylist(
  tracks: readonly Track[],
  read: Read,
  options: PlayOptions = {},
): Promise<true> {
  const first: Track | undefined = Array.isArray(tracks) ? tracks[0] : undefined;
  if (!first || typeof read !== 'function') throw new Error('Chưa có đủ đoạn nghe đã phát hành.');
  if (tracks.length === 1 && first.transcriptGuide?.practiceRounds)
    return openPhrasePractice(first, read, options);
  await new Playlist(tracks, read, options).begin();
  return true;
}

/**
 * Each track passes through load, then knowLength once its metadata arrives, and at its end
 * through moveOn or finish. The pause timer started by moveOn calls load again for the next index.
 * What remember may store depends on sourceSHA, restore and finished, so the order in which these
 * change matters.
 */
class Playlist {
  private readonly runsOn: boolean;
  private readonly texts: ReturnType<typeof playlistTexts>;
  private readonly deck: Deck;
  private readonly store: ReturnType<typeof createAudioStore>;
  private readonly source: TrackSource;
  private readonly transcript: TranscriptPanel;
  /**
   * Holds the pause between two tracks: 'none' outside a pause, 'running' while it counts and
   * 'held' when the listener stopped it.
   */
  private readonly wait = new Gap(() => this.deck.viewer.still() && this.load(this.index + 1));
  /**
   * The key under which this list's position is stored; empty until begin has computed it.
   */
  private set = '';
  private index = 0;
  /**
   * The newest load; the one before it is cancelled when another starts.
   */
  private loading: Attempt | undefined;
  /** Of the track that is loaded. */
  private sourceSHA = '';
  /** The second to go to once the track's length is known. */
  private restore: number | undefined;
  /**
   * Set at an end after which no track follows by itself; the main button then starts over.
   */
  private finished = false;

  constructor(
    private readonly tracks: readonly Track[],
    read: Read,
    options: PlayOptions,
  ) {
    // Tracks follow each other unless the option is exactly false.
    this.runsOn = options.continuous !== false;
    this.texts = playlistTexts(tracks.length, this.runsOn);
    this.deck = new Deck(playlistLook(tracks, options, this.texts.listen));
    const { viewer, gap, previous, next, restart } = this.deck;
    const { parts } = viewer;
    this.store = createAudioStore(deviceStorage(), viewer.owner);
    this.source = new TrackSource(read, viewer);
    this.transcript = new TranscriptPanel(viewer, read);

    const isOne = tracks.length === 1;
    for (const part of [previous, next, parts.block('hint')]) part.hidden = isOne;
    // Stays hidden until knowLength finds the track long enough for a time line.
    parts.block('time-line').hidden = true;
    parts.block('gap-choice').hidden = isOne || !this.runsOn;
    parts.of('track-list', HTMLDetailsElement).open = !this.runsOn;
    // This button is controlled by hiding it, so the disabled state from the markup is lifted once
    // here.
    Object.assign(restart, { hidden: true, disabled: false });
    // The caller's pause counts only for several tracks and only when it is a fixed one; otherwise
    // the stored choice applies. '0' is a non-empty string, so it is not skipped here.
    gap.value = (!isOne && fixedGap(options.gap)) || this.store.getGap();
    this.showHint();
  }

  async begin(): Promise<void> {
    const { viewer } = this.deck;
    viewer.pendingFile = true;
    this.set = await setKeyOf(this.tracks);
    if (!viewer.still()) return;
    // Listeners wait until the key is known, so no press can read or write a position under the
    // empty key.
    this.listenToControls();
    this.listenToAudio();
    viewer.saveProgress = () => this.remember();
    viewer.signal.addEventListener('abort', () => this.wait.drop());
    const position = this.store.get(this.set, this.tracks);
    // A saved position is opened without playing, and the listener continues from there. A fresh
    // list starts by itself only when its tracks run on.
    await this.load(position?.index ?? 0, !position && this.runsOn, position);
  }

  private listenToControls(): void {
    const { viewer, listen, repeat, restart, previous, next, gap, trackButtons } = this.deck;
    viewer.on(listen, 'click', () => this.pressListen());
    viewer.on(repeat, 'click', () => this.repeatTrack());
    viewer.on(restart, 'click', () => {
      // Must come before load, which calls remember first: with the digest still set, the position
      // just removed would be stored again.
      this.sourceSHA = '';
      this.store.remove(this.set);
      return this.load(0);
    });
    viewer.on(previous, 'click', () => this.load(this.index - 1));
    viewer.on(next, 'click', () => this.load(this.index + 1));
    for (const [index, button] of trackButtons.entries()) viewer.on(button, 'click', () => this.load(index));
    viewer.on(gap, 'change', () => this.changeGap());
  }

  private listenToAudio(): void {
    const { deck } = this;
    const { viewer, audio } = deck;
    // After unload the element has no source, and late events of the old track are ignored.
    const whileLoaded = (event: string, answer: () => void) =>
      viewer.on(audio, event, () => hasSource(audio) && answer());
    whileLoaded('loadedmetadata', () => this.knowLength());
    whileLoaded('play', () => {
      // The platform's own button may start the track again, in the pause after it too.
      if (this.finished || this.wait.state !== 'none') this.leaveEnd();
      deck.labelListen('Tạm dừng');
      if (this.runsOn) this.source.readAhead(this.tracks[this.index + 1]);
    });
    whileLoaded('pause', () => {
      this.remember();
      // At the natural end the label is left to moveOn or finish.
      if (!audio.ended) deck.labelListen('Tiếp tục nghe');
    });
    // This event comes several times a second; the limit of 2000 milliseconds keeps the store from
    // being written each time.
    whileLoaded(
      'timeupdate',
      atMostEvery(2000, () => this.remember()),
    );
    whileLoaded('ended', () => (this.runsOn && this.tracks[this.index + 1] ? this.moveOn() : this.finish()));
    whileLoaded('error', () => {
      this.sourceSHA = '';
      // Without a source, the next press of the main button loads the same track again.
      unload(audio);
      deck.showFailure('Chưa phát được đoạn này. Chọn Thử lại đoạn này để tiếp tục.', retry);
    });
  }

  /** Quick taps start several loads; only the newest gets to play. */
  private async load(index: number, autoplay = true, position: Position | null = null): Promise<void> {
    const track = this.tracks[index];
    // An index before the first or after the last track ends here, before the current track is
    // disturbed.
    if (!track) return;
    const { deck } = this;
    const { viewer, audio } = deck;
    // Stores the place in the track being left; showLoading then changes index and clears the
    // digest.
    this.remember();
    this.loading?.cancel();
    const loading = attemptWithin(viewer);
    this.loading = loading;
    this.showLoading(index);
    try {
      const { blob, digest } = await this.source.playable(track, loading);
      // The saved second is used only if the file still has the same bytes. Otherwise the stored
      // position is dropped and the track begins at its start.
      const resumes = position?.source === digest;
      if (position && !resumes) this.store.remove(this.set);
      this.sourceSHA = digest;
      // Set before the source, because knowLength reads it when the metadata arrives.
      this.restore = resumes ? position.seconds : undefined;
      audio.src = viewer.audioUrls.create(blob);
      this.showReady(resumes);
      this.transcript.offer(track, digest, loading);
      if (autoplay) deck.play();
    } catch (error) {
      // A load that was replaced by a newer tap, or whose dialog has closed, fails silently.
      if (loading.still()) deck.showFailure(messageOf(error, 'Chưa mở được đoạn nghe.'), retry);
    }
  }

  /**
   * Puts the deck into a neutral state before the file is requested. Dropping the pause matters
   * here: a timer left running would later load yet another track over this one.
   */
  private showLoading(index: number): void {
    const { deck, tracks } = this;
    const { viewer, audio } = deck;
    this.index = index;
    this.sourceSHA = '';
    this.finished = false;
    this.wait.drop();
    this.transcript.reset();
    unload(audio);
    audio.controls = false;
    viewer.audioUrls.revokeAll();
    viewer.pendingFile = true;
    wordCard(viewer.dialog, tracks[index]);
    deck.markTrack(index, tracks.length);
    viewer.say(openingText(index, tracks.length));
    setDisabled([deck.listen, deck.repeat], true);
  }

  private showReady(resumes: boolean): void {
    const { deck, tracks, index } = this;
    const position = positionText(tracks, index);
    deck.viewer.pendingFile = false;
    deck.viewer.say(resumes ? `Tiếp tục từ lần trước · ${position}` : position);
    deck.labelListen(resumes ? 'Tiếp tục nghe' : this.texts.listen);
    // Starting over makes sense only away from the beginning: hidden for a fresh first track,
    // shown for a resumed first track or any later one.
    deck.restart.hidden = tracks.length === 1 || (index === 0 && !resumes);
    setDisabled([deck.listen, deck.repeat], false);
    deck.refocus();
  }

  private knowLength(): void {
    const { audio } = this.deck;
    const { restore } = this;
    const isLong = audio.duration >= shortTrack;
    this.showHint();
    audio.controls = isLong;
    this.deck.viewer.parts.block('time-line').hidden = !isLong;
    // For a track of 60 seconds the limit is 59.75: a saved 58 is resumed, while 59.9 would end at
    // once and goes to 0. Short tracks begin at 0 too.
    if (restore !== undefined) audio.currentTime = isLong && restore < audio.duration - 0.25 ? restore : 0;
    // Cleared before remember, which stores nothing while a jump is still due.
    this.restore = undefined;
    this.remember();
  }

  private showHint(): void {
    const { viewer, gap, audio } = this.deck;
    viewer.parts.block('hint').textContent = hintText(this.runsOn, gap.value, audio.duration);
  }

  private pressListen(): void {
    const { deck, wait } = this;
    const { viewer, audio } = deck;
    // The pause comes first: the finished track is still loaded and counts as paused then, so the
    // later branch would replay it.
    if (wait.state !== 'none') {
      if (wait.state === 'running') wait.hold();
      else wait.run();
      this.showWait();
    } else if (this.finished || !hasSource(audio)) {
      // After the end of a list that runs on, this goes back to the first track; in the other
      // cases it loads the current one again.
      void this.load(this.finished && this.runsOn ? 0 : this.index);
    } else if (audio.paused) {
      viewer.say(positionText(this.tracks, this.index));
      startPlaying(audio, () => viewer.say('Chưa phát được. Chọn đoạn để thử lại.', 'failure'));
    } else {
      audio.pause();
    }
  }

  private repeatTrack(): void {
    const { deck } = this;
    if (!hasSource(deck.audio)) {
      void this.load(this.index);
      return;
    }
    // Ends a pause in progress, whose timer would otherwise load the next track over the repeated
    // one.
    this.leaveEnd();
    // Pressed before the metadata arrives, the old target would make knowLength jump away from the
    // start.
    this.restore = undefined;
    deck.audio.currentTime = 0;
    if (this.index === 0) deck.restart.hidden = true;
    deck.play();
  }

  private leaveEnd(): void {
    this.wait.drop();
    this.finished = false;
    this.deck.viewer.say(positionText(this.tracks, this.index));
  }

  /**
   * Measured by the track that has just played, which is still loaded: on 'auto' one of 3 seconds
   * gives 0, while a choice of '4' gives 4000.
   */
  private get gapMilliseconds(): number {
    return gapSeconds(this.deck.gap.value, this.deck.audio.duration) * 1000;
  }

  private moveOn(): void {
    this.wait.run(this.gapMilliseconds);
    this.showWait();
  }

  private changeGap(): void {
    this.store.saveGap(this.deck.gap.value);
    this.showHint();
    // A held pause stays held and only takes the new length; a running one starts again with the
    // full new length, not with what was left.
    if (this.wait.state === 'held') this.wait.hold(this.gapMilliseconds);
    else if (this.wait.state === 'running') this.moveOn();
  }

  /**
   * Outside a pause neither branch applies, and label and status stay as they are.
   */
  private showWait(): void {
    const { deck, wait } = this;
    const next = titleOf(this.tracks[this.index + 1]);
    if (wait.state === 'running') {
      deck.labelListen('Tạm dừng');
      deck.viewer.say(`Nghỉ ${wait.secondsLeft} giây để nhắc lại · tiếp theo: ${next}`, 'repeat');
    } else if (wait.state === 'held') {
      deck.labelListen('Tiếp tục nghe');
      deck.viewer.say(`Đã tạm dừng · đoạn tiếp theo: ${next}`);
    }
  }

  private finish(): void {
    const { deck, texts } = this;
    this.finished = true;
    // With the position gone, opening the list again begins at the first track. The source stays
    // loaded, so repeatTrack can still play it.
    this.store.remove(this.set);
    deck.restart.hidden = true;
    deck.labelListen(texts.replay);
    deck.viewer.say(texts.end, 'repeat');
  }

  private remember(): void {
    const { viewer, audio } = this.deck;
    const track = this.tracks[this.index];
    // Stores nothing after closing, without a loaded file, or before a due jump was made. In that
    // last case currentTime is not yet the resumed place and would overwrite it.
    if (!viewer.still() || !track || !this.sourceSHA || this.restore !== undefined) return;
    if (this.finished) this.store.remove(this.set);
    else this.store.save(this.set, this.index, track.id, this.sourceSHA, audio.currentTime);
  }
}
