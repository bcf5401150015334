import type { Props } from '../runtime/logic';
import type { areas } from './areas';
import { frame, frameEnd } from './frame/features';
import {
  type Brought,
  each,
  FeatureList,
  type Features,
  forgotten,
  fresh,
  joined,
  type Named,
  shows,
} from './join';
import type { Dialogs, Feature, Patch, Portal, PortalState } from './portal';
import { website } from './website/features';

/** Every feature by its file, in the order in which the templates stand on the page. An area lists its own. */
export const featuresWith = (signedIn: Features): Features => ({
  ...frame,
  ...signedIn,
  ...website,
  ...frameEnd,
});

type AllFeatures = typeof frame & typeof areas & typeof website & typeof frameEnd;

// The page's type follows from the lists, so a list takes no type of its own, not even by `satisfies`.
declare module './portal' {
  interface PortalState extends Brought<AllFeatures, 'state'> {}
  interface PortalMembers extends Brought<AllFeatures, 'fields' | 'methods'> {}
  interface PortalDialogs extends Brought<AllFeatures, 'dialogs'> {}
}

declare const DCLogic: typeof import('../runtime/logic').DCLogic;
/** Evaluates `areas.ts`, which the document carries as text: a visitor pays nothing for it. */
declare const loadAreas: () => { readonly areas: Features };

// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the features bring the members, see `#take`
export class Component extends DCLogic<PortalState> {
  #features = featuresWith({});
  #list = new FeatureList(this.#features);
  #hasAreas = false;
  /** Features that have come since the last render. */
  #unmounted = this.#features;
  /** Who has bound what in the last whole render. */
  #bound: { readonly name: string; readonly feature: Feature; readonly values: object }[] = [];
  /** The features that the last render concerned. */
  #asked: Named = [];
  #left = false;
  #undo: ((() => void) | undefined)[] = [];

  constructor(props?: Props) {
    super(props);
    this.#take(this.#features);
    this.state = { ...this.state, ...this.patchOfFeatures(({ opening }) => opening?.(this)) };
  }

  /** A letter asks only the feature that binds its field: it costs the same in a full page as in an empty one. */
  override renderVals(typedInto?: readonly string[]): object {
    if (this.myRole()) this.bringAreas();
    this.#asked = typedInto ? this.#bindersOf(typedInto) : this.#list.on(this.state.page);
    if (!typedInto) this.#bound = [];
    const bindings = each(this.#asked, (feature, name) => {
      const values = feature.bindings && shows(feature, this) ? feature.bindings(this) : undefined;
      if (values && !typedInto) this.#bound.push({ name, feature, values });
      return values;
    });
    return Object.assign({ hasAreas: this.#hasAreas }, ...bindings);
  }

  override componentDidMount(): void {
    this.#mount();
  }

  override componentDidUpdate(): void {
    this.#mount();
    if (!this.#left) this.#tellShown('updated', this.#asked);
  }

  override componentWillUnmount(): void {
    for (const undo of this.#undo.reverse()) undo?.();
  }

  /** Once somebody is signed in the areas join the page, and stay. */
  bringAreas(): void {
    if (this.#hasAreas) return;
    const { areas } = loadAreas();
    this.#hasAreas = true;
    this.#features = featuresWith(areas);
    this.#list = new FeatureList(this.#features);
    this.#unmounted = { ...this.#unmounted, ...areas };
    // Into the state that is on its way to the next render as well.
    this.setState(this.#take(areas));
  }

  askFeatures<Answer>(ask: (feature: Feature) => Answer): Answer[] {
    return this.#left ? [] : each(this.#list.all, ask);
  }

  patchOfFeatures(ask: (feature: Feature) => Patch | undefined): Patch {
    return Object.assign({}, ...this.askFeatures(ask));
  }

  allDialogs(): Dialogs<string> {
    return this.#list.dialogs;
  }

  isSaving(): boolean {
    return this.askFeatures(({ busy }) => busy?.(this)).includes(true);
  }

  forgetActor(): Patch {
    if (this.myRole()) this.bringAreas();
    const answered = this.patchOfFeatures(({ actorChanged }) => actorChanged?.(this));
    return { ...forgotten(this.#features, this), ...answered };
  }

  enterPage(): void {
    if (!this.#left) this.#tellShown('entered', this.#list.on(this.state.page));
  }

  leave(address: string, how: 'assign' | 'replace' = 'assign'): void {
    this.#left = true;
    // The browser's way back may bring this page to life again as it was.
    addEventListener('pageshow', () => (this.#left = false), { once: true });
    location[how](address);
  }

  /** Makes the features' members the page's, and answers their state. Copies, so that their own values stay as they began. */
  #take(features: Features): Patch {
    const state: Patch = Object.assign({}, fresh(joined(features, 'state')));
    this.state = { ...this.state, ...state };
    // The methods too: a prototype would be laid out anew for each of their hundreds.
    Object.assign(this, fresh(joined(features, 'fields')), joined(features, 'methods'));
    return state;
  }

  #mount(): void {
    const due = Object.entries(this.#unmounted);
    this.#unmounted = {};
    this.#undo.push(...each(due, (feature) => (this.#left ? undefined : feature.mounted?.(this))));
  }

  #bindersOf(names: readonly string[]): Named {
    return this.#bound
      .filter(({ values }) => names.some((name) => name in values))
      .map(({ name, feature }) => [name, feature]);
  }

  #tellShown(hook: 'updated' | 'entered', features: Named): void {
    each(features, (feature) => feature[hook] && shows(feature, this) && feature[hook](this));
  }
}
export interface Component extends Portal {}
