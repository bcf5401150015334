import { frame, frameEnd } from './frame/features';
import { neighbours } from './frame/neighbours';
import { type Brought, each, joined, offeredBindings, shows } from './join';
import type { Feature, Portal, PortalMembers, PortalState } from './portal';
import { website } from './website/features';

/** Every feature by its file, in the order in which the templates stand on the page. An area lists its own. */
export const features = { ...frame, ...website, ...frameEnd };

// The page's type follows from the lists, so a list takes no type of its own, not even by `satisfies`.
declare module './portal' {
  interface PortalState extends Brought<typeof features, 'state'> {}
  interface PortalMembers extends Brought<typeof features, 'fields' | 'methods'> {}
}

declare const DCLogic: typeof import('../runtime/logic').DCLogic;

const state: PortalState = joined(features, 'state');
const members: PortalMembers = joined(features, 'fields', 'methods');

// biome-ignore lint/suspicious/noUnsafeDeclarationMerging: the members stand on the prototype, see below
export class Component extends DCLogic<PortalState> {
  override state: PortalState = structuredClone(state);
  #left = false;
  #undo: ((() => void) | undefined)[] = [];

  override renderVals(): object {
    return Object.assign(
      {},
      ...each(features, (feature) => shows(feature, this) && feature.bindings?.(this)),
    );
  }

  override componentDidMount(): void {
    this.#undo = this.#each((feature) => feature.mounted?.(this));
  }

  override componentDidUpdate(): void {
    this.#each((feature) => shows(feature, this) && feature.updated?.(this));
  }

  override componentWillUnmount(): void {
    for (const undo of this.#undo.reverse()) undo?.();
  }

  hasScreen(page: string): boolean {
    return this.#some(({ pages }) => pages?.includes(page));
  }

  isSaving(): boolean {
    return this.#some(({ busy }) => busy?.(this));
  }

  forgetActor(): Partial<PortalState> {
    return Object.assign({}, ...this.#each(({ actorChanged }) => actorChanged?.(this)));
  }

  forgetDialog(kind: string): Partial<PortalState> {
    return Object.assign({}, ...this.#each(({ dialogClosed }) => dialogClosed?.(this, kind)));
  }

  forgetChild(): void {
    this.#each(({ childChanged }) => childChanged?.(this));
  }

  enterPage(): void {
    this.#each((feature) => shows(feature, this) && feature.entered?.(this));
  }

  leave(address: string, how: 'assign' | 'replace' = 'assign'): void {
    this.#left = true;
    // The browser's way back may bring this page to life again as it was.
    addEventListener('pageshow', () => (this.#left = false), { once: true });
    location[how](address);
  }

  #some(test: (feature: Feature) => boolean | undefined): boolean {
    return this.#each(test).includes(true);
  }

  #each<T>(ask: (feature: Feature) => T): T[] {
    return this.#left ? [] : each(features, ask);
  }
}
export interface Component extends Portal {}

Object.assign(Component.prototype, neighbours, members);

/** The names of all bindings, for the build's check of the templates. */
export function offered(): ReadonlySet<string> {
  return offeredBindings(features, new Component());
}
