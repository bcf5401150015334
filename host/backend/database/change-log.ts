/** Teachers and learners write their records themselves, and may not write the change log: the server notes it for them. */
import { randomBytes } from 'node:crypto';
import { classroom, deedOf } from '../../../src/provider/local/centre/deeds';
import type { Caller } from '../services';
import { type Documents, splitPath, type Write } from '../store/documents';
import { type Data, serverTime } from '../store/values';

/** The entries for writes that are about to be committed. */
export function logEntries(
  documents: Documents,
  { uid: byUid }: Caller,
  written: ReadonlyMap<string, Data | undefined>,
): Write[] {
  return [...written].flatMap(([path, after]) => {
    const [collection, id] = splitPath(path);
    const others = () => documents.list(collection).map(([, other]) => other);
    const deed = after && deedOf(classroom, { collection, id, before: documents.get(path), after, others });
    if (!deed) return [];
    return { path: `auditLog/${randomBytes(10).toString('hex')}`, data: { ...deed, byUid, at: serverTime } };
  });
}
