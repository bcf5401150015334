import { finite } from '../../common/number';
import { list } from '../../common/record';

/** What binds a material record to sessions. */
interface SessionBinding {
  readonly sessionNo?: unknown;
  readonly alsoSessionNos?: unknown;
  /** Somebody has linked or unlinked the record by hand; without numbers it then shows in no session. */
  readonly sessionsExplicit?: unknown;
}

/** The sessions that the record names itself, its own first. */
export function namedSessions(record: SessionBinding | null | undefined): number[] {
  const numbers = [record?.sessionNo, ...list(record?.alsoSessionNos)].map(finite);
  return [...new Set(numbers.flatMap((number) => (number !== null && number >= 1 ? [number] : [])))];
}

/** The sessions that the record is bound to, or null when its catalogue source decides where it shows. */
export function explicitSessions(record: SessionBinding | null | undefined): number[] | null {
  const sessions = namedSessions(record);
  return record?.sessionsExplicit === true || sessions.length > 0 ? sessions : null;
}
