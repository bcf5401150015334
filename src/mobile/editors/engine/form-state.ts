/** How a form shows that it is being saved, and why it was not. */
import { fields } from '../../../common/record';
import { text } from '../../../common/text';
import { messageOf } from '../../ui/notice';

const gap = 12;

const submitOf = (form: HTMLFormElement) => form.querySelector<HTMLButtonElement>('button[type=submit]');
const errorSlotOf = (form: HTMLFormElement) => form.querySelector('[data-form-error]');

const controls = 'input, select, textarea, button[type=submit]';

export function showSaving(form: HTMLFormElement): void {
  clearError(form);
  form.ariaBusy = 'true';
  submitOf(form)?.replaceChildren('Đang lưu…');
  for (const control of form.querySelectorAll<HTMLInputElement>(controls)) control.disabled = true;
}

/** `hadFocus`: a disabled control has lost it. The button gets it back: a field would bring up the keyboard over the error. */
export function showIdle(form: HTMLFormElement, hadFocus: boolean): void {
  const submit = submitOf(form);
  form.ariaBusy = null;
  submit?.replaceChildren(submit.dataset.label ?? '');
  for (const control of form.querySelectorAll<HTMLInputElement>(controls)) control.disabled = false;
  if (hadFocus) submit?.focus({ preventScroll: true });
}

export function clearError(form: HTMLFormElement): void {
  errorSlotOf(form)?.replaceChildren();
  for (const field of form.querySelectorAll('[aria-invalid]')) field.ariaInvalid = null;
}

export function showError(form: HTMLFormElement, error: unknown): void {
  // A line each, which is how they are translated.
  const lines = messageOf(error)
    .split('\n')
    .map((words) => Object.assign(document.createElement('span'), { textContent: words }));
  errorSlotOf(form)?.replaceChildren(...lines);
  const field = form.elements.namedItem(text(fields(error).field));
  if (field instanceof Element) field.ariaInvalid = 'true';
  requestAnimationFrame(() => revealError(form));
}

function revealError(form: HTMLFormElement): void {
  const error = errorSlotOf(form)?.getBoundingClientRect();
  const submit = submitOf(form)?.getBoundingClientRect();
  if (!form.isConnected || !error || !submit) return;
  const bar = document.querySelector('#app > nav')?.getBoundingClientRect();
  const band = {
    top: (document.querySelector('header')?.getBoundingClientRect().bottom ?? 0) + gap,
    bottom: (bar?.height ? bar.top : window.innerHeight) - gap,
  };
  window.scrollBy({
    top: distanceInto(band, { top: error.top, bottom: submit.bottom }),
    behavior: 'instant',
  });
}

type Stretch = Readonly<{ top: number; bottom: number }>;

/** The shortest scroll that brings the span into the band; of a span that is too tall, its top. */
export function distanceInto(band: Stretch, span: Stretch): number {
  const fits = span.bottom - span.top <= band.bottom - band.top;
  if (!fits || span.top < band.top) return span.top - band.top;
  return Math.max(0, span.bottom - band.bottom);
}
