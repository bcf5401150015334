/** A form of the page, as the engine fills, reads and renews it. */
import { typedNumber } from '../../../common/number';
import { fields, type Unread } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import { dayFirst, dotted } from '../../../common/words';
import type { PhoneRuntime, Route } from '../../../runtime/phone';
import { screenNamed } from '../../../runtime/phone-screens';
import type { Editors } from '../../companions';
import { type Field, fieldsOf, isPicker, isTick, untouched } from '../../ui/form-fields';
import { refuse, type Saved } from '../editor';
import { editorForms, isInline } from './drafts';
import { type Files, isSameRecord, type OpenForm, type PaintedForm, type Values } from './form-saver';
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
  /** The whole screen, or the editor inside a list. */
  readonly page: DocumentFragment;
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
  /** Where the screen's markup stands, after what the shell has put before it. */
  const screen = (isInline(form) && form.closest('[data-inline-panel]')) || form.closest('main') || app;

  return {
    kind,
    painted: () => ({ ...read(untouched(form)), beside: besideIn(screen, form) }),
    typed: () => ({ values: read(form).values, files: filesIn(form) }),

    async repaint(id) {
      if (id) route = { ...route, params: { id } };
      const { user } = runtime.snapshot();
      // A class may gain and lose learners meanwhile: a roll stays that of the ones whom it shows.
      const { uids } = contextOf(form);
      const asked = uids ? { ...route, params: { ...route.params, uids } } : route;
      const page = document.createElement('template');
      page.innerHTML = (user && (await render(runtime, user, asked))) ?? '';
      const element = editorsIn(page.content).find(
        (one) => one.dataset.editor === kind && (id || isSameRecord(contextOf(one), contextOf(form))),
      );
      if (!element) return null;
      return { ...read(element), beside: besideIn(page.content, element), element, page: page.content };
    },

    become({ element, page }, values, files) {
      const picked = new Map(
        fieldsOf(form).map((field) => [field.name, isPicker(field) ? field.files : null]),
      );
      form.dataset.context = element.dataset.context;
      form.replaceChildren(...element.childNodes);
      // The form itself stays, as its draft and its later presses belong to it.
      element.replaceWith(form);
      unfold(form);
      const ofShell = [...screen.children].filter((one) => one.matches(shellParts));
      screen.replaceChildren(...ofShell, ...page.childNodes);
      globalThis.QuiloUsability?.refresh(app);
      for (const field of fieldsOf(form)) {
        if (!isPicker(field)) fill(field, text(values[field.name]));
        else if (files[field.name]) pick(field, picked.get(field.name) ?? null);
      }
      showSaving(form);
    },

    changeOf({ element, page }, name) {
      const [own, other] = name.split(besideMark);
      const among = other ? editorsIn(page).find(({ dataset }) => dataset.editor === own) : element;
      const shown = among ? fieldsOf(among).filter((field) => field.name === (other ?? own)) : [];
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

const shellParts = '.demo, .inline-editor-close';
const besideMark = ' > ';

const editorsIn = (page: ParentNode) => [...page.querySelectorAll<HTMLFormElement>(editorForms)];

/** Named after the kinds of their forms. */
function besideIn(page: ParentNode, form: HTMLFormElement): Values {
  const others = editorsIn(page).filter(
    (one) => one !== form && isSameRecord(contextOf(one), contextOf(form)),
  );
  return Object.fromEntries(
    others.flatMap((one) =>
      Object.entries(read(untouched(one)).values).map(([name, value]) => [
        `${one.dataset.editor}${besideMark}${name}`,
        value,
      ]),
    ),
  );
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
function read(form: HTMLFormElement): Omit<PaintedForm, 'beside'> {
  const values: Record<string, string> = {};
  for (const field of fieldsOf(form)) {
    const { name } = field;
    if (isPicker(field)) values[name] = field.files?.[0]?.name ?? text(field.dataset.stored);
    else if (!isTick(field) || field.checked) values[name] = storedAs(field);
    else values[name] ??= '';
  }
  return { context: contextOf(form), values };
}

/** One's own "7,25" or "way-01" would come back from the records as somebody else's "7.25" or "WAY-01". */
function storedAs({ inputMode, autocapitalize, value }: Field): string {
  const number = ['decimal', 'numeric'].includes(inputMode) ? typedNumber(value) : null;
  if (number !== null) return String(number);
  return autocapitalize === 'characters' ? value.toUpperCase() : value;
}

/** What somebody has typed shows, also inside a part that is painted closed. */
function unfold(element: Element): void {
  for (let part = element.closest('details'); part; part = part.parentElement?.closest('details') ?? null)
    part.open = true;
}

function fill(field: Field, value: string): void {
  const isSame = isTick(field) ? field.checked === (field.value === value) : field.value === value;
  if (isSame || isPicker(field)) return;
  if (isTick(field)) field.checked = !field.checked;
  else field.value = value;
  unfold(field);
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
  if (field instanceof HTMLSelectElement) return inLanguage(field.selectedOptions[0]);
  if (isTick(field)) return inLanguage(field.closest('label')?.querySelector('b'));
  if (field.type === 'hidden') return inLanguage(field, field.value);
  if (isPicker(field)) return text(field.dataset.stored);
  const [date, time] = field.value.split('T');
  const isDated = field.type === 'date' || field.type === 'datetime-local';
  return isDated ? dotted(dayFirst(date), time) : field.value;
}

/** Between quotation marks a text is taken for somebody's own, so ours come there translated. */
function inLanguage(element?: Element | null, words = trimmed(element?.textContent)): string {
  const isOwn = element?.matches('[data-no-translate]');
  return (!isOwn && globalThis.QuiloI18n?.translate(words)) || words;
}
