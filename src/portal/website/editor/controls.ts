import { entryOf } from '../../../common/record';
import type { ContentDescriptor, Field } from '../../../rules/website/content/field';

export const STATUS_ID = 'oe-site-status';
export const FILE_ID = 'oe-site-img-file';
export const fieldId = (key: string): string => `oe-site-f-${key}`;

export function typeOf(type: string | undefined): ContentDescriptor | undefined {
  return entryOf(globalThis.OESiteContent?.TYPES, type);
}

export function fieldsOf(type: string | undefined): readonly Field[] {
  return typeOf(type)?.fields ?? [];
}

/** The one field of a type that refers to a picture or a PDF. */
export function fileField(type: string | undefined): Field | undefined {
  return fieldsOf(type).find((field) => field.type === 'image' || field.type === 'file');
}

type Control = HTMLInputElement | HTMLSelectElement | HTMLTextAreaElement;

function control(id: string): Control | undefined {
  const found = document.getElementById(id);
  const isControl =
    found instanceof HTMLInputElement ||
    found instanceof HTMLSelectElement ||
    found instanceof HTMLTextAreaElement;
  return isControl ? found : undefined;
}

export const entered = (id: string): string => control(id)?.value ?? '';

export function write(id: string, value: string): void {
  const found = control(id);
  if (found) found.value = value;
}

/** What the form holds now, by field. */
export function typed(type: string): Record<string, string> {
  return Object.fromEntries(fieldsOf(type).map(({ k }) => [k, entered(fieldId(k))]));
}

export function pickedFile(): File | undefined {
  const chooser = control(FILE_ID);
  return chooser instanceof HTMLInputElement ? chooser.files?.[0] : undefined;
}
