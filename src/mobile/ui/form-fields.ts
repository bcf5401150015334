/** The fields of a form, and whether somebody has typed in them. */
export type Field = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement;

export function fieldsOf(form: HTMLFormElement): readonly Field[] {
  return [...form.querySelectorAll<Field>(':is(input, select, textarea)[name]')];
}

export function isPicker(field: Field): field is HTMLInputElement {
  return field.type === 'file';
}

export function isTick(field: Field): field is HTMLInputElement {
  return field.type === 'checkbox' || field.type === 'radio';
}

/** A copy of the form as it was painted. */
export function untouched(form: HTMLFormElement): HTMLFormElement {
  const copy = document.importNode(form, true);
  copy.reset();
  return copy;
}

export function isTouched(form: HTMLFormElement): boolean {
  const stateOf = (field: Field | undefined) => field && (isTick(field) ? field.checked : field.value);
  const first = fieldsOf(untouched(form));
  return fieldsOf(form).some((field, index) => stateOf(field) !== stateOf(first[index]));
}
