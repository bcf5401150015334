/*
 * Builds the editor's list for one content type: the built-in items in their own order, then the
 * records that match none of them. Unlike the website's merge it keeps records of any status, so
 * drafts and archived items can still be edited.
 */
import { finite } from '../../../common/number';
import { fields, filled, type Loose, type Rows } from '../../../common/record';
import { text } from '../../../common/text';
import type { SiteContent } from '../../../records';
import { builtins } from './builtins';
import type { ContentSet } from './set';

/** A row of the editor: an item with or without a record. */
export interface AdminRow<Doc> {
  readonly key: string;
  readonly builtin: boolean;
  readonly doc: Doc | null;
  readonly label: string;
  /** `default` for a built-in item without a record. */
  readonly status: string;
  readonly data: SiteContent['data'];
  readonly order: number;
}

export function adminRows<Doc extends Loose<SiteContent>>(
  type: unknown,
  tables: Partial<ContentSet>,
  records: Rows<Doc>,
): AdminRow<Doc>[] {
  // When a key occurs twice, the later record wins, as `Map` overwrites the earlier value.
  const docs = new Map(filled(records).flatMap((doc) => (doc.type === type ? [[text(doc.key), doc]] : [])));
  const builtinRows = builtins(type, tables).map(({ key, label = '', data }) => {
    const doc = docs.get(key) ?? null;
    // Taking matched records out leaves exactly the added ones in `docs` for the second half.
    docs.delete(key);
    const status = doc ? text(doc.status) : 'default';
    // The record's fields lie over the built-in ones, so the form starts with the built-in text
    // wherever the record has none.
    return { key, builtin: true, doc, label, status, data: { ...data, ...fields(doc?.data) }, order: 0 };
  });
  const addedRows = [...docs].map(([key, doc]) => ({
    key,
    builtin: false,
    doc,
    label: '',
    status: text(doc.status),
    data: fields(doc.data),
    order: finite(doc.order) ?? 0,
  }));
  return [...builtinRows, ...addedRows];
}
