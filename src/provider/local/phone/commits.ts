import type { Core } from '../core/core';

/** How many changes the device has kept. A shared centre sets it to its own count. */
export interface Commits {
  count: number;
}

/**
 * Counts the changes with the records themselves. What an open file shows may have changed with any of them, so each
 * closes all.
 */
export function countCommits(core: Core, announceFileScope: () => void): Commits {
  const { fileRevision } = core.store.beside;
  const isCount = typeof fileRevision === 'number' && Number.isSafeInteger(fileRevision) && fileRevision >= 0;
  const commits: Commits = { count: isCount ? fileRevision : 0 };
  core.persist = () => {
    core.store.persist({ fileRevision: commits.count + 1 });
    commits.count += 1;
    core.closeOpenFiles();
    announceFileScope();
  };
  return commits;
}
