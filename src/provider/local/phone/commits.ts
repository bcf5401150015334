import type { Unread } from '../../../common/record';
import type { DeviceCore } from '../core/device-core';

/** How many changes the device has kept. A shared centre sets it to its own count. */
export interface Commits {
  count: number;
}

/**
 * Counts the changes and stores the count beside the records. Any change may touch what an open file shows, so every
 * change closes all open files.
 */
export function countCommits(core: DeviceCore, announceFileScope: () => void): Commits {
  const { store } = core;
  const commits: Commits = { count: keptCount(store.beside) };
  store.persist = () => {
    // Another tab may have counted further.
    const fileRevision = Math.max(commits.count, keptCount(store.beside)) + 1;
    store.write({ fileRevision });
    commits.count = fileRevision;
    core.closeOpenFiles();
    announceFileScope();
  };
  return commits;
}

function keptCount({ fileRevision }: Unread): number {
  const isCount = typeof fileRevision === 'number' && Number.isSafeInteger(fileRevision) && fileRevision >= 0;
  return isCount ? fileRevision : 0;
}
