/*
 * Holds the shared logo image and builds the wordmark, trimming the class so that an empty `extra`
 * leaves no space behind.
 */
import { type Html, html } from './html';

export const logo = html`<img class="quilo-logo" src="quilo-logo.png" alt="Logo Quilo" width="302" height="228">`;

export function wordmark(extra = ''): Html {
  return html`<img class="${`quilo-wordmark ${extra}`.trim()}" src="quilo-wordmark.png" alt="Quilo" width="905" height="200">`;
}
