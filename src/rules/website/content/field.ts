/** One field of a content type, as the editor's form shows it and as the record keeps it. */
export interface Field<Key extends string = string> {
  readonly k: Key;
  readonly label: string;
  readonly req?: true;
  /** The most characters, white space at the ends included. */
  readonly max?: number;
  /** Height of a text area. */
  readonly rows?: number;
  readonly opts?: readonly (readonly [value: string, label: string])[];
  /** Without a type, the field is a text of one line. */
  readonly type?: 'textarea' | 'select' | 'image' | 'file';
  /** The most lines, not counting empty ones. */
  readonly maxLines?: number;
}

export interface ContentDescriptor {
  readonly label: string;
  /** The word for one item. */
  readonly item: string;
  /** Administrators may add items. */
  readonly canAdd?: true;
  /** A record only replaces a fixed text, which shows again when the record is a draft or hidden. */
  readonly page?: true;
  readonly note?: string;
  readonly fields: readonly Field[];
}

type Limits = Pick<Field, 'req' | 'maxLines'>;

export function line<Key extends string>(k: Key, label: string, max: number, limits?: Limits): Field<Key> {
  return { k, label, max, ...limits };
}

export function area<Key extends string>(
  k: Key,
  label: string,
  rows: number,
  max: number,
  limits?: Limits,
): Field<Key> {
  return { k, label, type: 'textarea', rows, max, ...limits };
}

export function choice<Key extends string>(
  k: Key,
  label: string,
  opts: readonly (readonly [string, string])[],
): Field<Key> {
  return { k, label, type: 'select', opts };
}

export function image(label: string): Field<'image'> {
  return { k: 'image', label, type: 'image', max: 1200 };
}

export function pdf(label: string): Field<'file'> {
  return { k: 'file', label, type: 'file', max: 1200 };
}
