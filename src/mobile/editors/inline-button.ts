import type { Params } from '../../runtime/phone';
import { type Html, html } from '../ui/html';
import type { ContentScreen } from './screens';

/** Opens the editor of that screen inside the card (an `article`) that the button stands in. */
export function inlineButton(label: string, screen: ContentScreen, params: Params = {}): Html {
  return html`<button type="button" class="btn line full" data-inline-editor="${screen}" data-inline-params="${JSON.stringify(params)}" aria-expanded="false">${label}</button>`;
}
