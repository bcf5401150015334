import * as account from './frame/account';
import * as child from './frame/child';
import * as chrome from './frame/chrome';
import * as closed from './frame/closed';
import * as developerPages from './frame/developer-pages';
import * as dialog from './frame/dialog';
import * as display from './frame/display';
import * as drawers from './frame/drawers';
import * as familyWatch from './frame/family-watch';
import * as footer from './frame/footer';
import * as gate from './frame/gate';
import * as identity from './frame/identity';
import * as layout from './frame/layout';
import * as lifecycle from './frame/lifecycle';
import * as login from './frame/login';
import * as lostRights from './frame/lost-rights';
import * as navigation from './frame/navigation';
import { neighbours } from './frame/neighbours';
import * as notices from './frame/notices';
import * as origins from './frame/origins';
import * as pickers from './frame/pickers';
import * as placeholder from './frame/placeholder';
import * as records from './frame/records';
import * as requests from './frame/requests';
import * as rightsWatch from './frame/rights-watch';
import * as router from './frame/router';
import * as sharedViews from './frame/shared-views';
import * as staffMenu from './frame/staff-menu';
import * as startData from './frame/start-data';
import * as userWatch from './frame/user-watch';
import { each, joined, offeredBindings, shows } from './join';
import type { Feature, Portal, PortalMembers, PortalState } from './portal';
import * as home from './website/home';

/**
 * Every feature by its file, in the order in which the templates stand on the page. A new screen is a folder with its
 * files and one line here.
 */
export const features = {
  'frame/gate': gate,
  'frame/account': account,
  'frame/records': records,
  'frame/requests': requests,
  'frame/router': router,
  'frame/navigation': navigation,
  'frame/origins': origins,
  'frame/layout': layout,
  'frame/lifecycle': lifecycle,
  'frame/developer-pages': developerPages,
  'frame/identity': identity,
  'frame/start-data': startData,
  'frame/child': child,
  'frame/rights-watch': rightsWatch,
  'frame/user-watch': userWatch,
  'frame/family-watch': familyWatch,
  'frame/lost-rights': lostRights,
  'frame/display': display,
  'frame/shared-views': sharedViews,

  'frame/chrome': chrome,
  'frame/staff-menu': staffMenu,
  'frame/drawers': drawers,
  'frame/notices': notices,
  'frame/login': login,
  'frame/closed': closed,
  'frame/placeholder': placeholder,

  'website/home': home,

  'frame/footer': footer,
  'frame/pickers': pickers,
  'frame/dialog': dialog,
};

declare const DCLogic: typeof import('../runtime/logic').DCLogic;

const state: PortalState = joined(features, 'state');
const members: PortalMembers = { ...joined(features, 'fields'), ...joined(features, 'methods') };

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
