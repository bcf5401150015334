import { filled } from '../../../common/record';
import type { Row } from '../../../provider/contract';
import type { FamilyLink, User } from '../../../records';
import type { Portal } from '../../portal';
import type { NamedLink } from '../records';
import { withoutChild } from './child';
import { unsubscribe } from './rights-watch';

interface Fields {
  _famWatchOff: (() => void) | null;
  _famWatchUid: User['uid'];
  _famWatchGen: number;
  /** The names of the children that this user has seen. */
  _tenCon: Record<User['uid'], string>;
}

export const fields: Fields = { _famWatchOff: null, _famWatchUid: '', _famWatchGen: 0, _tenCon: {} };

type Ticket = ReturnType<OEFamilyWatch['snapshotTicket']>;

export const methods = {
  /** Follows a parent's links with their children. */
  startFamilyWatch(this: Portal): void {
    const data = globalThis.OEAuth?.data;
    const user = this.signedUser();
    if (!data?.watchMyFamilyLinks || user?.role !== 'ph' || user.uid === this._famWatchUid) return;
    this.stopFamilyWatch();
    this._famWatchUid = user.uid;
    const follow = (rows: readonly Row<FamilyLink>[]) => {
      if (user.uid === this._famWatchUid) this.onFamilyLinksChanged(rows);
    };
    this._famWatchOff = data.watchMyFamilyLinks(follow, () => follow([]));
  },

  stopFamilyWatch(this: Portal): void {
    unsubscribe(this._famWatchOff);
    this._famWatchOff = null;
    this._famWatchUid = '';
    this._famWatchGen += 1;
  },

  onFamilyLinksChanged(this: Portal, rows: readonly Row<FamilyLink>[]): void {
    const rules = globalThis.OEFamilyWatch;
    const user = this.signedUser();
    // A locked account's links are refused, which is no news of the family.
    if (!rules || user?.role !== 'ph' || user.uid !== this._famWatchUid || this._isClosed) return;
    this._famWatchGen = rules.bump(this._famWatchGen);
    const ticket = rules.snapshotTicket(user.uid, this._famWatchGen);
    const isCurrent = () => rules.shouldCommit(ticket, this._famWatchUid, this._famWatchGen, user.role);
    if (!isCurrent()) return;

    this.setState({ fbLinks: rules.withCachedNames(rows, this._tenCon) });
    this.phGanTenCon(rows, ticket).then((fbLinks) => {
      if (fbLinks && isCurrent()) this.setState({ fbLinks });
    });
    const active = rows.flatMap(({ status, studentUid }) => (status === 'active' && studentUid) || []);
    const { phChild, phLostChildUid } = this.state;
    if (phLostChildUid && active.includes(phLostChildUid))
      this.setState({ familyNotice: '', phLostChildUid: '' });
    if (phChild && !active.includes(phChild)) {
      this.invalidateChildLoads();
      this.phLinkMatHieuLuc(phChild, active);
    } else if (!phChild && active.length > 0) {
      const saved = active.find((uid) => uid === user.selectedStudentUid);
      this.loadChildProgress(saved ?? active[0] ?? '');
    }
  },

  /** The links with all the names that can be found; nothing when newer links have come meanwhile. */
  async phGanTenCon(
    this: Portal,
    rows: readonly Row<FamilyLink>[],
    ticket: Ticket,
  ): Promise<readonly NamedLink[] | null> {
    const rules = globalThis.OEFamilyWatch;
    const data = globalThis.OEAuth?.data;
    if (!rules || !data) return null;
    const nameless = rules.missingActive(rules.withCachedNames(rows, this._tenCon));
    await Promise.all(
      nameless.map(async ({ studentUid = '' }) => {
        const child = await data.userOf(studentUid).catch(() => null);
        rules.rememberName(
          ticket,
          this._famWatchUid,
          this._famWatchGen,
          this._tenCon,
          studentUid,
          child?.name,
        );
      }),
    );
    return rules.finishNames(ticket, this._famWatchUid, this._famWatchGen, rows, this._tenCon);
  },

  /** The child's name as far as the page knows it, never the uid. */
  phTenCon(this: Portal, uid: User['uid'] = ''): string {
    const { phChildUser, fbLinks } = this.state;
    const shown = phChildUser?.uid === uid || phChildUser?.id === uid ? phChildUser.name : '';
    const linked = filled(fbLinks).find((link) => link.studentUid === uid && link.childName)?.childName;
    const name = this._tenCon[uid] || shown || linked || '';
    if (uid && name) this._tenCon[uid] = name;
    return name;
  },

  /** The parent may no longer see this child: takes it off the page and shows another one that is still linked. */
  async phLinkMatHieuLuc(
    this: Portal,
    uid: User['uid'],
    active?: readonly User['uid'][],
    alsoRefused: readonly User['uid'][] = [],
  ): Promise<void> {
    const request = this._req;
    const familyNotice =
      'Trung tâm vừa thay đổi liên kết gia đình. Bạn không còn xem được dữ liệu của học viên vừa mở.';
    this.setState({
      ...withoutChild(this),
      phChild: '',
      familyNotice,
      phLostChildUid: uid,
    });
    let remaining = active;
    if (!remaining) {
      const links = await globalThis.OEAuth?.data.myFamilyLinks().catch(() => []);
      if (request !== this._req) return;
      this.setState({ fbLinks: links ?? [] });
      remaining = filled(links).flatMap((link) => (link.status === 'active' && link.studentUid) || []);
    }
    // Each is tried once: while the provider refuses them all, they would take turns for ever.
    const refused = [...alsoRefused, uid];
    const next = remaining.find((child) => !refused.includes(child));
    if (next) this.loadChildProgress(next, { familyNotice, refused });
    else this.showClasses([]);
  },
};
