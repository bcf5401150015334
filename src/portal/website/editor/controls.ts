import { type Change, newsIn } from '../../../common/edits';
import { entryOf, type Unread } from '../../../common/record';
import { text } from '../../../common/text';
import type { SiteContent } from '../../../records';
import type { ContentDescriptor, Field } from '../../../rules/website/content/field';
import { form } from '../../kit/form';
import type { ContentRow } from './records';

const STATUS_ID = 'oe-site-status';
/** No field of a type is called this. */
const STATUS = 'item status';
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

type ItemForm = ReturnType<typeof form<string>>;
const forms = new Map<string | undefined, ItemForm>();

/** The fields that the dialog shows for a type, and the status. One for each type, as it remembers what it was filled with. */
export function formOf(type: string | undefined): ItemForm {
  const known = forms.get(type);
  if (known) return known;
  const ids = Object.fromEntries(fieldsOf(type).map(({ k }) => [k, fieldId(k)]));
  const made = form({ ...ids, [STATUS]: STATUS_ID });
  forms.set(type, made);
  return made;
}

const isStatus = (value: unknown): value is SiteContent['status'] =>
  value === 'draft' || value === 'published' || value === 'archived';

/** As the form reads it. */
export function itemIn({ [STATUS]: status, ...data }: Readonly<Record<string, string>>) {
  return { data, status: isStatus(status) ? status : 'draft' } as const;
}

/** As the form is filled with it. A built-in text is on the website already. */
export function shownIn(row: ContentRow | null): Unread {
  return { ...row?.data, [STATUS]: row?.status === 'default' ? 'published' : (row?.status ?? 'draft') };
}

/** The address of a colleague's picture or PDF tells nobody anything. */
export function readable(type: string, change: Change): Change {
  const isFile = change.label === fileField(type)?.label;
  return isFile && change.stored ? { ...change, stored: 'tệp mới' } : change;
}

/** What an item says by now otherwise than its row, whose button gives it this status. */
export function changesIn(
  type: string,
  stored: ContentRow,
  row: ContentRow,
  status: SiteContent['status'],
): Change[] {
  const [now, seen] = [shownIn(stored), shownIn(row)];
  return newsIn(now, seen, { ...seen, [STATUS]: status }).map((name) => {
    const value = text(now[name]);
    if (name === STATUS)
      return { label: 'Trạng thái', stored: text(globalThis.OESiteContent?.statusLabel(value)) };
    const field = fieldsOf(type).find(({ k }) => k === name);
    const choice = field?.opts?.find(([option]) => option === value);
    return readable(type, { label: field?.label ?? text(name), stored: choice?.[1] ?? value });
  });
}
