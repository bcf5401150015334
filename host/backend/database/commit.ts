/** A client's writes, whether a transaction or the write stream brings them. */
import { fields, list, mapped, type Unread } from '../../../src/common/record';
import { mayGet, mayWrite } from '../access/judge';
import { Rights } from '../access/rights';
import type { Backend } from '../http';
import { atMost, denied, malformed, Refusal } from '../refusal';
import type { Caller } from '../services';
import { collectionName, type Documents, type StoredDocument } from '../store/documents';
import { type Data, isMap, type Timestamp } from '../store/values';
import { logEntries } from './change-log';
import { isSame } from './order';
import {
  decodeFields,
  decodeTime,
  decodeValue,
  documentPath,
  encodeTime,
  encodeValue,
  fieldSteps,
  valueAt,
} from './wire';

const mostWrites = 500;
const mostFields = 500;
const largestDocument = 1024 * 1024;

/**
 * Whichever of the three a write carries gives the document's name. A name that is no document's
 * is refused here, before anything is read or stored.
 */
const pathOf = (write: Unread) => documentPath(fields(write.update).name ?? write.delete ?? write.verify);

/**
 * Checks the shape and number of the writes before the probe is told of them. Writes that only
 * verify stay out of the names, since they change nothing.
 */
export function commitWrites(backend: Backend, caller: Caller | null, wire: unknown): Promise<object> {
  const writes = atMost(mostWrites, wire, 'writes in a commit').map(fields);
  const names = writes.filter(({ verify }) => !verify).map((write) => collectionName(pathOf(write)));
  return backend.probe.around({ kind: 'write', names, uid: caller?.uid }, () =>
    commit(backend.documents, caller, writes),
  );
}

/**
 * Works everything out in `written` first and hands it to the store in one call near the end, so a
 * refusal on the way leaves none of the writes behind. One `time` serves the transforms, the
 * rights and the commit.
 */
function commit(documents: Documents, caller: Caller | null, writes: readonly Unread[]): object {
  if (!caller) throw denied();
  const time = documents.now();
  const written = new Map<string, Data | undefined>();
  // Asks `has` and not the value: a document removed by this commit is kept as `undefined`, and
  // falling through to the store would bring it back.
  const afterCommit = (path: string) => (written.has(path) ? written.get(path) : documents.get(path));
  // Writes build on each other in the order sent. With a stored `n` of 5, two writes that each
  // increment it by 1 give 6 and then 7.
  const results = writes.map((write) => {
    const path = pathOf(write);
    // Leaves the path out of `written`, which is how `isAllowed` below tells a check from a
    // change.
    if (write.verify) return { path, transformed: [] };
    const { data, transformed } = write.update ? updated(afterCommit(path), write, time) : removed;
    if (data) checkKeepable(data);
    written.set(path, data);
    return { path, transformed };
  });

  const who = new Rights(documents, caller);
  // A check that a document is unchanged tells whether it exists, and so needs the right to read it.
  const isAllowed = ({ path }: { path: string }) =>
    written.has(path) ? mayWrite(who, path, afterCommit, time) : mayGet(who, path);
  if (!results.every(isAllowed)) throw denied();
  // Comes after the rights, so that a caller without them is denied and does not learn from the
  // refusal whether the document exists. It looks at the store as it was before this commit, not
  // at `written`.
  for (const write of writes) checkUnchanged(documents.stored(pathOf(write)), fields(write.currentDocument));
  const records = Array.from(written, ([path, data]) => ({ path, data: data ?? null }));
  // The log entries go in with the writes, in the same call and at the same time.
  documents.commit([...records, ...logEntries(documents, caller, written)], time);
  // Read after the commit. A removed document has no stored entry left and gets the commit's time;
  // one that was only verified gives the time of its own last update.
  return {
    commitTime: encodeTime(time),
    writeResults: results.map(({ path, transformed }) => ({
      updateTime: encodeTime(documents.stored(path)?.updated ?? time),
      transformResults: transformed.map(encodeValue),
    })),
  };
}

/** A value set at a long field path lies deeper than it was sent, and the folder could not be read again. */
function checkKeepable(data: Data): void {
  if (JSON.stringify(data).length > largestDocument) throw malformed('A document holds at most 1 MiB.');
  decodeFields(mapped(data, encodeValue));
}

/** Transactions hold no locks: they say what they have read, and the client runs them again where that has changed. */
function checkUnchanged(stored: StoredDocument | undefined, { exists, updateTime }: Unread): void {
  // A condition that was not sent passes: `exists` counts only as a true or false.
  if (exists === true && !stored) throw new Refusal('not-found', 'No document to update.');
  if (exists === false && stored) throw new Refusal('already-exists', 'The document already exists.');
  // A missing document counts as updated at 0, so a later time sent for one that has since been
  // removed fails.
  if (updateTime && decodeTime(updateTime).micros !== (stored?.updated.micros ?? 0)) {
    throw new Refusal('failed-precondition', 'The document has changed.');
  }
}

const removed = { data: undefined, transformed: [] };

/**
 * Without a mask the sent fields replace the document; with one, only the named fields change. A
 * field that is named but not sent is taken away: `{a: 1, b: 2}` with the mask `a`, `b` and the
 * sent `{a: 5}` becomes `{a: 5}`.
 */
function updated(before: Data | undefined, write: Unread, time: Timestamp) {
  const sent = decodeFields(fields(write.update).fields);
  const named = atMost(mostFields, fields(write.updateMask).fieldPaths, 'fields in a write');
  let data = write.updateMask ? (before ?? {}) : sent;
  for (const steps of named.map(fieldSteps)) {
    data = withValue(data, steps, valueAt(sent, steps));
  }
  const transformed: unknown[] = [];
  // Transforms run after the mask and one after another, so each sees what the former left. Their
  // results are kept in the order sent, as the answer lists them by position.
  for (const transform of atMost(mostFields, write.updateTransforms, 'transforms in a write').map(fields)) {
    const steps = fieldSteps(transform.fieldPath);
    const value = transformedValue(valueAt(data, steps), transform, time);
    data = withValue(data, steps, value);
    transformed.push(value);
  }
  return { data, transformed };
}

function transformedValue(stored: unknown, transform: Unread, time: Timestamp): unknown {
  const { setToServerValue, increment, appendMissingElements, removeAllFromArray } = transform;
  if (setToServerValue) return time;
  // A stored value that is missing or no number counts as 0, so incrementing a text by 3 gives 3.
  if (increment) return (typeof stored === 'number' ? stored : 0) + Number(decodeValue(increment));
  // Both list transforms compare by `isSame`, so equal maps and lists match too. Stored `[1, 2]`
  // with `[2, 3]` appended gives `[1, 2, 3]`; with `[2, 3]` removed it gives `[1]`.
  const given = list(decodeValue({ arrayValue: appendMissingElements ?? removeAllFromArray }));
  const without = (items: readonly unknown[], others: readonly unknown[]) =>
    items.filter((item) => !others.some((other) => isSame(item, other)));
  if (appendMissingElements) return [...list(stored), ...without(given, list(stored))];
  if (removeAllFromArray) return without(list(stored), given);
  throw malformed('The local backend does not know this transform.');
}

/** A copy with the value at that path; `undefined` takes the field away. */
function withValue(data: Data, [name = '', ...deeper]: readonly string[], value: unknown): Data {
  const inner = valueAt(data, [name]);
  // Nothing lies below a value that is no map, so there is nothing to take away. Going on would
  // put an empty map there: removing `a.b` from `{}` would leave `{a: {}}`.
  if (deeper.length && value === undefined && !isMap(inner)) return data;
  // When setting, a value in the way that is no map gives place to one: `a.b` set to 2 in `{a: 1}`
  // gives `{a: {b: 2}}`.
  const next = deeper.length ? withValue(isMap(inner) ? inner : {}, deeper, value) : value;
  const { [name]: _, ...others } = data;
  return next === undefined ? others : { ...data, [name]: next };
}
