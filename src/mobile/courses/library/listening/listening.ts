/** The buttons of the listening sets. */

import type { Buttons } from '../../modal';
import { playContinuousWords, playPhrase } from '../hand-off';
import type { AudioSet, Lesson } from '../lesson';
import type { Library } from '../library';
import { currentPlayer, type Player, playerFor } from './player';

export interface InLesson {
  readonly library: Library;
  readonly lesson: Lesson;
}

/**
 * Gives undefined for an id that is not in this lesson, and the button handlers then do nothing.
 */
export function setOf({ audioSets }: Lesson, id: string | undefined): AudioSet | undefined {
  return audioSets.find((set) => set.id === id);
}

/** Shows the set's player. A document stays open only for the listening that belongs to it. */
export function bringPlayer({ library, lesson }: InLesson, set: AudioSet): Player {
  // Asked before playerFor runs, since that call makes this set the current one.
  const isShown = currentPlayer()?.set === set;
  if (!library.body.querySelector(`[data-reader-audio="${set.id}"]`)) library.document?.cancel();
  const player = playerFor(library, lesson, set);
  library.message('');
  if (!isShown) {
    // The button that was pressed has made way for the player.
    player.block.parts.block('player').focus({ preventScroll: true });
    player.block.element.scrollIntoView({ block: 'start' });
  }
  return player;
}

async function listenToAll(place: InLesson, id: string, { dataset }: HTMLButtonElement): Promise<void> {
  const { library, lesson } = place;
  const set = setOf(lesson, id);
  // Playback may be handed off first. When playPhrase or playContinuousWords resolves to true,
  // this player stays out of it.
  if (!set || (await playPhrase(library, lesson, set, 0))) return;
  if (!dataset.audioStartGap && (await playContinuousWords(library, lesson, set))) return;
  // The waits above leave time for another load, and the set may no longer be on the page.
  if (library.lesson !== lesson) return;
  const player = bringPlayer(place, set);
  // The button for listening and repeating carries a gap of 2, which skips the hand-off of
  // continuous words and is selected in the player before it starts.
  if (dataset.audioStartGap) player.block.gap.value = dataset.audioStartGap;
  await player.play(0, { continuous: true });
}

async function listenToOne(place: InLesson, name: string): Promise<void> {
  const { library, lesson } = place;
  // The name has the form id:index with the index counted from 0, so "a:2" asks for the third
  // track of set a. A colon inside the id would break this split.
  const [id, index] = name.split(':');
  const set = setOf(lesson, id);
  if (!set || (await playPhrase(library, lesson, set, Number(index))) || library.lesson !== lesson) return;
  await bringPlayer(place, set).play(Number(index), { continuous: false });
}

/**
 * At the first or last track the new index names no track, and play returns without touching what
 * is playing.
 */
function step(by: number): Promise<void> | undefined {
  const player = currentPlayer();
  return player?.play(player.index + by);
}

export const listeningButtons: Buttons<InLesson> = {
  'data-audio-all': listenToAll,
  'data-audio-track': listenToOne,
  'data-audio-toggle': ({ library }) =>
    currentPlayer()?.toggle(() => library.message('Chọn đoạn nghe để thử lại.', 'failure')),
  'data-audio-prev': () => step(-1),
  'data-audio-next': () => step(1),
  'data-audio-stop': ({ library }) => {
    // Found before the cancel, after which there is no current player to ask. It can take the
    // focus only afterwards, because the button is hidden while the player shows.
    const listenAll = currentPlayer()?.block.parts.block('listen-all');
    library.playing?.cancel();
    listenAll?.focus();
  },
};
