/** What a select offers, in a form or as a list's filter. */
import { text } from '../../common/text';
import { flag } from './blocks';
import { type Html, html } from './html';

export type Choice = readonly [value: string, label: string, attributes?: Html];

/** A choice whose label somebody wrote: a name, a class code. */
export function ownChoice(value: unknown, label: unknown, attributes?: Html): Choice {
  return [text(value), text(label), html`data-no-translate ${attributes}`];
}

export function options(choices: readonly Choice[], chosen?: unknown): readonly Html[] {
  return choices.map(
    ([value, label, attributes]) =>
      html`<option value="${value}" ${attributes} ${flag('selected', value === text(chosen))}>${label}</option>`,
  );
}

/** `all` is the choice that filters nothing. */
export function filterSelect(
  label: string,
  filter: 'status' | 'course' | 'class' | 'student' | 'lesson',
  all: string,
  choices: readonly Choice[],
  chosen?: string,
): Html {
  return html`<label>${label}<select data-${filter}-filter>${options([['', all], ...choices], chosen)}</select></label>`;
}
