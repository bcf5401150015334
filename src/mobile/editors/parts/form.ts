/** The editors' forms and fields. Their markup is what the engine reads. */
import type { Unread } from '../../../common/record';
import { text } from '../../../common/text';
import { icon } from '../../ui/blocks';
import { type Choice, options } from '../../ui/choices';
import { type Html, html, type Part } from '../../ui/html';
import type { EditorKind } from '../editor';

export const noFile = 'Chưa chọn tệp';

/** The button keeps its label in `data-label` too: its text may stand translated when a save begins. */
export function form(kind: EditorKind, context: Unread, body: Part, label: string): Html {
  return html`<form class="card editor-form" data-editor="${kind}" data-context="${JSON.stringify(context)}">
    ${body}
    <p class="form-error" data-form-error role="alert"></p>
    <button type="submit" class="btn full" data-label="${label}">${label}</button>
  </form>`;
}

const inputs = {
  text: html`type="text"`,
  code: html`type="text" autocapitalize="characters"`,
  email: html`type="email"`,
  date: html`type="date"`,
  time: html`type="time"`,
  dateTime: html`type="datetime-local"`,
  // A phone that is set to English would drop the comma of a number field: 6,5 became 65.
  decimal: html`type="text" inputmode="decimal"`,
  // Any step, so that the form itself says what is wrong with 1.5, in its own words.
  number: html`type="number" step="any" inputmode="numeric"`,
  wholeNumber: html`type="number" step="1" inputmode="numeric"`,
};

export function field(label: string, name: string, value: unknown, type: keyof typeof inputs = 'text'): Html {
  return html`<label>${label}<input ${inputs[type]} name="${name}" value="${text(value)}" autocomplete="off"></label>`;
}

/** An instant as a date-and-time field wants it: in the device's own time, without a zone. */
export function deviceTime(ms: number | null): string {
  if (ms === null) return '';
  return new Date(ms - new Date(ms).getTimezoneOffset() * 60_000).toISOString().slice(0, 16);
}

export function textArea(label: string, name: string, value: unknown): Html {
  // The parser drops the first line break of a text area: this one, so that the text keeps its own.
  return html`<label>${label}<textarea name="${name}" rows="3">\n${text(value)}</textarea></label>`;
}

/** The engine looks in `data-stored` for the name of the file that a new one would replace. */
export function fileField(label: string, attributes?: Html): Html {
  return html`<label>${label}<span class="file-picker">
    <span class="file-face" aria-hidden="true">${icon('folder_open')}Chọn tệp</span>
    <input type="file" name="file" aria-label="Chọn tệp: ${label}"${attributes && html` ${attributes}`}>
    <span data-file-name aria-live="polite">${noFile}</span>
  </span></label>`;
}

export function replacing(fileName: unknown): Html {
  return html`data-stored="${text(fileName)}"`;
}

export function select(label: string, name: string, choices: readonly Choice[], chosen?: unknown): Html {
  return html`<label>${label}<select name="${name}">${options(choices, chosen)}</select></label>`;
}

export const publishChoices: readonly Choice[] = [
  ['draft', 'Lưu nháp'],
  ['published', 'Công bố'],
];

export function confirmation(label: string): Html {
  return html`<label class="check"><input type="checkbox" name="confirmed" value="yes"><span>${label}</span></label>`;
}

/** Out of sight until a save is refused for want of it. */
export function agreement(name: string, label: string): Html {
  return html`<label class="check agreement"><input type="checkbox" name="${name}" value="yes"><span>${label}</span></label>`;
}

/** Something that a press depends on and no field changes: when a colleague has changed it, the engine tells. */
export function fact(label: string, name: string, value: unknown, attributes?: Html): Html {
  return html`<input type="hidden" name="${name}" value="${text(value)}" aria-label="${label}" ${attributes}>`;
}

/** One in somebody's own words, such as a name. */
export function ownFact(label: string, name: string, value: unknown): Html {
  return fact(label, name, value, html`data-no-translate`);
}

export function note(words: Part): Html {
  return html`<p class="muted">${words}</p>`;
}

/** Two short fields side by side. */
export function pair(first: Html, second: Html): Html {
  return html`<div class="field-pair">${first}${second}</div>`;
}
