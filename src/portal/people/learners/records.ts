/** The people records that the page has seen. The pickers of other pages offer them too. */
import { filled } from '../../../common/record';
import type { Row, SignedUser } from '../../../provider/contract';
import type { Person } from '../../../records';
import type { Loaded } from '../../frame/records';
import { type Asked, claim, whileSignedIn } from '../../kit/asking';
import { keyedLoad } from '../../kit/keyed-load';
import { load } from '../../kit/load';
import type { Portal } from '../../portal';
import { accountList, recordList } from './lists';

interface State {
  /** Never all of them, so nothing is counted here. */
  readonly fbPeople: Loaded<Person>;
  readonly peopleTotalHv: number | null;
  readonly peopleTotalPh: number | null;
}

export const state: State = { fbPeople: null, peopleTotalHv: null, peopleTotalPh: null };
export const fields = { _peopleAsk: new Map() as Asked };

const totals = keyedLoad({
  ask: (data, _: 'all') => Promise.all([data.countPeople('hv'), data.countPeople('ph')]),
  failure: () => '',
  done: (page, [peopleTotalHv, peopleTotalPh]) => page.setState({ peopleTotalHv, peopleTotalPh }),
});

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
    const held = new Set(filled(this.state.fbPeople).map(({ id }) => id));
    const missing = ids.filter((id) => !held.has(id));
    for (const q of claim(this, missing, {}, this._peopleAsk))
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
    return totals(this).renew('all');
  },

  /** For `updated`. They are first read with the portal's other data. */
  wantPeople(this: Portal): void {
    if (!recordList(this).answer) return;
    recordList(this).want();
    totals(this).want('all');
  },
};

export function started(page: Portal, { role }: SignedUser): void {
  if (role === 'admin') page.reloadPeople();
}
