/*
 * Joins the home, item and page descriptors into one table and derives the content type names and
 * their field keys from it, so the compiler follows the table. Beside it stand the order of the
 * tabs, the status labels and the ids that tie a record to its item.
 */
import { text } from '../../../common/text';
import type { SiteContent } from '../../../records';
import type { ContentDescriptor } from './field';
import { homeTypes } from './home-types';
import { itemTypes } from './item-types';
import { pageTypes } from './page-types';

const contentTypes = { ...homeTypes, ...itemTypes, ...pageTypes };

export type ContentType = keyof typeof contentTypes;
export type FieldKey<Type extends ContentType> = (typeof contentTypes)[Type]['fields'][number]['k'];
/** The fields of a type as its form shows them. */
export type Texts<Type extends ContentType> = Readonly<Record<FieldKey<Type>, string>>;

export const TYPES: Readonly<Record<string, ContentDescriptor>> = contentTypes;

/** The order of the editor's tabs. */
export const ORDER: readonly ContentType[] = [
  'home',
  'homeblocks',
  'progcard',
  'pageimg',
  'news',
  'course',
  'plan',
  'promo',
  'job',
  'faq',
  'campus',
  'teacher',
  'about',
  'eco',
  'docpage',
  'docset',
  'docsetpage',
  'pricing',
  'contactpage',
  'coursecommon',
  'hire',
  'quiz',
  'quizres',
  'quizlevel',
  'thanks',
  'policy',
];

/**
 * Only names in ORDER pass, so a type that is in the table but not in ORDER is turned down. Strict
 * equality also keeps out inherited names such as 'constructor'.
 */
export function isContentType(type: unknown): type is ContentType {
  return ORDER.some((name) => name === type);
}

export const STATUS: Readonly<Record<SiteContent['status'], string>> = {
  draft: 'Nháp',
  published: 'Đã công bố',
  archived: 'Đã ẩn',
};

/** `default` stands for a built-in item that has no record. */
export function statusLabel(status: unknown): string {
  if (status === 'default') return 'Có sẵn (đang hiện theo mặc định)';
  if (status === 'draft' || status === 'published' || status === 'archived') return STATUS[status];
  return text(status);
}

/**
 * 'news' and 'n1' give 'news__n1', the shape that slotsOf takes apart again for hidden ids.
 */
export function docId(type: unknown, key: unknown): string {
  return `${text(type)}__${text(key)}`;
}
