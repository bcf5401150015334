/*
 * Builds small pieces of markup that other code finds by attribute. `data-filter` and
 * `data-filter-empty` are what the list filter looks for in a group, and `data-history-tab` with
 * the `history-` ids is what tab switching relies on.
 */
import { hiddenWhen, icon } from './blocks';
import { type Html, html, type Part } from './html';
import type { IconName } from './icons';

export function fact(name: IconName, text: Part): Html {
  return html`<p class="fact">${icon(name)}<span>${text}</span></p>`;
}

export function eyebrow(name: IconName, text: string): Html {
  return html`<p class="eyebrow">${icon(name)}<span>${text}</span></p>`;
}

export function searchField(label: string, placeholder: string): Html {
  return html`<input class="full" type="search" data-filter aria-label="${label}" placeholder="${placeholder}" autocomplete="off">`;
}

export function emptyLine(text: string, hidden: boolean): Html {
  // `hidden` sets only the first state; the filter sets it again from its count of rows.
  return html`<div class="empty" data-filter-empty ${hiddenWhen(hidden)}>${text}</div>`;
}

/** A learner's histories, one to a tab. The first is open. */
export function historyTabs(
  label: string,
  style: string,
  histories: readonly (readonly [name: string, title: string, body: Html])[],
): Html {
  // Each name goes into two ids that tie tab and panel together, so it must be unique on the page.
  const tabs = histories.map(
    ([name, title], index) =>
      html`<button type="button" role="tab" id="history-${name}-tab" data-history-tab="${name}" aria-controls="history-${name}" aria-selected="${String(index === 0)}" tabindex="${index === 0 ? 0 : -1}">${title}</button>`,
  );
  const panels = histories.map(
    ([name, , body], index) =>
      html`<div class="${style}" role="tabpanel" id="history-${name}" aria-labelledby="history-${name}-tab" ${hiddenWhen(index > 0)}>${body}</div>`,
  );
  return html`<div class="ux-tabs" role="tablist" aria-label="${label}">${tabs}</div>${panels}`;
}
