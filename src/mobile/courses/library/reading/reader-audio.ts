/** The listening that belongs to an open workbook or worksheet, driven from inside it. It only mirrors the player. */

import { partsOf } from '../../../lessons/parts/elements';
import { type Html, html } from '../../../ui/html';
import { playContinuousWords } from '../hand-off';
import type { AudioSet } from '../lesson';
import type { InLesson } from '../listening/listening';
import { currentPlayer, type Player, playerEvents, playerFor } from '../listening/player';

/**
 * The label is the text of the listening button while no player holds this set. Where pages are
 * given, their order follows that of the tracks.
 */
export interface ReaderAudio {
  readonly set: AudioSet;
  readonly label: string;
  /** The page of each track, in a workbook. */
  readonly pages?: readonly number[];
}

export function readerAudioBlock({ set, label, pages }: ReaderAudio): Html {
  const follow = html`<label class="course-check"><input type="checkbox" data-reader-audio-follow checked>Theo đoạn nghe</label>`;
  return html`<div class="course-reader-audio" data-reader-audio="${set.id}" data-reader-test="${set.test}" data-reader-label="${label}">
    <div class="course-transport">
      <button type="button" class="btn quiet arrow" aria-label="Đoạn trước" title="Đoạn trước" data-reader-audio-prev data-part="track-before" disabled>←</button>
      <button type="button" class="btn teal" data-reader-audio-toggle data-part="listen" disabled>${label}</button>
      <button type="button" class="btn quiet arrow" aria-label="Đoạn tiếp theo" title="Đoạn tiếp theo" data-reader-audio-next data-part="track-after" disabled>→</button>
    </div>
    <p role="status" data-reader-audio-status data-part="track"></p>
    ${pages ? follow : ''}
  </div>`;
}

/**
 * The player reports through events on the dialog: a change redraws these controls, and a ready
 * track may turn the page. Presses go the other way, into the player, and the controls wait for
 * its events to show the result.
 */
export function connectReaderAudio(
  { library, lesson }: InLesson,
  { set, label, pages }: ReaderAudio,
  reader: { readonly view: HTMLElement; readonly signal: AbortSignal; turnTo(page: number): unknown },
): void {
  const { view, signal } = reader;
  const parts = partsOf(view);
  const [toggle, before, after] = [
    parts.button('listen'),
    parts.button('track-before'),
    parts.button('track-after'),
  ];
  const box = view.querySelector<HTMLInputElement>('[data-reader-audio-follow]');
  // Compared by identity: a player busy with another set counts as none here, and the controls go
  // back to their resting state.
  const own = () => (currentPlayer()?.set === set ? currentPlayer() : undefined);

  /** The player's own line is out of sight below the document, so a failure is told here too. */
  let told = '';
  function tellFailure(player: Player | undefined): void {
    const failure = player?.phase === 'failed' ? player.block.parts.block('progress').textContent : '';
    // Sync runs on each change event, so the message is sent when the text differs from the last
    // one told. When the player recovers, the empty text clears the old failure; at the start both
    // are empty and nothing is sent.
    if (failure !== told) library.message(failure, failure && 'failure');
    told = failure;
  }

  function syncReaderAudio(): void {
    const player = own();
    tellFailure(player);
    const count = set.tracks.length;
    // With no player the button stays enabled, since pressing it is what starts one. It is
    // disabled while an existing player is unready.
    toggle.disabled = player?.phase === 'unready';
    toggle.textContent = player ? toggleText(player) : label;
    before.disabled = !player || toggle.disabled || player.index === 0;
    after.disabled = !player || toggle.disabled || player.index === count - 1;
    parts.block('track').textContent = player
      ? `${player.index + 1} / ${count} · ${player.track?.label}`
      : '';
  }

  function followReaderAudio(): void {
    // Without a player the index is -1, which finds no page. With pages 4, 4 and 5, the third
    // track has index 2 and turns to page 5.
    const page = pages?.[own()?.index ?? -1];
    if (page && box?.checked) reader.turnTo(page);
  }

  async function start(index: number, pressed: HTMLElement): Promise<void> {
    const player = playerFor(library, lesson, set);
    await player.play(index, { continuous: true });
    // The focus falls to the body when the pressed button is disabled during loading. It goes back
    // to that button, or to the listening button if the first or last track keeps it disabled.
    if (document.activeElement === document.body) (pressed.matches(':disabled') ? toggle : pressed).focus();
  }

  toggle.addEventListener('click', async () => {
    const player = own();
    // A failed player starts again at the same track, and a working one pauses or goes on. With
    // none, the hand-off is tried first; the first track starts if it declines and the document is
    // still open after the wait.
    if (player?.phase === 'failed') await start(player.index, toggle);
    else if (player) player.toggle(() => library.message('Nhấn nghe để thử lại.', 'failure'));
    else if (!(await playContinuousWords(library, lesson, set)) && !signal.aborted) await start(0, toggle);
  });
  // syncReaderAudio disables this button at the first track and the next one at the last, which
  // keeps the index within the set.
  before.addEventListener('click', () => start((own()?.index ?? 1) - 1, before));
  after.addEventListener('click', () => start((own()?.index ?? 0) + 1, after));
  // Ticking the box turns to the current track's page at once; unticking leaves the page as it is.
  box?.addEventListener('change', followReaderAudio);
  // The dialog outlives the document, so these two listeners end with the reader's signal.
  // Otherwise each opened document would leave its own behind.
  library.dialog.addEventListener(playerEvents.changed, syncReaderAudio, { signal });
  library.dialog.addEventListener(playerEvents.trackReady, followReaderAudio, { signal });
  // The markup starts with all three buttons disabled. This first call enables the listening
  // button, or picks up a player already on this set.
  syncReaderAudio();
}

function toggleText({ phase, runsOn }: Player): string {
  // An ended player has its own wording, which depends on whether it ran on through the set. Any
  // other phase that is not playing reads as something to continue.
  if (phase === 'ended') return runsOn ? '▶ Nghe lại cả bài' : '▶ Nghe lại';
  return phase === 'playing' ? 'Tạm dừng' : '▶ Tiếp tục nghe';
}
