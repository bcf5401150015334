/** A form of the page, as the engine fills, reads and renews it. */
import { fields, type Unread } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import { dayFirst, dotted } from '../../../common/words';
import type { PhoneRuntime, Route } from '../../../runtime/phone';
import { screenNamed } from '../../../runtime/phone-screens';
import type { Editors } from '../../companions';
import { type Field, fieldsOf, isPicker, isTick, untouched } from '../../ui/form-fields';
import { refuse, type Saved } from '../editor';
import { isInline } from './drafts';
import { type Files, isSameRecord, type OpenForm, type PaintedForm } from './form-saver';
import { showSaving } from './form-state';

/** Null when nobody knows the form's kind. */
export type SaveForm = (
  runtime: PhoneRuntime,
  form: HTMLFormElement,
  context: Unread,
  data: FormData,
) => Promise<Saved | null>;

interface Repainted extends PaintedForm {
  readonly element: HTMLFormElement;
}

export function screenForm(
  app: HTMLElement,
  form: HTMLFormElement,
  runtime: PhoneRuntime,
  render: Editors['render'],
  save: SaveForm,
): OpenForm<Repainted> {
  const kind = text(form.dataset.editor);
  let route = routeOf(form, runtime);

  return {
    kind,
    painted: () => read(untouched(form)),
    typed: () => ({ values: read(form).values, files: filesIn(form) }),

    async repaint(id) {
      if (id) route = { ...route, params: { id } };
      const { user } = runtime.snapshot();
      // A class may gain and lose learners meanwhile: a roll stays that of the ones whom it shows.
      const { uids } = contextOf(form);
      const asked = uids ? { ...route, params: { ...route.params, uids } } : route;
      const page = document.createElement('template');
      page.innerHTML = (user && (await render(runtime, user, asked))) ?? '';
      const forms = [...page.content.querySelectorAll<HTMLFormElement>(`form[data-editor="${kind}"]`)];
      const element = forms.find((one) => id || isSameRecord(contextOf(one), contextOf(form)));
      return element ? { ...read(element), element } : null;
    },

    become({ element }, values, files) {
      const picked = new Map(
        fieldsOf(form).map((field) => [field.name, isPicker(field) ? field.files : null]),
      );
      form.dataset.context = element.dataset.context;
      form.replaceChildren(...element.childNodes);
      globalThis.QuiloUsability?.refresh(app);
      for (const field of fieldsOf(form)) {
        if (!isPicker(field)) fill(field, text(values[field.name]));
        else if (files[field.name]) pick(field, picked.get(field.name) ?? null);
      }
      showSaving(form);
    },

    clashOf({ element }, name) {
      const shown = fieldsOf(element).filter((field) => field.name === name);
      const field = shown.find((one) => !isTick(one) || one.checked) ?? shown[0];
      return { label: field ? labelOf(field) : name, stored: field ? wordsIn(field) : '' };
    },

    async save(attempt, context, values, files) {
      const data = new FormData();
      for (const [name, value] of Object.entries({ ...values, ...files })) data.set(name, value);
      return (await save(attempt, form, context, data)) ?? refuse('Không có thao tác lưu phù hợp.');
    },
  };
}

/** An editor inside a list names its own screen. */
function routeOf(form: HTMLFormElement, runtime: PhoneRuntime): Route {
  const opener =
    isInline(form) && form.closest('article')?.querySelector<HTMLElement>('[data-inline-editor]');
  if (!opener) return runtime.snapshot().route;
  const { inlineEditor, inlineParams } = opener.dataset;
  return { screen: screenNamed(inlineEditor), params: fields(JSON.parse(inlineParams || '{}')) };
}

function contextOf(form: HTMLFormElement): Unread {
  return fields(JSON.parse(form.dataset.context || '{}'));
}

function filesIn(form: HTMLFormElement): Files {
  const pickers = fieldsOf(form).filter(isPicker);
  return Object.fromEntries(pickers.flatMap(({ name, files }) => (files?.[0] ? [[name, files[0]]] : [])));
}

/** Not through `FormData`, which leaves out the fields of a form that is being saved. */
function read(form: HTMLFormElement): PaintedForm {
  const values: Record<string, string> = {};
  for (const field of fieldsOf(form)) {
    const { name } = field;
    if (isPicker(field)) values[name] = field.files?.[0]?.name ?? text(field.dataset.stored);
    else if (!isTick(field) || field.checked) values[name] = field.value;
    else values[name] ??= '';
  }
  return { context: contextOf(form), values };
}

function fill(field: Field, value: string): void {
  const isSame = isTick(field) ? field.checked === (field.value === value) : field.value === value;
  if (isSame || isPicker(field)) return;
  if (isTick(field)) field.checked = !field.checked;
  else field.value = value;
  // What the page derives from a field follows it.
  field.dispatchEvent(new Event('change', { bubbles: true }));
}

function pick(picker: HTMLInputElement, files: FileList | null): void {
  picker.files = files;
  picker.dispatchEvent(new Event('change', { bubbles: true }));
}

function labelOf(field: Field): string {
  const words =
    field.closest('fieldset')?.querySelector('legend') ?? field.closest('label')?.firstChild ?? undefined;
  return trimmed(words?.textContent) || text(field.ariaLabel);
}

/** The field's value as its user reads it. */
function wordsIn(field: Field): string {
  if (field instanceof HTMLSelectElement) return trimmed(field.selectedOptions[0]?.textContent);
  if (isTick(field)) return trimmed(field.closest('label')?.querySelector('b')?.textContent);
  if (isPicker(field)) return text(field.dataset.stored);
  const [date, time] = field.value.split('T');
  const isDated = field.type === 'date' || field.type === 'datetime-local';
  return isDated ? dotted(dayFirst(date), time) : field.value;
}
