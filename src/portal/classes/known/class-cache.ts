import { entryOf, filled } from '../../../common/record';
import type { ClassRow, SignedUser } from '../../../provider/contract';
import type { ClassRecord, User } from '../../../records';
import { classIdOf } from '../../frame/rights/class-rows';
import { type Asked, claim, untilNextLoad } from '../../kit/asking';
import { load, reasonOf } from '../../kit/load';
import type { Portal } from '../../portal';

type Code = ClassRecord['code'];

interface State {
  /** The classes that an administrator's screens have asked for. Never all, so nothing is counted or searched here. */
  readonly classById: Readonly<Record<Code, ClassRow>>;
  /** The teachers whose classes, also coming and former ones, stand in `classById`. */
  readonly staffClsDone: Readonly<Record<User['uid'], boolean>>;
  readonly staffClsErr: string;
}

export const state: State = { classById: {}, staffClsDone: {}, staffClsErr: '' };

export const fields = {
  _clsAsk: new Map() as Asked,
  _staffClsAsk: new Map() as Asked,
  /** What the cache held before it was emptied. */
  _formerClasses: new Map<Code, ClassRow>(),
};

export const methods = {
  classOf(this: Portal, code: Code | null | undefined): ClassRow | null {
    if (!code) return null;
    const { classById, fbClasses } = this.state;
    return entryOf(classById, code) ?? filled(fbClasses).find((row) => classIdOf(row) === code) ?? null;
  },

  /** For showing only: while a class is read again after a write, it still reads as it did before. */
  lastKnownClass(this: Portal, code: Code): ClassRow | null {
    return this.classOf(code) ?? this._formerClasses.get(code) ?? null;
  },

  rememberClasses(this: Portal, rows: readonly ClassRow[]): void {
    if (rows.length > 0) this.setState(({ classById }) => ({ classById: withRows(classById, rows) }));
  },

  /** For `updated`, since every write empties the cache. A class that does not come is not asked for again. */
  async ensureClasses(this: Portal, codes: readonly (Code | null | undefined)[]): Promise<void> {
    const missing = this.isAdminNow() ? claim(this, codes, this.state.classById, this._clsAsk) : [];
    if (missing.length === 0) return;
    await load(untilNextLoad(this), (data) => data.classesByIds(missing), {
      done: (rows) => this.rememberClasses(rows),
      failed: () => {
        for (const code of missing) this._clsAsk.delete(code);
      },
    });
  },

  /** The class as the server has it now, null when there is none. Fails when it can't be read. */
  async fetchClass(this: Portal, code: Code): Promise<ClassRow | null> {
    const still = untilNextLoad(this);
    const rows = (await globalThis.OEAuth?.data.classesByIds([code])) ?? [];
    if (still()) this.rememberClasses(rows);
    return rows.find((row) => classIdOf(row) === code) ?? null;
  },

  /** `done` is called whatever happens: `staffClsDone` tells whose classes are known. */
  ensureStaffClasses(this: Portal, uids: readonly User['uid'][], done?: () => void): void {
    const missing = this.isAdminNow() ? claim(this, uids, this.state.staffClsDone, this._staffClsAsk) : [];
    if (missing.length === 0) done?.();
    else readStaffClasses(this, missing).then(() => done && this.forceUpdate(done));
  },

  /** After a hand-over: reads these classes, and then those of these teachers, again. Never fails. */
  async refreshStaffScope(this: Portal, uids: readonly User['uid'][], codes: readonly Code[] = []) {
    if (!this.isAdminNow() || !(await rereadClasses(this, [...new Set(codes)]))) return;
    for (const uid of uids) this._staffClsAsk.delete(uid);
    await new Promise<void>((settle) =>
      this.setState(
        ({ staffClsDone }) => ({ staffClsDone: without(staffClsDone, uids) }),
        () => this.ensureStaffClasses(uids, settle),
      ),
    );
  },
};

/** After a failure the teachers stay marked as asked, so a page at rest does not ask over and over. */
function readStaffClasses(page: Portal, uids: readonly User['uid'][]): Promise<void> {
  return load(untilNextLoad(page), (data) => data.classesOfStaff(uids), {
    done: (rows) =>
      page.setState(({ classById, staffClsDone }) => ({
        classById: withRows(classById, rows),
        staffClsDone: { ...staffClsDone, ...Object.fromEntries(uids.map((uid) => [uid, true])) },
        staffClsErr: '',
      })),
    failed: (error) => page.setState({ staffClsErr: reasonOf(error, 'Chưa tải được lớp phụ trách.') }),
  });
}

async function rereadClasses(page: Portal, codes: readonly Code[]): Promise<boolean> {
  let isRead = codes.length === 0;
  if (isRead) return true;
  await load(untilNextLoad(page), (data) => data.classesByIds(codes), {
    done: (rows) => {
      isRead = true;
      page.setState(({ classById }) => ({ classById: withRows(without(classById, codes), rows) }));
    },
  });
  return isRead;
}

function withRows(known: State['classById'], rows: readonly ClassRow[]): State['classById'] {
  return { ...known, ...Object.fromEntries(rows.filter(classIdOf).map((row) => [classIdOf(row), row])) };
}

function without<Value>(table: Readonly<Record<string, Value>>, keys: readonly string[]) {
  return Object.fromEntries(Object.entries(table).filter(([key]) => !keys.includes(key)));
}

export function started(page: Portal, { role }: SignedUser): void {
  if (role !== 'admin') return;
  for (const [code, row] of Object.entries(page.state.classById)) page._formerClasses.set(code, row);
  page._clsAsk = new Map();
  page._staffClsAsk = new Map();
  page.setState(state);
}
