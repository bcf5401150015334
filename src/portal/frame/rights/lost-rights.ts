import { fields as fieldsOf, filled } from '../../../common/record';
import { text } from '../../../common/text';
import type { Patch, Portal } from '../../portal';
import { classIdOf } from './class-rows';

interface State {
  /** Why something has gone from the page. Stays until it is closed. */
  readonly quyenNotice: string;
}
export const state: State = { quyenNotice: '' };

interface Fields {
  /** The account may see nothing for now. */
  _isClosed: boolean;
  /** The notice of the last lost class, which goes when the class is back. */
  _lostClass: { readonly id: string; readonly notice: string };
}

export const fields: Fields = { _isClosed: false, _lostClass: { id: '', notice: '' } };

/** The next user must not see the notice. It outlasts a sign-out, so that a locked-out user can read why. */
export function actorChanged(page: Portal): Partial<State> {
  page._isClosed = false;
  return page.signedUser() ? { quyenNotice: '' } : {};
}

export const methods = {
  /**
   * What the state becomes when only these classes are still allowed; empty when nothing on the page is lost. `gone` is
   * a class that the caller knows to be lost, whether or not a screen has it open.
   */
  goBoLopMatQuyen(this: Portal, allowed: readonly string[], gone?: string): Patch {
    const { fbClasses, quyenNotice } = this.state;
    const isUnknown = allowed.length === 0 && !fbClasses;
    if (isUnknown && !gone) return {};
    const answers = this.askFeatures(({ classesAllowed }) => classesAllowed?.(this, allowed));
    const patch: Patch = Object.assign({}, ...answers.map((answer) => answer?.patch));
    const lost = answers.find((answer) => answer?.lost)?.lost ?? gone;
    const last = this._lostClass;
    const isBack = allowed.includes(last.id) && quyenNotice === last.notice;
    if (!lost) return isBack ? { ...patch, quyenNotice: '' } : patch;
    this.invalidateChildLoads();
    this._lostClass = { id: lost, notice: this.cauLopKhongCon(lost) };
    return {
      fbClasses: fbClasses?.filter((row) => allowed.includes(classIdOf(row))) ?? null,
      ...patch,
      // A dialog of the lost class has been closed by that class's page. What is typed in another one stays.
      ...(!this.hasDialogInput() && this.droppedDialog()),
      ...this.patchOfFeatures(({ classLost }) => classLost?.(this)),
      quyenNotice: this._lostClass.notice,
    };
  },

  /** The notice that a class is no longer the user's. */
  cauLopKhongCon(this: Portal, id: string): string {
    const known = filled(this.state.fbClasses).find((row) => row.id === id || row.code === id);
    const ownId = id.includes(':') || id.length > 32 ? '' : id;
    const label = text(known?.code) || text(fieldsOf(known).name) || ownId;
    return (
      `${label ? `Lớp ${label}` : 'Một lớp'} vừa được trung tâm cập nhật nên không còn trong danh sách của bạn. ` +
      'Nội dung của lớp đã được đóng lại. Nếu bạn cho là nhầm, liên hệ trung tâm giúp mình nhé.'
    );
  },

  /** For an account that may no longer see anything: its screens are those of a user without classes or children. */
  onTaiKhoanKhoa(this: Portal, message = ''): void {
    const quyenNotice =
      message || 'Tài khoản vừa bị khóa nên cổng đã đóng nội dung. Liên hệ trung tâm nếu bạn cho là nhầm.';
    const closed = { ...this.goBoLopMatQuyen([]), ...this.dropRecords(), fbLinks: [], quyenNotice };
    this._isClosed = true;
    this.showClasses([], closed);
  },

  /** The account is open again, and reads everything as after a sign-in. */
  reopenPortal(this: Portal): void {
    // Those that were refused meanwhile have ended.
    this.stopFamilyWatch();
    this.stopRightsWatch();
    this.setState(this.dropRecords());
    this.loadPortalData(this.liveAuth());
  },
};
