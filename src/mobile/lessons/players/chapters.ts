/** Plays one compiled file chapter by chapter, or one of its clips alone. Words and phrases are played this way. */

import { setDisabled } from '../parts/elements';
import { unload } from '../parts/sound';
import type { Deck } from './deck';
import { type Chapter, type Clip, type Compiled, chapterAt, encodeShortAudio, longestTurn } from './wav';

/** What the player around says at each moment. */
interface Script {
  /** Shows the clip as the current one. */
  show(index: number): void;
  /** The status while the clip sounds, and in the pause after it. */
  hearing(index: number): string;
  repeating(index: number): string;
  /** The main button's label and the status after the end. */
  endedAlone(index: number): readonly [label: string, status: string];
  endedAll(): readonly [label: string, status: string];
  /**
   * Runs when the main button is pressed while nothing is loaded. The result is dropped, so an
   * async implementation must deal with its own failures.
   */
  prepare(): unknown;
  /**
   * Called after clear, when all buttons are disabled, so the implementation has to enable a way
   * to try again.
   */
  playbackFailed(): void;
}

/**
 * The same index is used for both lists: goTo takes chapters[index] for the whole file, playAlone
 * takes clips[index] for one clip.
 */
interface Loaded {
  readonly url: string;
  readonly clips: readonly Clip[];
  readonly chapters: readonly Chapter[];
}

/**
 * Does nothing until start hands over a compiled file; before that the main button only asks the
 * script to prepare one. From then on goTo seeks inside the whole file, while playAlone swaps in a
 * small file made from one clip.
 */
export class ChapterPlayer {
  /**
   * Survives clear, so a file compiled anew, say with another pause, begins at the clip that was
   * current before.
   */
  index = 0;
  private loaded: Loaded | undefined;
  /**
   * True while the audio element holds one clip's own file, whose times do not match the chapters.
   */
  private singlePlayback = false;

  constructor(
    private readonly deck: Deck,
    private readonly script: Script,
  ) {
    const { viewer, audio } = deck;
    viewer.on(deck.listen, 'click', () => this.pressListen());
    viewer.on(deck.previous, 'click', () => this.goTo(this.index - 1));
    viewer.on(deck.next, 'click', () => this.goTo(this.index + 1));
    viewer.on(deck.restart, 'click', () => this.goTo(0));
    viewer.on(deck.repeat, 'click', () => this.playAlone());
    for (const [index, button] of deck.trackButtons.entries())
      viewer.on(button, 'click', () => this.goTo(index));

    // Once clear has run, events still arriving from the audio element must not relabel the button
    // or change the status.
    const whileLoaded = (event: string, answer: () => void) =>
      viewer.on(audio, event, () => this.loaded && answer());
    whileLoaded('play', () => deck.labelListen('Tạm dừng'));
    // A pause event also comes just before the end; then audio.ended is true and the label is left
    // to showEnd.
    whileLoaded('pause', () => audio.ended || deck.labelListen('Tiếp tục nghe'));
    whileLoaded('timeupdate', () => this.followTime());
    whileLoaded('ended', () => this.showEnd());
    whileLoaded('error', () => {
      this.clear();
      script.playbackFailed();
    });
  }

  /**
   * Tells which file is in use, not whether sound is coming out: it stays true while paused and
   * after the end.
   */
  get isPlayingAll(): boolean {
    return this.loaded !== undefined && !this.singlePlayback;
  }

  /** Stops, forgets the compiled file and leaves nothing to press. */
  clear(): void {
    const { deck } = this;
    this.loaded = undefined;
    unload(deck.audio);
    deck.viewer.audioUrls.revokeAll();
    setDisabled(
      [deck.listen, deck.previous, deck.next, deck.repeat, deck.restart, ...deck.trackButtons],
      true,
    );
  }

  /** Only the URL is kept of the compiled bytes. Without `seconds` it begins at the current clip. */
  start({ bytes, chapters }: Compiled, clips: readonly Clip[], label: string, seconds?: number): void {
    const { deck } = this;
    this.loaded = { url: this.urlOf(bytes), clips, chapters };
    deck.viewer.pendingFile = false;
    // Previous and next are left out because goTo leads to markTrack, which sets both by position.
    setDisabled([deck.listen, deck.repeat, deck.restart, ...deck.trackButtons], false);
    deck.labelListen(label);
    // With seconds given, playback starts at that exact second and not at the start of its
    // chapter. An index without a chapter in the new file makes goTo return without playing.
    this.goTo(seconds === undefined ? this.index : chapterAt(chapters, seconds), seconds);
  }

  private urlOf(bytes: Compiled['bytes']): string {
    return this.deck.viewer.audioUrls.create(new Blob([bytes], { type: 'audio/wav' }));
  }

  private goTo(index: number, seconds?: number): void {
    const { loaded, deck } = this;
    const chapter = loaded?.chapters[index];
    // Previous on the first clip asks for index -1 and next on the last for one too many; neither
    // has a chapter, so nothing changes.
    if (!loaded || !chapter) return;
    this.singlePlayback = false;
    // Setting src starts loading again, even with the same URL. It is needed after playAlone has
    // put in another file; otherwise a seek is enough.
    if (deck.audio.src !== loaded.url) deck.audio.src = loaded.url;
    deck.audio.currentTime = seconds ?? chapter.start;
    this.mark(index, loaded);
    deck.play();
  }

  private playAlone(): void {
    const { loaded, deck } = this;
    const clip = loaded?.clips[this.index];
    if (!loaded || !clip) return;
    this.singlePlayback = true;
    // The whole file's URL is passed along because goTo sets it as the source again later.
    deck.viewer.audioUrls.revokeAll(loaded.url);
    deck.audio.src = this.urlOf(encodeShortAudio([clip], 0, longestTurn).bytes);
    this.mark(this.index, loaded);
    deck.play();
  }

  private mark(index: number, { chapters }: Loaded): void {
    this.index = index;
    this.script.show(index);
    this.deck.markTrack(index, chapters.length);
    this.deck.viewer.say(this.script.hearing(index));
    this.deck.refocus();
  }

  private pressListen(): void {
    const { audio } = this.deck;
    // An ended element also counts as paused, so the ended cases come before the paused one. A
    // plain play would not mark the first clip again.
    if (!this.loaded) this.script.prepare();
    else if (audio.ended && this.singlePlayback) this.playAlone();
    else if (audio.ended) this.goTo(0);
    else if (audio.paused) this.deck.play();
    else audio.pause();
  }

  private followTime(): void {
    const { loaded, deck, script } = this;
    const { currentTime, paused, ended, readyState } = deck.audio;
    // A single clip runs on its own clock: second 1 of the third clip would be looked up as second
    // 1 of the whole file and mark the wrong chapter. At readyState 0 the length and position are
    // not known yet.
    if (!loaded || this.singlePlayback || readyState === 0) return;
    const index = chapterAt(loaded.chapters, currentTime);
    // Differs when playback runs into the next chapter, and also when the listener drags the time
    // line.
    if (index !== this.index) this.mark(index, loaded);
    if (paused || ended) return;
    // With speechEnd at 3.2, second 3.0 still shows the hearing status and second 3.5 the one for
    // repeating.
    if (currentTime > (loaded.chapters[index]?.speechEnd ?? 0))
      deck.viewer.say(script.repeating(index), 'repeat');
    else deck.viewer.say(script.hearing(index));
  }

  private showEnd(): void {
    const [label, status] = this.singlePlayback ? this.script.endedAlone(this.index) : this.script.endedAll();
    this.deck.labelListen(label);
    this.deck.viewer.say(status, 'repeat');
  }
}
