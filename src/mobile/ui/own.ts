import { text } from '../../common/text';
import { type Html, html } from './html';

/** What somebody wrote, which is never translated; without it, the app's own words for its absence. */
export function own(written: unknown, otherwise = ''): Html {
  return text(written)
    ? html`<span data-no-translate>${text(written)}</span>`
    : html`<span>${otherwise}</span>`;
}

/** For an element whose label has somebody's words in its middle, where `own` cannot stand: an `aria-label`, a sentence. */
export function naming(written: unknown): Html {
  return html`data-own-words="${text(written)}"`;
}
