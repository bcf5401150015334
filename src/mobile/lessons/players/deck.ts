/** The controls that the three players share, and the card above them. */

import type { TranscriptGuide } from '../../courses/tables';
import { hiddenWhen } from '../../ui/blocks';
import { type Html, html, type Part } from '../../ui/html';
import { fill, markCurrent, partsOf } from '../parts/elements';
import { startPlaying } from '../parts/sound';
import { showViewer, statusLine, type Viewer } from '../viewer/frame';
import { signedOut, type Track, titleOf } from './track';

/**
 * The keys become the option values, so gap.value is one of the strings 'auto', '0', '2' or '4'.
 */
const gapLabels = { auto: 'Tự động', 0: 'Không nghỉ', 2: '2 giây', 4: '4 giây' } as const;

/** One player's words for the controls, and what it puts between them. */
export interface DeckLook {
  readonly label: string;
  /**
   * Falls back to label when left out.
   */
  readonly heading?: string;
  readonly status: string;
  readonly listen: string;
  readonly previous: string;
  readonly next: string;
  readonly repeat: string;
  readonly gapLabel: string;
  /**
   * The options appear in this order, and the first is selected until a player sets gap.value.
   */
  readonly gaps: readonly (keyof typeof gapLabels)[];
  /**
   * Without a list there are no track buttons, and markTrack then matters for previous and next
   * alone.
   */
  readonly list?: { readonly summary: string; readonly label: string; readonly tracks: readonly Track[] };
  readonly aboveStatus?: Part;
  readonly belowAudio?: Part;
  readonly moreButtons?: Part;
}

/**
 * Builds the dialog and holds its controls, but attaches no listeners: each player decides what a
 * press means. Label, status and position go through the methods here so that the players change
 * them in the same way.
 */
export class Deck {
  readonly viewer: Viewer;
  readonly audio: HTMLAudioElement;
  readonly listen: HTMLButtonElement;
  readonly previous: HTMLButtonElement;
  readonly next: HTMLButtonElement;
  readonly repeat: HTMLButtonElement;
  readonly restart: HTMLButtonElement;
  readonly gap: HTMLSelectElement;
  readonly trackButtons: readonly HTMLButtonElement[];

  constructor(look: DeckLook) {
    const { label, heading = label } = look;
    // The markup has to be in place before the parts are looked up, and the names read below must
    // match the data-part values in deckOf.
    this.viewer = showViewer({ kind: 'player', label, heading, body: deckOf(look) }, signedOut);
    const { parts } = this.viewer;
    this.audio = parts.of('audio', HTMLAudioElement);
    this.listen = parts.button('listen');
    this.previous = parts.button('previous');
    this.next = parts.button('next');
    this.repeat = parts.button('repeat');
    this.restart = parts.button('restart');
    this.gap = parts.of('gap', HTMLSelectElement);
    // The 'tracks' part is in the markup only when a list was given, so it is not looked up
    // otherwise.
    this.trackButtons = look.list ? parts.buttonsIn('tracks') : [];
  }

  labelListen(label: string): void {
    this.listen.textContent = label;
    // The class hangs on the exact label text. A player that words its pause label differently
    // would lose the class.
    this.listen.classList.toggle('pauses', label === 'Tạm dừng');
  }

  /**
   * With one track, index 0 is both the first and the last, so both arrows are disabled.
   */
  markTrack(index: number, count: number): void {
    markCurrent(this.trackButtons, index, 'true');
    this.previous.disabled = index === 0;
    this.next.disabled = index === count - 1;
  }

  play(): void {
    // The callback is for a start that did not succeed: the button then offers to continue, and
    // the status gains the advice to press it.
    startPlaying(this.audio, () => {
      const advice = ' · Nhấn Tiếp tục nghe để phát.';
      // The answer may come after the dialog has gone, when nothing should be written any more.
      if (!this.viewer.still()) return;
      this.labelListen('Tiếp tục nghe');
      // Several failed starts in a row would otherwise add the same advice again and again.
      if (!this.viewer.said.endsWith(advice)) this.viewer.say(this.viewer.said + advice);
    });
  }

  /** The main button becomes the way to try again. */
  showFailure(message: string, retry: string): void {
    // Phrase practice refuses to prepare while a file is pending, so the retry would do nothing
    // without this reset.
    this.viewer.pendingFile = false;
    this.viewer.say(message, 'failure');
    this.labelListen(retry);
    // Only the main button is enabled; the other controls keep the state they had.
    this.listen.disabled = false;
    this.refocus();
  }

  refocus(): void {
    this.viewer.refocus(this.listen);
  }
}

/**
 * The transport buttons start disabled and the card hidden, since nothing can be played yet. The
 * players enable them once a file is ready.
 */
function deckOf(look: DeckLook): Html {
  const gaps = look.gaps.map((gap) => html`<option value="${gap}">${gapLabels[gap]}</option>`);
  return html`<div class="word-card" data-part="card" hidden></div>
    ${look.aboveStatus}
    ${statusLine(look.status)}
    <div class="player-time-line" data-part="time-line"><audio controls preload="auto" data-part="audio"></audio></div>
    ${look.belowAudio}
    <div class="player-transport">
      <button type="button" class="btn quiet arrow" aria-label="${look.previous}" data-part="previous" disabled>←</button>
      <button type="button" class="btn teal player-listen" data-part="listen" disabled>${look.listen}</button>
      <button type="button" class="btn quiet arrow" aria-label="${look.next}" data-part="next" disabled>→</button>
    </div>
    <div class="player-more">
      <button type="button" class="btn line" data-part="repeat" disabled>${look.repeat}</button>
      <button type="button" class="btn line" data-part="restart" disabled>Nghe từ đầu</button>
      ${look.moreButtons}
    </div>
    <label class="player-gap" data-part="gap-choice">Khoảng nghỉ
      <select aria-label="${look.gapLabel}" data-part="gap">${gaps}</select>
    </label>
    ${look.list ? trackList(look.list) : ''}`;
}

/**
 * Button order is track order, because the players use a button's position as the track index.
 * With one track the fold is hidden, but its button is still there.
 */
function trackList({ summary, label, tracks }: NonNullable<DeckLook['list']>): Html {
  const buttons = tracks.map(
    (track, index) => html`<button type="button">${index + 1}. ${titleOf(track)}</button>`,
  );
  return html`<details class="fold quiet-fold" data-part="track-list" ${hiddenWhen(tracks.length === 1)}>
    <summary>${summary}</summary>
    <div class="player-tracks" role="group" aria-label="${label}" data-part="tracks">${buttons}</div>
  </details>`;
}

/** The word of a vocabulary row, large, with its British and American sounds. Any other row has no card. */
export function wordCard(dialog: HTMLElement, track: Omit<Track, 'id'> | undefined, note = ''): void {
  const card = partsOf(dialog).block('card');
  card.hidden = !track?.vocabulary;
  // Runs for a hidden card too, so the phrase look does not stay on for the next plain word.
  card.classList.toggle('phrase', note !== '');
  if (!track?.vocabulary) {
    // Hiding alone would leave the previous word in the dialog.
    card.replaceChildren();
    return;
  }
  // A missing or empty transcription gives a line saying there is none yet, so both accents keep
  // their place.
  const sound = (accent: string, ipa?: string) =>
    html`<div><dt>${accent}</dt>${ipa ? html`<dd data-no-translate>${ipa}</dd>` : html`<dd>Chưa có phiên âm</dd>`}</div>`;
  fill(
    card,
    html`<p class="word" lang="en" data-no-translate>${track.title || track.fileName}</p>
      <dl>${sound('Anh–Anh', track.ipa?.uk)}${sound('Anh–Mỹ', track.ipa?.us)}</dl>
      ${note ? html`<small>${note}</small>` : ''}`,
  );
}

/**
 * Throws before the card is touched, so a phrase without both transcriptions shows nothing of
 * itself.
 */
export function practicePhraseCard(dialog: HTMLElement, phrase: string, guide: TranscriptGuide): void {
  const { practiceIPA: ipa, practiceIPALabel, playbackNote } = guide;
  // Both bounds are included: a phrase of 5 characters passes and one of 4 fails, and 1000 is the
  // longest allowed.
  const fits = (words: string | undefined, shortest: number) =>
    typeof words === 'string' && words.length >= shortest && words.length <= 1000;
  if (!fits(phrase, 5) || !fits(ipa?.uk, 3) || !fits(ipa?.us, 3)) {
    throw new Error('Chưa có đủ lời và phiên âm của câu luyện.');
  }
  // Never empty, because the label has a default. That is what makes wordCard give the card its
  // phrase look.
  const note = [practiceIPALabel || 'Phiên âm tham khảo · đọc chậm', playbackNote]
    .filter(Boolean)
    .join(' · ');
  wordCard(dialog, { vocabulary: true, title: phrase, ipa }, note);
}
