/** What a set's block shows of its player. */

import { elementIn, partsOf, sayOrHide } from '../../../lessons/parts/elements';
import { media } from '../../connection';
import type { Tone } from '../../modal';
import type { AudioSet, AudioTrack } from '../lesson';
import type { PreparedTrack } from './tracks';

export class PlayerBlock {
  readonly element: HTMLElement;
  readonly parts: ReturnType<typeof partsOf>;
  readonly audio: HTMLAudioElement;
  readonly toggle: HTMLButtonElement;

  constructor(
    body: HTMLElement,
    private readonly set: AudioSet,
  ) {
    // The set's markup must already be in the body; a player cannot be made before its lesson is
    // rendered.
    this.element = elementIn(body, `[data-audio-set="${set.id}"]`, HTMLElement);
    this.parts = partsOf(this.element);
    this.audio = this.parts.of('audio', HTMLAudioElement);
    this.toggle = this.parts.button('toggle');
  }

  get gap(): HTMLSelectElement {
    return this.parts.of('gap', HTMLSelectElement);
  }

  get loops(): boolean {
    return this.parts.of('loop', HTMLInputElement).checked;
  }

  /**
   * The tone on the progress line is the only record of a failure. Any later call of say with
   * another tone therefore ends the failed state.
   */
  get hasFailed(): boolean {
    return this.parts.block('progress').dataset.tone === 'failure';
  }

  show(isShown: boolean): void {
    this.parts.block('player').hidden = !isShown;
    this.parts.block('listen-all').hidden = isShown;
    // A reference set sits inside a fold, and its player would stay out of sight if that were
    // closed.
    if (isShown) this.element.closest('details')?.setAttribute('open', '');
    else this.markTrack(-1);
  }

  say(words: string, tone: Tone | 'repeat' = ''): void {
    const progress = this.parts.block('progress');
    // The line is a live status region, so unchanged words are not written again.
    if (progress.textContent !== words) progress.textContent = words;
    progress.dataset.tone = tone;
  }

  showLoading(track: AudioTrack, index: number): void {
    const { parts } = this;
    const count = this.set.tracks.length;
    const label = media().friendlyTitle(track.label);
    // The second of five tracks reads "2 / 5 · " and its label; a single track shows the label
    // alone.
    parts.block('title').textContent = count > 1 ? `${index + 1} / ${count} · ${label}` : label;
    // Read before the arrows are disabled, because a browser may take the focus away from a
    // disabled button.
    const focused = document.activeElement;
    parts.button('previous').disabled = index === 0;
    parts.button('next').disabled = index === count - 1;
    // At either end of the set the arrow that was pressed would take the focus with it.
    if (focused?.matches(':disabled')) parts.block('player').focus({ preventScroll: true });
    parts.block('listen-all').hidden = true;
    // Clears the former track's picture and words, which would otherwise stand beside the new
    // title while its files are on the way.
    this.showExtras(track, undefined);
    this.markTrack(index);
    this.say('Đang nạp âm thanh…');
  }

  /** The picture and the words to say, once the track has come. */
  showExtras(track: AudioTrack, prepared: PreparedTrack | undefined): void {
    const picture = this.parts.of('picture', HTMLImageElement);
    Object.assign(picture, { hidden: !prepared?.picture, alt: track.label });
    picture.classList.toggle('is-small', track.instruction !== undefined);
    if (prepared?.picture) picture.src = prepared.picture;
    else picture.removeAttribute('src');
    sayOrHide(this.parts.block('instruction'), prepared?.instruction);
    // The attribution belongs to the instruction, so an empty instruction hides both.
    sayOrHide(this.parts.block('attribution'), prepared?.instruction && track.attribution);
  }

  showFailure(reason: string): void {
    // Brings back a way to try again, which a set of one track would otherwise lack because its
    // list is hidden.
    this.parts.block('listen-all').hidden = false;
    this.say(`${reason} Chọn đoạn để thử lại.`, 'failure');
  }

  /**
   * An index of -1 matches no button and so clears the mark. The buttons must stand in the same
   * order as the tracks.
   */
  private markTrack(playing: number): void {
    for (const [index, button] of this.parts.buttonsIn('tracks').entries()) {
      button.classList.toggle('is-playing', index === playing);
      button.setAttribute('aria-pressed', String(index === playing));
    }
  }
}
