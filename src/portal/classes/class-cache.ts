import type { RosterRow, Row, SignedUser } from '../../provider/contract';
import type { ClassRecord } from '../../records';
import type { Patch, Portal } from '../portal';

/** The classes that an administrator's screens have asked for. */
interface Cache {
  readonly classById: Readonly<Record<string, Row<ClassRecord> | null>>;
  readonly classPageKey: string;
  readonly classCounts: Readonly<Record<string, number>> | null;
  /** What the server has found, by picker. */
  readonly clsHits: Readonly<Record<string, unknown>>;
}

interface State extends Cache {
  readonly fbRoster: readonly RosterRow[] | null;
}

const emptied: Cache = { classById: {}, classPageKey: '', classCounts: null, clsHits: {} };

export const state: State = { ...emptied, fbRoster: null };

interface Fields {
  /** The classes that have been asked for already. */
  _clsAsk: Record<string, 1>;
  _rosterReq: number;
  _rosterEpoch: number;
}

export const fields: Fields = { _clsAsk: {}, _rosterReq: 0, _rosterEpoch: 0 };

export function started(page: Portal, { role }: SignedUser): void {
  if (role !== 'admin') return;
  page._clsAsk = {};
  page.setState(emptied);
}

export function loadsOutdated(page: Portal): void {
  page._rosterReq += 1;
}

export const classLost = (): Patch => ({ fbRoster: null });
