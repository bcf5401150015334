import { finite } from '../../../common/number';
import { fields, filled, type Loose, list, type Rows } from '../../../common/record';
import { text } from '../../../common/text';
import type { SiteContent } from '../../../records';
import { type ContentType, docId } from './types';

/** What the records say of one item. One that is not published takes a built-in item off the website. */
export interface Slot {
  readonly type: string;
  readonly key: string;
  readonly published: boolean;
  readonly data: Readonly<Record<string, string>>;
  readonly order: number;
}

export interface Slots {
  of(type: ContentType, key: string): Slot | undefined;
  /** The published records of the type whose key no built-in item has. */
  added(type: ContentType, builtin: readonly { readonly key: string }[]): readonly Slot[];
}

/**
 * Visitors cannot read unpublished records, so the hidden ids stand in for them. A published record beats both, even
 * while its id is still listed as hidden.
 */
export function slotsOf(records: Rows<Loose<SiteContent>>, hiddenIds: unknown): Slots {
  const slots = new Map<string, Slot>();
  for (const id of list(hiddenIds).map(text)) {
    const [, type, key] = /^([a-z]+)__([a-z0-9-]+)$/.exec(id) ?? [];
    if (type && key) slots.set(id, { type, key, published: false, data: {}, order: 0 });
  }
  for (const record of filled(records)) {
    const published = record.status === 'published';
    const id = docId(record.type, record.key);
    if (!published && slots.has(id)) continue;
    slots.set(id, {
      type: text(record.type),
      key: text(record.key),
      published,
      data: Object.fromEntries(Object.entries(fields(record.data)).map(([key, value]) => [key, text(value)])),
      order: finite(record.order) ?? 0,
    });
  }
  return {
    of: (type, key) => slots.get(docId(type, key)),
    added: (type, builtin) =>
      [...slots.values()].filter(
        (slot) => slot.published && slot.type === type && !builtin.some(({ key }) => key === slot.key),
      ),
  };
}
