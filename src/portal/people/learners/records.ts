/** The people records that the page has seen. The pickers of other pages offer them too. */
import { filled } from '../../../common/record';
import type { Row, SignedUser } from '../../../provider/contract';
import type { Person } from '../../../records';
import type { Loaded } from '../../frame/records';
import { claim, whileSignedIn } from '../../kit/asking';
import { begin, load } from '../../kit/load';
import type { Portal } from '../../portal';
import { accountList, recordList } from './lists';

interface State {
  /** Never all of them, so nothing is counted here. */
  readonly fbPeople: Loaded<Person>;
  readonly peopleTotalHv: number | null;
  readonly peopleTotalPh: number | null;
}

export const state: State = { fbPeople: null, peopleTotalHv: null, peopleTotalPh: null };
export const fields = { _peopleTotalReq: 0, _peopleAsk: new Set<Person['id']>() };

export const methods = {
  /** A row may be a part of a record: it is laid over the one that is held. */
  nhoHoSo(this: Portal, rows: readonly Row<Person>[]): void {
    this.setState(({ fbPeople }) => {
      const held = new Map(filled(fbPeople).map((row) => [row.id, row]));
      for (const row of rows) held.set(row.id, { ...held.get(row.id), ...row });
      return { fbPeople: [...held.values()] };
    });
    this.canTenNguoiDung(rows.map(({ authUid }) => authUid));
  },

  /** For `updated`: records that a link names and no list has brought yet. */
  ensurePeople(this: Portal, ids: readonly Person['id'][]): void {
    const held = Object.fromEntries(filled(this.state.fbPeople).map(({ id }) => [id, true]));
    for (const q of claim(ids, held, this._peopleAsk))
      load(whileSignedIn(this), (data) => data.searchPeoplePage({ q, limit: 5 }), {
        done: ({ rows }) => this.nhoHoSo(rows),
      });
  },

  /** After a write. The accounts follow when the page shows. */
  async reloadPeople(this: Portal): Promise<void> {
    accountList(this).forget();
    await Promise.all([recordList(this).reload(), this.loadPeopleTotals()]);
  },

  loadPeopleTotals(this: Portal): Promise<void> {
    return load(
      begin(this, '_peopleTotalReq'),
      (data) => Promise.all([data.countPeople('hv'), data.countPeople('ph')]),
      {
        done: ([peopleTotalHv, peopleTotalPh]) => this.setState({ peopleTotalHv, peopleTotalPh }),
      },
    );
  },
};

export function started(page: Portal, { role }: SignedUser): void {
  if (role === 'admin') page.reloadPeople();
}
