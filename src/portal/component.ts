import { bindingsOf, type Features, methodsOf, stateOf } from './join';
import type { Portal, PortalState } from './portal';
import * as home from './website/home';

/**
 * Every feature by its file, in the order in which the templates stand on the page. A new screen is a folder with its
 * files and one line here.
 */
export const features: Features = {
  'website/home': home,
};

declare const DCLogic: typeof import('../runtime/logic').DCLogic;

export class Component extends DCLogic<PortalState> {
  override state = stateOf(features) as PortalState;

  override renderVals(): object {
    return bindingsOf(features, this as unknown as Portal);
  }
}

Object.assign(Component.prototype, methodsOf(features));

/** The names of all bindings, for the build's check of the templates. */
export function offered(): ReadonlySet<string> {
  return new Set(Object.keys(bindingsOf(features, new Component() as unknown as Portal, true)));
}
