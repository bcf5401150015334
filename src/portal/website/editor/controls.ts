import { entryOf } from '../../../common/record';
import type { ContentDescriptor, Field } from '../../../rules/website/content/field';
import { form } from '../../kit/form';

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

/** The fields that the dialog shows for a type. */
export function formOf(type: string | undefined) {
  return form(Object.fromEntries(fieldsOf(type).map(({ k }) => [k, fieldId(k)])));
}
