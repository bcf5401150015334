import type { UserRow } from '../../../provider/contract';
import type { User } from '../../../records';
import type { Portal } from '../../portal';
import { rememberChild, withoutChild } from '../rights/child';
import { unsubscribe } from '../rights/rights-watch';

interface Fields {
  _userWatchOff: (() => void) | null;
  _userWatchUid: User['uid'];
}

export const fields: Fields = { _userWatchOff: null, _userWatchUid: '' };

export const methods = {
  /** Follows the signed user's own record: the account may be locked, a parent may choose a child in another window. */
  startUserWatch(this: Portal): void {
    const data = globalThis.OEAuth?.data;
    const uid = this.signedUser()?.uid;
    if (!data?.watchMyUser || !uid || uid === this._userWatchUid) return;
    this.stopUserWatch();
    this._userWatchUid = uid;
    this._userWatchOff = data.watchMyUser(
      (user) => uid === this._userWatchUid && this.onMyUserChanged(user),
      () => {
        if (uid === this._userWatchUid)
          this.onTaiKhoanKhoa('Không đọc được hồ sơ đăng nhập. Nội dung cổng đã được đóng.');
      },
    );
  },

  stopUserWatch(this: Portal): void {
    unsubscribe(this._userWatchOff);
    this._userWatchOff = null;
    this._userWatchUid = '';
  },

  onMyUserChanged(this: Portal, record: Partial<UserRow>): void {
    const user = this.signedUser();
    if (!user || user.uid !== this._userWatchUid) return;
    const isLocked = record.active === false || record.authDisabled === true;
    const isNews = isLocked !== (user.active === false);
    // The provider heeds this mark too.
    if (isNews) Object.assign(user, { active: !isLocked });
    if (isLocked) {
      if (isNews) this.onTaiKhoanKhoa();
      return;
    }
    if (this._isClosed) {
      this.reopenPortal();
      return;
    }
    const { fbLinks, phChild } = this.state;
    const remote = record.selectedStudentUid;
    if (user.role !== 'ph' || !fbLinks || this._phChoice || (remote && remote === this._phPickUid)) return;
    const next = globalThis.OEPhView?.remoteChildAction(remote, phChild, fbLinks);
    if (!next || next.action === 'keep') return;

    this.invalidateChildLoads();
    this._schedClassIds = '';
    const familyNotice = phChild ? 'Bạn đã chuyển hồ sơ của con ở cửa sổ khác.' : '';
    if (next.action === 'load') {
      this.loadChildProgress(next.uid, { skipWrite: true, familyNotice });
      return;
    }
    rememberChild('');
    this.showClasses([], { ...withoutChild(this), phChild: '', familyNotice });
  },
};
