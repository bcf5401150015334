/**
 * The one page object. Features extend these interfaces with their own state, methods and bindings, so that
 * `this.loadSessions()` is typed everywhere without features importing each other.
 */
import type { DCLogic } from '../runtime/logic';

// biome-ignore lint/suspicious/noEmptyInterface: features extend it
export interface PortalState {}

// biome-ignore lint/suspicious/noEmptyInterface: features extend it
export interface PortalBindings {}

export interface Portal extends DCLogic<PortalState> {}

/** A file that brings a part of the page. Its screen's template and styles stand beside it, as `.html` and `.css`. */
export interface Feature {
  readonly state?: object;
  readonly methods?: object;
  /** Whether its screen shows; its bindings are computed only then. Without it they always are. */
  readonly shows?: (page: Portal) => boolean;
  readonly bindings?: (page: Portal) => object;
}
