import type { Portal } from '../portal';

/**
 * Whether the top of the page has been drawn. What lies below the first screen waits for that, so that a slow phone shows
 * its first words in half the time.
 */
export const state = { isPainted: false };

export function mounted(page: Portal): undefined {
  // The second frame begins once the first one is on the screen.
  requestAnimationFrame(() =>
    requestAnimationFrame(() => setTimeout(() => page.setState({ isPainted: true }))),
  );
}

export const sharesBindings = true;

export function bindings({ state: { isPainted } }: Portal) {
  return { isPainted };
}
