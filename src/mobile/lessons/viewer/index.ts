/** The material viewer: files, the guided reader and the three players, in one dialog. */

import { currentViewer } from './frame';

export { openPlaylist } from '../players/playlist';
export { compilePracticeAudio, compileShortAudio } from '../players/wav';
export { openContinuous } from '../players/words';
export { close } from './frame';
export { createAudioStore, createPageStore } from './memory';
export { open, openFrom } from './open';

export function isPending(): boolean {
  return currentViewer()?.pendingFile === true;
}

// Run a second time, this script takes the global from the first, whose dialog nobody could close any more.
globalThis.QuiloMaterialViewer?.close?.();

// Nothing of one child plays on, or stays to be seen, for the next.
globalThis.OEAuth?.subscribe?.(() => {
  const viewer = currentViewer();
  if (viewer && !viewer.still()) viewer.close();
});
