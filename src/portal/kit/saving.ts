/** What the page remembers of its saves. As a feature it tells the dialog and the app of them, for all screens. */
import type { Unread } from '../../common/record';
import type { Patch, Portal, PortalState } from '../portal';
import type { Still } from './load';

/** A yes-or-no member of the state, such as `asgBusy`. A screen declares and reads it; only the kit sets it. */
export type BusyMark = {
  [Name in keyof PortalState]-?: PortalState[Name] extends boolean ? Name : never;
}[keyof PortalState];

export interface Run {
  /** The dialog stays open and the app is not left meanwhile. */
  readonly holds: boolean;
  stopAsked: boolean;
}

/** A write that was not confirmed. */
export interface Attempted {
  /** What the person wanted, as text. */
  readonly said: string;
  readonly opId: string;
  /** What an earlier try turned out to have stored. It stands, also when this one is refused. */
  made: Unread | undefined;
  lost?: Lost | undefined;
}

/** Its answer never came, so it may have been stored all the same. */
export interface Lost {
  readonly repeat: (still: Still) => Promise<unknown>;
  /** A dialog makes its own record, whatever a button of the page behind it has written before. */
  readonly inDialog: boolean;
  /** Whether the page has learned by other ways what became of it. */
  readonly isSettled: () => boolean;
}

interface Saves {
  readonly running: Map<BusyMark, Run>;
  /** The last of each mark and row. */
  readonly attempts: Map<string, Attempted>;
}

interface Fields {
  _saves: Saves | null;
}

export const fields: Fields = { _saves: null };

export function savesOf(page: Portal): Saves {
  page._saves ??= { running: new Map(), attempts: new Map() };
  return page._saves;
}

/** What the next dialog writes is something else, also with the same content. Lists behind it are read again by then. */
export function dialogClosed(page: Portal): Patch {
  savesOf(page).attempts.clear();
  return {};
}

export const busy = (page: Portal): boolean => [...savesOf(page).running.values()].some((run) => run.holds);

export function actorChanged(page: Portal): Patch {
  const marks = [...savesOf(page).running.keys()];
  page._saves = null;
  return Object.fromEntries(marks.map((mark) => [mark, false]));
}
