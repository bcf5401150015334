import type { Props } from '../runtime/logic';
import { areas } from './areas';
import { frame, frameEnd } from './frame/features';
import { type Brought, each, forgotten, fresh, joined, offeredBindings, shows } from './join';
import type { Feature, Patch, Portal, PortalMembers, PortalState } from './portal';
import { website } from './website/features';

/** Every feature by its file, in the order in which the templates stand on the page. An area lists its own. */
export const features = { ...frame, ...areas, ...website, ...frameEnd };

// The page's type follows from the lists, so a list takes no type of its own, not even by `satisfies`.
declare module './portal' {
  interface PortalState extends Brought<typeof features, 'state'> {}
  interface PortalMembers extends Brought<typeof features, 'fields' | 'methods'> {}
  interface PortalDialogs extends Brought<typeof features, 'dialogs'> {}
}

declare const DCLogic: typeof import('../runtime/logic').DCLogic;

const state: PortalState = joined(features, 'state');
const members: PortalMembers = joined(features, 'fields', 'methods');
// Refuses a kind of dialog that two features claim.
joined(features, 'dialogs');

// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the members stand on the prototype, see below
export class Component extends DCLogic<PortalState> {
  override state: PortalState = structuredClone(state);
  #left = false;
  #undo: ((() => void) | undefined)[] = [];

  constructor(props?: Props) {
    super(props);
    // Copies, so that the features' own values stay as they began.
    Object.assign(this, fresh(joined(features, 'fields')));
  }

  override renderVals(): object {
    return Object.assign(
      {},
      ...each(features, (feature) => shows(feature, this) && feature.bindings?.(this)),
    );
  }

  override componentDidMount(): void {
    this.#undo = this.askFeatures((feature) => feature.mounted?.(this));
  }

  override componentDidUpdate(): void {
    this.askFeatures((feature) => shows(feature, this) && feature.updated?.(this));
  }

  override componentWillUnmount(): void {
    for (const undo of this.#undo.reverse()) undo?.();
  }

  askFeatures<Answer>(ask: (feature: Feature) => Answer): Answer[] {
    return this.#left ? [] : each(features, ask);
  }

  patchOfFeatures(ask: (feature: Feature) => Patch | undefined): Patch {
    return Object.assign({}, ...this.askFeatures(ask));
  }

  hasScreen(page: string): boolean {
    return this.#some(({ pages }) => pages?.some((key) => key === page));
  }

  isSaving(): boolean {
    return this.#some(({ busy }) => busy?.(this));
  }

  forgetActor(): Patch {
    const answered = this.patchOfFeatures(({ actorChanged }) => actorChanged?.(this));
    return { ...forgotten(features, this), ...answered };
  }

  enterPage(): void {
    this.askFeatures((feature) => shows(feature, this) && feature.entered?.(this));
  }

  leave(address: string, how: 'assign' | 'replace' = 'assign'): void {
    this.#left = true;
    // The browser's way back may bring this page to life again as it was.
    addEventListener('pageshow', () => (this.#left = false), { once: true });
    location[how](address);
  }

  #some(test: (feature: Feature) => boolean | undefined): boolean {
    return this.askFeatures(test).includes(true);
  }
}
export interface Component extends Portal {}

Object.assign(Component.prototype, members);

/** The names of all bindings, for the build's check of the templates. */
export function offered(): ReadonlySet<string> {
  return offeredBindings(features, new Component());
}
