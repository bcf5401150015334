/** Which sessions a material record shows at, and how a link by hand changes that. */
import { finite } from '../../common/number';
import { filled, type Loose, type Rows } from '../../common/record';
import type { Material } from '../../records';
import { explicitSessions, namedSessions } from '../curriculum/record-sessions';

export type MaterialRecord = Loose<Material>;
type MaybeRecord = MaterialRecord | null | undefined;

/**
 * Only an explicit true archives a record; one without the flag stays live.
 */
export function liveRecords(rows: Rows<MaterialRecord>): readonly MaterialRecord[] {
  return filled(rows).filter((record) => record.archived !== true);
}

export function hasFile(record: MaybeRecord): boolean {
  // A url record is judged by its address alone, even if it has a storage path.
  return Boolean(record?.sourceType === 'url' ? record.url : record?.storagePath);
}

export function sessionsOf(record: MaybeRecord): number[] {
  return sorted(namedSessions(record));
}

export function isExplicit(record: MaybeRecord): boolean {
  // Null means that no hand-made list exists; an empty list is still explicit.
  return explicitSessions(record) !== null;
}

/** A record that nobody has linked by hand shows wherever the catalogue names its source. */
export function inSession(record: MaybeRecord, sessionNo: unknown, catalogHas: unknown): boolean {
  if (!isExplicit(record)) return Boolean(catalogHas);
  const number = finite(sessionNo);
  return number !== null && sessionsOf(record).includes(number);
}

interface SessionLinks {
  readonly sessionNo: number | null;
  readonly alsoSessionNos: number[];
  readonly sessionsExplicit: true;
}

/**
 * Starts from the sessions where the record shows now, so the first link by hand keeps the
 * catalogue's. With catalogue sessions 3 and 5, linking 7 gives 3, 5 and 7; without
 * catalogSessions it would give 7 alone.
 */
export function linkPatch(
  record: MaybeRecord,
  sessionNo: unknown,
  catalogSessions?: readonly number[] | null,
): SessionLinks {
  const number = finite(sessionNo);
  // Removing the number before adding it keeps a repeated link from listing the session twice.
  const others = linkedSessions(record, catalogSessions).filter((session) => session !== number);
  return linksOf(record, number === null ? others : [...others, number]);
}

/** The record's other sessions stay, those that it had by the catalogue too. */
export function unlinkPatch(
  record: MaybeRecord,
  sessionNo: unknown,
  catalogSessions?: readonly number[] | null,
): SessionLinks {
  const number = finite(sessionNo);
  return linksOf(
    record,
    linkedSessions(record, catalogSessions).filter((session) => session !== number),
  );
}

function linkedSessions(
  record: MaybeRecord,
  catalogSessions: readonly number[] | null | undefined,
): readonly number[] {
  return isExplicit(record) ? sessionsOf(record) : (catalogSessions ?? []);
}

function linksOf(record: MaybeRecord, linked: readonly number[]): SessionLinks {
  const sessions = sorted(linked);
  const current = finite(record?.sessionNo);
  // The current main session stays while it is still linked, otherwise the lowest takes over.
  // Unlinking 5 from 3, 5 and 8 when 5 was the main one gives sessionNo 3 and alsoSessionNos [8];
  // unlinking the last session gives null and an empty list.
  const primary = current !== null && sessions.includes(current) ? current : (sessions[0] ?? null);
  return {
    sessionNo: primary,
    alsoSessionNos: sessions.filter((session) => session !== primary),
    sessionsExplicit: true,
  };
}

function sorted(numbers: readonly number[]): number[] {
  // The copy matters because sort reorders in place and the input may be the caller's array.
  return [...numbers].sort((a, b) => a - b);
}
