/** Where a teacher stopped in the course library. Kept on the device, to resume: it is no record of progress. */

import { isNumber } from '../../common/number';
import { fields, list } from '../../common/record';
import { text } from '../../common/text';

const kinds = ['pdf', 'audio', 'image'] as const;
/**
 * The page and seconds limits serve both when a row is cleaned and when it is checked, so a row
 * that was saved passes again when it is read.
 */
const most = { rows: 40, page: 50_000, seconds: 86_400, idLength: 200 };

export interface Position {
  readonly programId: string;
  readonly sessionNo: number;
  readonly itemId: string;
  readonly kind: (typeof kinds)[number];
  readonly page: number;
  readonly seconds: number;
  readonly sha256: string;
  readonly updatedAt: number;
}

/**
 * The session may come as text. The time of saving is not accepted from the caller; the store sets
 * it.
 */
export type NewPosition = Pick<Position, 'programId' | 'itemId' | 'kind'> &
  Partial<Pick<Position, 'page' | 'seconds' | 'sha256'>> & { readonly sessionNo: number | string };

export interface PositionStore {
  /** The most recent first. */
  all(): Position[];
  last(): Position | null;
  get(programId: string, sessionNo: number | string, itemId: string): Position | null;
  /** False when the row is refused or the storage fails. */
  save(row: NewPosition): boolean;
}

/** `identity` is asked at every call, so that one store follows whoever is signed in. */
export function createStore(
  storage: Pick<Storage, 'getItem' | 'setItem'>,
  identity: () => string,
  now: () => number = Date.now,
): PositionStore {
  // Empty when nobody is signed in, which makes reading give an empty list and saving fail.
  const key = (): string => {
    const owner = identity();
    return owner && `quilo-course-position-v1:${encodeURIComponent(owner)}`;
  };
  const all = (): Position[] => {
    try {
      const stored = key() && storage.getItem(key());
      // Rows are checked before the list is cut, so damaged ones do not use up the forty places.
      // Text that is no JSON, or a storage that throws, gives an empty list.
      return list(JSON.parse(stored || '[]'))
        .filter(isPosition)
        .slice(0, most.rows);
    } catch {
      return [];
    }
  };
  return {
    all,
    last: () => all()[0] ?? null,
    // Converted because sessions are compared strictly: "12" would not equal the stored 12.
    get: (programId, sessionNo, itemId) =>
      all().find((row) => isSameItem(row, { programId, sessionNo: Number(sessionNo), itemId })) ?? null,
    save(given) {
      const row = cleaned(given, now());
      if (!key() || !row) return false;
      try {
        // The item's earlier row is taken out and the new one put first. That keeps the list
        // newest first without sorting, and the cut drops the oldest.
        const others = all().filter((other) => !isSameItem(other, row));
        storage.setItem(key(), JSON.stringify([row, ...others].slice(0, most.rows)));
        return true;
      } catch {
        return false;
      }
    },
  };
}

type Item = Pick<Position, 'programId' | 'sessionNo' | 'itemId'>;

/**
 * The kind is no part of the identity, so saving an item under another kind replaces its row.
 */
function isSameItem(a: Item, b: Item): boolean {
  return a.programId === b.programId && a.sessionNo === b.sessionNo && a.itemId === b.itemId;
}

const within = (value: number, least: number, greatest: number) => Math.min(greatest, Math.max(least, value));

function cleaned(given: NewPosition, updatedAt: number): Position | null {
  const { programId, sessionNo, itemId, kind, page, seconds, sha256 } = fields(given);
  // Page and seconds are mended: 3.7 becomes 3, a missing page 1, 60,000 becomes 50,000 and −4
  // seconds 0. Programme, session and kind are not; a wrong one refuses the row below.
  const row = {
    programId,
    sessionNo: Number(sessionNo),
    itemId: text(itemId).slice(0, most.idLength),
    kind,
    page: within(Math.trunc(Number(page)) || 1, 1, most.page),
    seconds: within(Number(seconds) || 0, 0, most.seconds),
    sha256: /^[0-9a-f]{64}$/.test(text(sha256)) ? sha256 : '',
    updatedAt,
  };
  // The item is tested here because the check of a position accepts an empty one.
  return itemId && isPosition(row) ? row : null;
}

/**
 * Guards both ways, before a row is written and after it is read, since stored text may hold
 * anything. Widening a kind or a limit here also decides which older rows are still shown.
 */
function isPosition(value: unknown): value is Position {
  const { programId, sessionNo, itemId, kind, page, seconds, sha256, updatedAt } = fields(value);
  const isWhole = (number: unknown, greatest: number) =>
    isNumber(number) && Number.isInteger(number) && number >= 1 && number <= greatest;
  return (
    typeof programId === 'string' &&
    /^P\d{2}$/.test(programId) &&
    isWhole(sessionNo, Number.MAX_SAFE_INTEGER) &&
    typeof itemId === 'string' &&
    kinds.some((known) => known === kind) &&
    isWhole(page, most.page) &&
    isNumber(seconds) &&
    seconds >= 0 &&
    seconds <= most.seconds &&
    typeof sha256 === 'string' &&
    isNumber(updatedAt)
  );
}
