/** A stored instant. The database counts in microseconds, and no two commits share one. */
export class Timestamp {
  constructor(readonly micros: number) {}

  static fromMillis(millis: number): Timestamp {
    return new Timestamp(Math.round(millis * 1000));
  }

  toMillis(): number {
    return Math.floor(this.micros / 1000);
  }
}

/** Written as a value, it is stored as the time of its commit. */
export const serverTime = Symbol('the time of the commit');

/** A document's fields: JSON values and timestamps. */
export type Data = Readonly<Record<string, unknown>>;

export const isMap = (value: unknown): value is Data =>
  typeof value === 'object' && value !== null && !Array.isArray(value) && !(value instanceof Timestamp);

/** A frozen copy, without the fields that are undefined. */
export function toStored(data: object, time: Timestamp): Data {
  const entries = Object.entries(data).filter(([, value]) => value !== undefined);
  return Object.freeze(Object.fromEntries(entries.map(([name, value]) => [name, storedValue(value, time)])));
}

function storedValue(value: unknown, time: Timestamp): unknown {
  if (value === serverTime) return time;
  if (Array.isArray(value)) return Object.freeze(value.map((item) => storedValue(item, time)));
  return isMap(value) ? toStored(value, time) : (value ?? null);
}
