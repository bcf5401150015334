/** Which records differ between two states. */
import { entryOf, type Unread } from '../../common/record';
import type { SharedState } from './protocol';

type Collections = SharedState['collections'];

export interface RecordName {
  readonly collection: string;
  readonly key: string;
}

/** Kept in step by writes to other records, and always worked out from the newest: nobody overwrites another's. */
const derived: Readonly<Record<string, string>> = { classes: 'studentUids' };

function saysTheSame(collection: string, one: Unread | undefined, other: Unread | undefined): boolean {
  if (JSON.stringify(one) === JSON.stringify(other)) return true;
  const ignored = ['updatedAtMs', entryOf(derived, collection)];
  const said = (record?: Unread) =>
    JSON.stringify(record, (name, value) => (ignored.includes(name) ? undefined : value));
  return said(one) === said(other);
}

export function changedRecords(before: Collections, after: Collections): RecordName[] {
  return Object.keys({ ...before, ...after }).flatMap((collection) => {
    const [old, now] = [before[collection] ?? {}, after[collection] ?? {}];
    return Object.keys({ ...old, ...now })
      .filter((key) => !saysTheSame(collection, entryOf(old, key), entryOf(now, key)))
      .map((key) => ({ collection, key }));
  });
}
