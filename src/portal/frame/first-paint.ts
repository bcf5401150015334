import { scriptsHaveRun } from '../kit/scripts';
import type { Portal } from '../portal';

/**
 * Whether the top of the page has been drawn. What lies below the first screen waits for that, so that a slow phone shows
 * its first words in half the time, and for the provider, whose published news would else push the built-in ones aside.
 */
export const state = { isPainted: false };

export function mounted(page: Portal): undefined {
  const goOn = () => page.setState({ isPainted: true });
  // The second frame begins once the first one is on the screen.
  scriptsHaveRun().then(() => requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(goOn))));
}

export function bindings({ state: { isPainted } }: Portal) {
  return { isPainted };
}
