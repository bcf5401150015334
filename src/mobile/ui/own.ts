import { text } from '../../common/text';
import { type Html, html } from './html';

/** What somebody wrote, which is never translated; without it, the app's own words for its absence. */
export function own(written: unknown, otherwise = ''): Html {
  return text(written)
    ? html`<span data-no-translate>${text(written)}</span>`
    : html`<span>${otherwise}</span>`;
}
