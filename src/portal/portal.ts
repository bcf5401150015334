/**
 * The portal is one page object, made of features. A feature is a `.ts` file, with its template and styles beside it as
 * `.html` and `.css`, and a line in its area's `features.ts`. Its state, members and dialogs are then typed on the whole
 * page. `README.md` builds one; `Feature`, below, lists all that it may export.
 *
 * Features never import each other: they meet on the page object. The frame calls no area by name; it tells all features
 * what has happened, and so also works for a visitor, who has no areas.
 *
 * A template shows where its feature stands in the list, or inside the frame through `<template slot="…">`: `dialog-head`,
 * `dialog-body` and `dialog-foot` (under `modalIsRoom`), `return-links` (ways back that float over every page) and
 * `portal-footer`. A picker is a binding: see `frame/dialog/picker.ts`.
 */
import type { Row, SignedUser } from '../provider/contract';
import type { ClassRecord } from '../records';
import type { DCLogic } from '../runtime/logic';
import type { PageKey } from './pages';

export type { PageKey };

/** The page draws itself again whenever this changes. */
// biome-ignore lint/suspicious/noEmptyInterface: features extend it
export interface PortalState {}

/** The methods and fields of the page. */
// biome-ignore lint/suspicious/noEmptyInterface: features extend it
export interface PortalMembers {}

/** The page's dialogs by their kind. */
// biome-ignore lint/suspicious/noEmptyInterface: features extend it
export interface PortalDialogs {}

export interface Portal extends DCLogic<PortalState>, PortalMembers, Seam {}

/** A change of the state. Where a feature answers one, the frame sets all features' answers in one render. */
export type Patch = Partial<PortalState>;

export type Pages = readonly PageKey[];

/** What the page object does with its features as a whole. */
export interface Seam {
  /** Asks every feature in turn, shown or not. One that fails is left out. */
  askFeatures<Answer>(ask: (feature: Feature) => Answer): Answer[];
  /** The same, with their answers merged. */
  patchOfFeatures(ask: (feature: Feature) => Patch | undefined): Patch;
  /** The dialogs of all features by their kind. */
  allDialogs(): Dialogs<string>;
  /** Whether any feature has a save running. */
  isSaving(): boolean;
  /** Tells every feature that another user, or none, is signed in, and answers what the state falls back to. */
  forgetActor(): Patch;
  /** Tells the features that show now that another page has come into view. */
  enterPage(): void;
  /** Goes to another address. Until it has loaded, no feature acts on this page any more. */
  leave(address: string, how?: 'assign' | 'replace'): void;
}

/** All that a feature may export; it needs none of it. What several features bring runs in the order of the page's list. */
export interface Feature extends Contents, Lifecycle, Input, Rights {}

interface Contents {
  /**
   * When another user signs in, or none, an area's state and fields go back to these values by themselves. Only the frame
   * and the public website keep theirs.
   */
  readonly state?: object;
  /**
   * What the page remembers beside its state: a change draws nothing. Request counters, whose names end in `Req`, `Seq`,
   * `Gen` or `Epoch`, never go back: they rise, so that the last user's answers are late.
   */
  readonly fields?: object;
  readonly methods?: object;
  readonly dialogs?: Dialogs<string>;

  /** The pages whose screen this is. It shows there once the user may open them. */
  readonly pages?: Pages;
  /** Whether it shows, for what isn't told by the page alone. Without this and `pages` it always does. */
  readonly shows?: (page: Portal) => boolean;
  /**
   * What its template reads, computed only while it shows. A name of a hidden feature is absent, so an `sc-if` around
   * the template needs no more than one of them. Must answer the same names on an empty page. After a letter only the
   * feature that binds its field is asked; the others follow when the typing pauses.
   *
   * `npm test` checks the template against these, the frame's and the shared ones. No two features bind one name, so a
   * screen does well to bind a single object, `{ rooms: { rows, add } }`, and to stand in `<sc-if value="{{ rooms }}">`.
   */
  readonly bindings?: (page: Portal) => object;
  /** Every template in this file's folder and below may read its bindings. The frame's need not say so. */
  readonly sharesBindings?: true;
}

interface Lifecycle {
  /**
   * For the frame and the website: state that the address or the window decides. The first render has it, so that no
   * wrong screen is drawn only to be replaced.
   */
  readonly opening?: (page: Portal) => Patch | undefined;
  /** Once the page stands: listeners and timers. What it answers undoes them when the page goes. */
  readonly mounted?: (page: Portal) => (() => void) | undefined;
  /**
   * A user has signed in, or an administrator has written something: load what is needed on every page. `still` tells
   * whether an answer may be shown, as `load` wants it.
   */
  readonly started?: (page: Portal, user: SignedUser, still: () => boolean) => void;
  /** Another page has come into view, and it shows there. */
  readonly entered?: (page: Portal) => void;
  /** A link to this page is followed, perhaps from that very page. */
  readonly linkFollowed?: (page: Portal, to: PageKey) => void;
  /** After every render in which it shows: start the loads that are still missing, fill fields that have appeared. */
  readonly updated?: (page: Portal) => void;
  /**
   * Another user, or none, is signed in, and the fields are about to go back: end watches and timers, release files.
   * Answers of `load` are late by themselves.
   */
  readonly actorChanged?: (page: Portal) => Patch | undefined;
}

interface Input {
  /** Whether it is saving, so that its dialog must stay open and the app must not be left. */
  readonly busy?: (page: Portal) => boolean;
  /** For a feature that adds to a dialog of another file: that dialog closes. A dialog's own feature has `closed`. */
  readonly dialogClosed?: (page: Portal, kind: DialogKind) => Patch | undefined;
  /** Escape outside a dialog: what closes its topmost panel, if one is open. Only the first feature's is done. */
  readonly onEscape?: (page: Portal) => (() => void) | undefined;
  /** Input on the page itself, outside any dialog, which the app asks about before it goes back or changes the user. */
  readonly pageInput?: {
    readonly isUnsaved: (page: Portal) => boolean;
    readonly isSaving: (page: Portal) => boolean;
    readonly discarded: (page: Portal) => Patch;
  };
}

/** What a teacher, learner or parent may see can change while the page is open. An administrator hears none of this. */
interface Rights {
  /** The classes of the user, or of the child that has come into view, stand in `fbClasses`. */
  readonly classesLoaded?: (page: Portal) => void;
  /** The classes were read once more, as on the way back to the window. The answer is set together with them. */
  readonly classesReread?: (now: PortalState, classes: readonly Row<ClassRecord>[]) => Patch | undefined;
  /**
   * Only these classes are allowed now: drop what it holds of others. Where that is a class that the user has open, name
   * it as `lost`, and the frame says why it has gone.
   */
  readonly classesAllowed?: (page: Portal, allowed: readonly ClassRecord['code'][]) => Dropped | undefined;
  /**
   * The classes in view have become others, by whatever way. What it holds was read, or refused, for those before: read it
   * again. The kit's loads do so by themselves.
   */
  readonly classesChanged?: (page: Portal, classes: readonly ClassRecord['code'][]) => void;
  /** Some class was lost, whichever: drop what can't be told apart by class. */
  readonly classLost?: (page: Portal) => Patch;
  /** Rights may differ from those that the screen was loaded with; a substitute's also while the classes stay the same. */
  readonly rightsInDoubt?: (page: Portal, classes: 'same' | 'other') => void;
  /** A parent has another child in view, or none, by whatever way: drop what it holds of the last one. */
  readonly childChanged?: (page: Portal) => Patch | undefined;
  /** With every change of child and loss of a class: raise its request counters and clear its marks of running loads. */
  readonly loadsOutdated?: (page: Portal) => void;
}

export interface Dropped {
  readonly patch: Patch;
  readonly lost?: ClassRecord['code'];
}

/** A kind that ends in a colon is about one record, and opens with its id: `grade:` as `grade:A1`. */
export type DialogKind = keyof PortalDialogs;

/** What `openModal` takes and `state.modal` holds. */
export type Modal = {
  [Kind in DialogKind]: Kind extends `${string}:` ? `${Kind}${string}` : Kind;
}[DialogKind];

export type Dialogs<Kind extends string> = Readonly<Record<Kind, Dialog>>;

export type Tone = 'warn' | 'danger' | 'info';

/** One kind of dialog. The frame draws its heading and guards its closing; body and footer are the feature's template. */
export interface Dialog {
  readonly title: string | ((page: Portal) => string);
  readonly lead?: string | ((page: Portal) => string);
  /** `s` is 460 px wide, `m` 620, `l` 820. */
  readonly size: 's' | 'm' | 'l';
  /** The small line above the title, and its colour. */
  readonly kicker: string;
  readonly tone?: Tone | ((page: Portal) => Tone);

  /** Writes into its fields once they stand, unless `openModal` was given a fill of its own. */
  readonly fill?: (page: Portal) => void;
  /** Whether it must stay open for a reason that it shows itself. */
  readonly staysOpen?: (page: Portal) => boolean;
  /** The dialog that it has interrupted, whose input is still held: leaving this one leads back there. */
  readonly leadsBackTo?: (page: Portal) => Modal | '';
  /** Its form shows that it is saving, so the frame adds no note when it refuses to close. */
  readonly tellsOfSaving?: true;
  /** It closes, by whatever way: drop its draft. Not when another dialog opens in its place. */
  readonly closed?: (page: Portal) => Patch | undefined;
}
