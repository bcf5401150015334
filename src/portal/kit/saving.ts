/** What the page remembers of its saves. As a feature it tells the dialog and the app of them, for all screens. */
import type { Patch, Portal, PortalState } from '../portal';

/** A yes-or-no member of the state, such as `asgBusy`. A screen declares and reads it; only the kit sets it. */
export type BusyMark = {
  [Name in keyof PortalState]-?: PortalState[Name] extends boolean ? Name : never;
}[keyof PortalState];

export interface Run {
  /** The dialog stays open and the app is not left meanwhile. */
  readonly holds: boolean;
  stopAsked: boolean;
}

interface Saves {
  readonly running: Map<BusyMark, Run>;
  /** The last write that was not confirmed, by mark and row. It may have been stored all the same. */
  readonly attempts: Map<string, { readonly content: string; readonly opId: string }>;
}

interface Fields {
  _saves: Saves | null;
}

export const fields: Fields = { _saves: null };

export function savesOf(page: Portal): Saves {
  page._saves ??= { running: new Map(), attempts: new Map() };
  return page._saves;
}

export const busy = (page: Portal): boolean => [...savesOf(page).running.values()].some((run) => run.holds);

export function actorChanged(page: Portal): Patch {
  const marks = [...savesOf(page).running.keys()];
  page._saves = null;
  return Object.fromEntries(marks.map((mark) => [mark, false]));
}
