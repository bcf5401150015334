import { scriptsHaveRun } from '../kit/scripts';
import type { Portal } from '../portal';

/**
 * Whether the top of the page has been drawn. What lies below the first screen waits for that, so that a slow phone shows
 * its first words in half the time, and for the provider, whose published news would else push the built-in ones aside.
 * Whoever asks for something there has it at once: see `scrollToId`.
 */
export const state = { isPainted: false };

export function mounted(page: Portal): () => void {
  const goOn = () => page.setState({ isPainted: true });
  // The second frame begins once the first one is on the screen.
  scriptsHaveRun().then(() => requestAnimationFrame(() => requestAnimationFrame(() => setTimeout(goOn))));
  // The browser knows no place yet for a plain link to a section. Once it does, it would take the focus from a field there.
  const seek = (event: Event) => {
    const link = event.target instanceof Element && event.target.closest<HTMLAnchorElement>('a[href^="#"]');
    if (page.state.isPainted || !link || !link.hash) return;
    event.preventDefault();
    page.scrollToId(link.hash.slice(1));
  };
  document.addEventListener('click', seek);
  return () => document.removeEventListener('click', seek);
}

export function bindings({ state: { isPainted } }: Portal) {
  return { isPainted };
}
