import type { Row, SignedUser } from '../../../provider/contract';
import type { Enrollment } from '../../../records';
import { type Asked, claim, untilNextLoad } from '../../kit/asking';
import { load, reasonOf } from '../../kit/load';
import type { Portal } from '../../portal';

interface State {
  /** The enrolments of the learners on screen, by the uid of an account or the id of a people record. */
  readonly fbEnrollByUid: Readonly<Record<string, readonly Row<Enrollment>[]>>;
  readonly enrollLoadErr: string;
}

export const state: State = { fbEnrollByUid: {}, enrollLoadErr: '' };

export const fields: { _enrollAsk: Asked } = { _enrollAsk: new Map() };

export const methods = {
  /** After a failure `done` is not called, and these learners are not asked for again until the portal's next load. */
  ensureEnrollFor(this: Portal, ids: readonly (string | null | undefined)[], done?: () => void): void {
    const missing = claim(this, ids, this.state.fbEnrollByUid, this._enrollAsk);
    if (missing.length === 0) done?.();
    else
      load(untilNextLoad(this), (data) => data.listEnrollmentsFor(missing), {
        done: (rows) =>
          this.setState(
            (now) => ({ fbEnrollByUid: filed(now.fbEnrollByUid, missing, rows), enrollLoadErr: '' }),
            done,
          ),
        failed: (error) => this.setState({ enrollLoadErr: reasonOf(error, 'Chưa tải được ghi danh.') }),
      });
  },

  /** Each once, also where it is filed under an account and under its people record. */
  enrollRows(this: Portal): readonly Row<Enrollment>[] {
    return distinct(Object.values(this.state.fbEnrollByUid).flat());
  },
};

function filed(held: State['fbEnrollByUid'], asked: readonly string[], rows: readonly Row<Enrollment>[]) {
  const entries = Object.entries({ ...held, ...Object.fromEntries(asked.map((id) => [id, []])) });
  return Object.fromEntries(
    entries.map(([id, known]) => [
      id,
      distinct([...known, ...rows.filter(({ uid, personId }) => uid === id || personId === id)]),
    ]),
  );
}

function distinct(rows: readonly Row<Enrollment>[]): Row<Enrollment>[] {
  return [...new Map(rows.map((row) => [row.id, row])).values()];
}

export function started(page: Portal, { role }: SignedUser): void {
  if (role !== 'admin') return;
  page._enrollAsk = new Map();
  page.setState(state);
}
