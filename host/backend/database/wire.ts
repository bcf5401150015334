/** Values, names and documents as the database's client writes them. */
import { fields, list, mapped } from '../../../src/common/record';
import { text } from '../../../src/common/text';
import { malformed } from '../refusal';
import type { StoredDocument } from '../store/documents';
import { type Data, isMap, Timestamp } from '../store/values';

/**
 * Bounds both the nesting of values and the steps of a field path.
 */
const deepest = 20;

/**
 * A `Date` keeps only milliseconds, so whole seconds go through it and the six digits of
 * microseconds are put in by hand. 1500000 gives second 1 and `500000`. Rounding down keeps the
 * fraction positive before 1970: -1 gives second -1 and `999999`.
 */
export function encodeTime({ micros }: Timestamp): string {
  const seconds = Math.floor(micros / 1e6);
  const fraction = String(micros - seconds * 1e6).padStart(6, '0');
  return new Date(seconds * 1000).toISOString().replace(/000Z$/, `${fraction}Z`);
}

/**
 * Takes only UTC times with a `Z`, and no year 0000. A text that does not match leaves `whole`
 * undefined, which then fails to parse and is refused.
 */
export function decodeTime(wire: unknown): Timestamp {
  const [, whole, fraction = ''] = /^((?!0000)\d{4}-\d\d-\d\dT[\d:]{8})(?:\.(\d+))?Z$/.exec(text(wire)) ?? [];
  const millis = Date.parse(`${whole}Z`);
  if (Number.isNaN(millis)) throw malformed('Not a time.');
  // Padding comes before cutting: `.5` becomes 500000 microseconds, and digits after the sixth are
  // dropped, not rounded.
  return new Timestamp(millis * 1000 + Number(fraction.padEnd(6, '0').slice(0, 6)));
}

export function encodeValue(value: unknown): object {
  if (typeof value === 'string') return { stringValue: value };
  if (typeof value === 'boolean') return { booleanValue: value };
  // Integers travel as text. One beyond the safe range falls through to the next line and goes out
  // as a double.
  if (Number.isSafeInteger(value)) return { integerValue: String(value) };
  // JSON has no infinity and no `NaN`, so these go as text; `Number` reads them back in
  // `decodeValue`.
  if (typeof value === 'number') return { doubleValue: Number.isFinite(value) ? value : String(value) };
  if (value instanceof Timestamp) return { timestampValue: encodeTime(value) };
  if (Array.isArray(value)) return { arrayValue: { values: value.map(encodeValue) } };
  return isMap(value) ? { mapValue: { fields: mapped(value, encodeValue) } } : { nullValue: null };
}

/** A reference stands only in a query on the document's name, and becomes that document's path. */
export function decodeValue(wire: unknown, depth = 0): unknown {
  // A value is an object with one entry, whose key names the kind. An empty one has no kind and
  // ends in the refusal below.
  const [kind, value] = Object.entries(fields(wire))[0] ?? [];
  // Only lists and maps add a level. A value inside 20 of them still passes, inside 21 it is
  // refused, which also bounds the recursion.
  if (depth > deepest) throw malformed('A value is nested too deeply.');
  switch (kind) {
    case 'nullValue':
      return null;
    case 'stringValue':
      return text(value);
    case 'booleanValue':
      return value === true;
    case 'integerValue':
    case 'doubleValue':
      return Number(value);
    case 'timestampValue':
      return decodeTime(value);
    case 'referenceValue':
      return documentPath(value);
    case 'arrayValue':
      return list(fields(value).values).map((item) => decodeValue(item, depth + 1));
    case 'mapValue':
      return decodeFields(fields(value).fields, depth + 1);
    default:
      throw malformed(`The local backend does not keep a ${kind}.`);
  }
}

/**
 * Hands `depth` on unchanged, as the `mapValue` case has already added its level.
 */
export function decodeFields(wire: unknown, depth = 0): Data {
  return mapped(fields(wire), (value) => decodeValue(value, depth));
}

export function encodeDocument(name: string, { data, created, updated }: StoredDocument): object {
  return {
    name,
    fields: mapped(data, encodeValue),
    createTime: encodeTime(created),
    updateTime: encodeTime(updated),
  };
}

/** `root` is what stands before every path for this client: any project's name will do. */
export function splitName(name: unknown): { root: string; path: string } {
  // The root alone is a good name too and gives an empty path; queries at the top have it as their
  // parent.
  const [, root, path = ''] =
    /^(projects\/[^/]+\/databases\/[^/]+\/documents)(?:\/(.+))?$/s.exec(text(name)) ?? [];
  if (!root) throw malformed('Not a name in the database.');
  return { root, path };
}

/**
 * Collections and documents take turns in a path, so a document has an even number of steps:
 * `rooms/1` passes, `rooms/1/seats` does not. The empty path splits into one empty step and is
 * refused too.
 */
export function documentPath(name: unknown): string {
  const steps = splitName(name).path.split('/');
  if (steps.length % 2 || steps.includes('')) throw malformed('Not the name of a document.');
  return steps.join('/');
}

/** `a.b`, with a step between backquotes where it is no plain word. */
export function fieldSteps(fieldPath: unknown): string[] {
  // An open quote is matched too, and refused: passed over, it would be looked for again from every further quote.
  const found = text(fieldPath).matchAll(/`((?:\\.|[^`\\])*)(`?)|[^.`]+/gs);
  // A plain step leaves `quoted` undefined, while a quoted one loses its backquotes and the
  // backslashes of its escapes. The dot inside quotes does not split: a.`b.c` gives the steps `a`
  // and `b.c`.
  const steps = Array.from(found, ([plain, quoted, end]) => {
    if (end === '') throw malformed('Not the path of a field.');
    return quoted === undefined ? plain : quoted.replace(/\\(.)/gs, '$1');
  });
  if (!steps.length || steps.length > deepest) throw malformed('Not the path of a field.');
  return steps;
}

/**
 * Gives `undefined` as soon as a step is missing or meets something that is no map. Asking for own
 * fields keeps a step like `constructor` from reaching what every object inherits.
 */
export function valueAt(data: unknown, steps: readonly string[]): unknown {
  return steps.reduce((map, step) => (isMap(map) && Object.hasOwn(map, step) ? map[step] : undefined), data);
}
