import type { Pages } from '../portal';

/** The home page. Its sections stand in `home/`, each with its own texts, and fill this frame in the page's order. */
export const pages: Pages = ['home'];

export function bindings() {
  return { isHome: true };
}
