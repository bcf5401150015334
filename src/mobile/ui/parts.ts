import { hiddenWhen, icon } from './blocks';
import { type Html, html, type Part, trusted } from './html';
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

type Choice = readonly [value: string, label: string];

/** A list filter; `all` is the choice that filters nothing. */
export function choice(
  label: string,
  filter: 'class-filter' | 'status-filter' | 'lesson-filter',
  all: string,
  choices: readonly Choice[],
  chosen = '',
): Html {
  const options = choices.map(
    ([value, text]) =>
      html`<option value="${value}" ${trusted(value === chosen ? 'selected' : '')}>${text}</option>`,
  );
  return html`<label>${label}<select data-${filter}><option value="">${all}</option>${options}</select></label>`;
}

export function emptyLine(text: string, hidden: boolean): Html {
  return html`<div class="empty" data-filter-empty ${hiddenWhen(hidden)}>${text}</div>`;
}
