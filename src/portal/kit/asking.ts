/** What the caches share: each id is asked for once, and an answer from before a write is dropped. */
import { trimmed } from '../../common/text';
import type { Portal } from '../portal';
import { actorOf } from './actor';
import type { Still } from './load';
import { type IsOutdated, readNow } from './outdated';

/** The ages of what was asked for, by its id. */
export type Asked = Map<string, IsOutdated>;

/** The ids that are neither known nor asked for, and those that are outdated. From now on they are asked for. */
export function claim(page: Portal, ids: readonly unknown[], known: object, asked: Asked): string[] {
  return [...new Set(ids.map(trimmed))].filter((id) => {
    const isOutdated = asked.get(id);
    if (!id || isOutdated?.() === false) return false;
    asked.set(id, readNow(page));
    // What some list has brought is as old as that list, which has just been read.
    return isOutdated !== undefined || !Object.hasOwn(known, id);
  });
}

export function whileSignedIn(page: Portal): Still {
  const actor = actorOf(page);
  return () => actorOf(page) === actor;
}

export function untilNextLoad(page: Portal): Still {
  const isSameUser = whileSignedIn(page);
  const { _req: loadNo } = page;
  return () => isSameUser() && page._req === loadNo;
}
