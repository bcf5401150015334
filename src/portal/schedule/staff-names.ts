import { entryOf } from '../../common/record';
import { text } from '../../common/text';
import type { Row, UserRow } from '../../provider/contract';
import type { Session, User } from '../../records';
import { type Asked, claim, whileSignedIn } from '../kit/asking';
import { load } from '../kit/load';
import type { Portal } from '../portal';
import { UNNAMED } from './week/view';

interface State {
  readonly schedStaffNames: Readonly<Record<User['uid'], string>>;
}

export const state: State = { schedStaffNames: {} };
export const fields: { _schedStaffAsk: Asked } = { _schedStaffAsk: new Map() };

const nameOf = (account: UserRow | null | undefined) => text(account?.name) || text(account?.email);

export const methods = {
  /** Never the uid. */
  staffNameOf(this: Portal, uid: User['uid'] | undefined): string {
    const cached = entryOf(this.state.schedStaffNames, uid);
    const name = nameOf(this.nguoiDung(uid)) || cached;
    return globalThis.OEScheduleOps?.staffLabel(this.myRole(), uid, name) ?? UNNAMED;
  },

  /** Learners and parents may not read the staff's accounts, and never ask for them. */
  async resolveStaffNames(this: Portal, sessions: readonly Row<Session>[]): Promise<void> {
    const enter = (names: readonly (readonly [User['uid'], string])[]) =>
      this.setState((now) => ({ schedStaffNames: { ...now.schedStaffNames, ...Object.fromEntries(names) } }));
    const { schedStaffNames: held } = this.state;
    const uids = claim(this, globalThis.OEScheduleOps?.staffUidsOf(sessions) ?? [], {}, this._schedStaffAsk);
    if (uids.length === 0) return;
    const isInBook = (uid: User['uid']) => nameOf(this.nguoiDung(uid)) !== '';
    enter(uids.map((uid) => [uid, nameOf(this.nguoiDung(uid)) || entryOf(held, uid) || UNNAMED]));
    if (!['admin', 'gv'].includes(this.myRole())) return;

    this.canTenNguoiDung(uids.filter(isInBook));
    const unknown = uids.filter((uid) => !isInBook(uid));
    if (unknown.length === 0) return;
    await load(
      whileSignedIn(this),
      (data) => Promise.all(unknown.map((uid) => data.userOf(uid).catch(() => null))),
      { done: (accounts) => enter(unknown.map((uid, place) => [uid, nameOf(accounts[place]) || UNNAMED])) },
    );
  },
};
