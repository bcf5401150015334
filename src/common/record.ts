/** A record whose fields nobody has looked at yet. */
export type Unread = Readonly<Record<string, unknown>>;

/** The fields of `T` as a form, a store or another script may hand them over: any may be missing or wrong. */
export type Loose<T> = { readonly [K in keyof T]?: unknown };

export function isRecord(value: unknown): value is Unread {
  return typeof value === 'object' && value !== null && !Array.isArray(value);
}

/** The value's fields, none when it is no record. */
export function fields(value: unknown): Unread {
  return isRecord(value) ? value : {};
}

/** The value when it is a list, else an empty one. */
export function list(value: unknown): readonly unknown[] {
  return Array.isArray(value) ? value : [];
}
