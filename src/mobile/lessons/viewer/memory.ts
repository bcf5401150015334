/** Where each person stopped reading and listening, on this device alone. It holds no bytes, titles or rights. */

import { isNumber } from '../../../common/number';
import { fields, isRecord, list } from '../../../common/record';

type Shelf = Pick<Storage, 'getItem' | 'setItem'> | undefined;
type Clock = () => number;

const ninetyDays = 7_776_000_000;
const mostRows = 50;

/** Who looks at whose files; empty while nobody is signed in. */
export function ownerIdentity(): string {
  const user = globalThis.OEAuth?.state.user;
  return user ? [user.uid, user.role, user.selectedStudentUid ?? ''].join('|') : '';
}

/** A web view may refuse even the look at its storage. */
export function deviceStorage(): Shelf {
  try {
    return localStorage;
  } catch {
    return undefined;
  }
}

/** One stored value. A full, blocked or damaged storage never stops a lesson. */
function slot(storage: Shelf, prefix: string, owner: string) {
  const key = prefix + encodeURIComponent(owner);
  return {
    read(): unknown {
      try {
        return owner ? JSON.parse(storage?.getItem(key) ?? 'null') : null;
      } catch {
        return null;
      }
    },
    write(value: unknown): void {
      try {
        if (owner) storage?.setItem(key, JSON.stringify(value));
      } catch {
        // The lesson goes on; only the place is forgotten.
      }
    },
  };
}

const isDigest = (value: unknown) => typeof value === 'string' && /^[a-f0-9]{64}$/.test(value);
const isWhole = (value: unknown): value is number => Number.isInteger(value);

function isRecent(row: unknown, now: Clock): boolean {
  const { at } = fields(row);
  return isNumber(at) && at <= now() && now() - at < ninetyDays;
}

/** Rows, newest first, of which each has a name of its own. */
function recentRows<Row>(
  { read, write }: ReturnType<typeof slot>,
  isRow: (row: unknown) => row is Row,
  nameOf: (row: Row) => string,
  now: Clock,
) {
  const all = () =>
    list(read())
      .filter(isRow)
      .filter((row) => isRecent(row, now));
  const without = (name: string) => all().filter((row) => nameOf(row) !== name);
  return {
    get: (name: string) => all().find((row) => nameOf(row) === name),
    remove: (name: string) => write(without(name).slice(0, mostRows)),
    put(row: Row): void {
      if (isRow(row)) write([{ ...row, at: now() }, ...without(nameOf(row))].slice(0, mostRows));
    },
  };
}

interface PageRow {
  readonly sha: string;
  readonly page: number;
  readonly pages: number;
  /** Of guided documents only. */
  readonly allPages?: boolean;
}

function isPageRow(row: unknown): row is PageRow {
  if (!isRecord(row)) return false;
  const { sha, page, pages, allPages } = row;
  const hasMode = allPages === undefined || typeof allPages === 'boolean';
  return isDigest(sha) && isWhole(page) && isWhole(pages) && page >= 1 && page <= pages && hasMode;
}

export function createPageStore(storage: Shelf, owner: string, now: Clock = Date.now) {
  const rows = recentRows(slot(storage, 'quilo.material-pages.v1.', owner), isPageRow, ({ sha }) => sha, now);
  function rowOf(sha: string, pages: number): PageRow | undefined {
    const row = rows.get(sha);
    return row?.pages === pages ? row : undefined;
  }
  return {
    get: (sha: string, pages: number) => rowOf(sha, pages)?.page ?? null,
    /** For a list, which has not opened the document and so cannot count its pages. */
    lastPage: (sha: string) => rows.get(sha)?.page ?? null,
    getMode: (sha: string, pages: number) => rowOf(sha, pages)?.allPages ?? null,
    save(sha: string, page: number, pages: number, allPages?: boolean): void {
      const known = rowOf(sha, pages);
      if (known?.page !== page || known.allPages !== allPages) rows.put({ sha, page, pages, allPages });
    },
  };
}

export interface Position {
  readonly set: string;
  readonly index: number;
  /** The track's row. */
  readonly id: string;
  /** The digest of what was playing: the second means nothing in other bytes. */
  readonly source: string;
  readonly seconds: number;
}

function isPosition(row: unknown): row is Position {
  if (!isRecord(row)) return false;
  const { set, index, id, source, seconds } = row;
  const isTrack = isWhole(index) && index >= 0 && typeof id === 'string';
  return isDigest(set) && isTrack && isDigest(source) && isNumber(seconds) && seconds >= 0;
}

/** The pause between tracks as a number of seconds, when the value is one that the players offer. */
export function fixedGap(value: unknown): '0' | '2' | '4' | undefined {
  return value === '0' || value === '2' || value === '4' ? value : undefined;
}

export function createAudioStore(storage: Shelf, owner: string, now: Clock = Date.now) {
  const rows = recentRows(
    slot(storage, 'quilo.material-audio.v1.', owner),
    isPosition,
    ({ set }) => set,
    now,
  );
  const setting = slot(storage, 'quilo.material-audio-practice.v1.', owner);
  return {
    getGap(): string {
      const stored = setting.read();
      return (isRecent(stored, now) && fixedGap(fields(stored).gap)) || 'auto';
    },
    saveGap(gap: string): void {
      if (gap === 'auto' || fixedGap(gap)) setting.write({ gap, at: now() });
    },
    get(set: string, tracks: readonly { readonly id: string }[]): Position | null {
      const row = rows.get(set);
      return row && tracks[row.index]?.id === row.id ? row : null;
    },
    save(set: string, index: number, id: string, source: string, seconds: number): void {
      rows.put({ set, index, id, source, seconds: Math.floor(seconds * 10) / 10 });
    },
    remove: rows.remove,
  };
}
