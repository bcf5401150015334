/** What the caches share: each id is asked for once, and an answer from before a write is dropped. */
import { trimmed } from '../../common/text';
import type { Portal } from '../portal';
import { actorOf } from './actor';
import type { Still } from './load';

/** The ids that are neither known nor asked for. From now on they are asked for. */
export function claim(ids: readonly unknown[], known: object, asked: Set<string>): string[] {
  const missing = [...new Set(ids.map(trimmed))].filter(
    (id) => id && !Object.hasOwn(known, id) && !asked.has(id),
  );
  for (const id of missing) asked.add(id);
  return missing;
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
