/**
 * The one page object. Whatever a listed feature exports as `state`, `fields` and `methods` joins these interfaces, so
 * that `this.loadSessions()` is typed everywhere without features importing each other.
 */
import type { DCLogic } from '../runtime/logic';
import type { Neighbours } from './frame/neighbours';

/** What a change of makes the page draw itself again. */
// biome-ignore lint/suspicious/noEmptyInterface: features extend it
export interface PortalState {}

/** The methods and fields of the page. */
// biome-ignore lint/suspicious/noEmptyInterface: features extend it
export interface PortalMembers {}

export interface Portal
  extends DCLogic<PortalState>,
    PortalMembers,
    Seam,
    Omit<Neighbours, keyof PortalMembers> {}

/** What the page object does with its features as a whole. */
export interface Seam {
  /** Whether a feature brings the screen of this page. */
  hasScreen(page: string): boolean;
  /** Whether any feature has a save running. */
  isSaving(): boolean;
  /** Tells every feature that another user, or none, is signed in, and answers what the state falls back to. */
  forgetActor(): Partial<PortalState>;
  /** Tells every feature that a dialog of this kind closes, and answers what the state falls back to. */
  forgetDialog(kind: string): Partial<PortalState>;
  /** Makes the loads of the learner or child in view late. */
  forgetChild(): void;
  /** Tells the features that show now that another page has come into view. */
  enterPage(): void;
  /** Goes to another address. Until it has loaded, no feature acts on this page any more. */
  leave(address: string, how?: 'assign' | 'replace'): void;
}

/**
 * A file that brings a part of the page. Its template and styles stand beside it, as `.html` and `.css`. All members
 * are optional. What several features bring runs in the order of the page's list.
 *
 * ```ts
 * interface State { schedRows: readonly Row<Session>[] | null }
 * export const state: State = { schedRows: null };
 * export const fields = { _schedReq: 0 };
 * export const pages = ['adminSchedule'];
 * export const methods = { async loadSessions(this: Portal): Promise<void> { … } };
 * export function bindings(page: Portal) { return { schedDays: … }; }
 * export function updated(page: Portal): void { if (!page.state.schedRows) page.loadSessions(); }
 * ```
 */
export interface Feature {
  readonly state?: object;
  /** What the page remembers beside its state, such as request counters: a change draws nothing. */
  readonly fields?: object;
  readonly methods?: object;

  /** The pages whose screen this is. It shows there once the user may open them. */
  readonly pages?: readonly string[];
  /** Whether it shows, for what isn't told by the page alone. Without this and `pages` it always does. */
  readonly shows?: (page: Portal) => boolean;
  /**
   * What its template reads, computed only while it shows. A name of a hidden feature is absent, so an `sc-if` around
   * the template needs no more than one of them. Must answer the same names on an empty page.
   *
   * `npm test` checks the template against these, the frame's and the shared ones. No two features bind one name, so a
   * screen does well to bind a single object, `{ rooms: { rows, add } }`, and to stand in `<sc-if value="{{ rooms }}">`.
   */
  readonly bindings?: (page: Portal) => object;
  /** Every template in this file's folder and below may read its bindings. The frame's need not say so. */
  readonly sharesBindings?: true;

  /** Once the page stands: listeners and timers. What it answers undoes them when the page goes. */
  readonly mounted?: (page: Portal) => (() => void) | undefined;
  /** Another page has come into view, and it shows there. */
  readonly entered?: (page: Portal) => void;
  /** After every render in which it shows: start the loads that are still missing, fill fields that have appeared. */
  readonly updated?: (page: Portal) => void;
  /** Whether it is saving, so that its dialog must stay open and the app must not be left. */
  readonly busy?: (page: Portal) => boolean;
  /**
   * Another user, or none, is signed in: forget what `fields` keep, answer what the state falls back to. Answers of
   * `load` are late by themselves.
   */
  readonly actorChanged?: (page: Portal) => Partial<PortalState> | undefined;
  /** A dialog of this kind closes, by whatever way: drop its draft, answer what the state falls back to. */
  readonly dialogClosed?: (page: Portal, kind: string) => Partial<PortalState> | undefined;
  /** Another child is in view, or a class was lost: make loads of a learner's data late. */
  readonly childChanged?: (page: Portal) => void;
}
