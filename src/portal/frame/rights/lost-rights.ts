import { fields, filled } from '../../../common/record';
import { text } from '../../../common/text';
import type { Patch, Portal } from '../../portal';

interface State {
  /** Why something has gone from the page. Stays until it is closed. */
  readonly quyenNotice: string;
}
export const state: State = { quyenNotice: '' };

/** The next user must not see the notice. It outlasts a sign-out, so that a locked-out user can read why. */
export function actorChanged(page: Portal): Partial<State> {
  return page.signedUser() ? { quyenNotice: '' } : {};
}

export const methods = {
  /**
   * What the state becomes when only these classes are still allowed; empty when nothing on the page is lost. `gone` is
   * a class that the caller knows to be lost, whether or not a screen has it open.
   */
  goBoLopMatQuyen(this: Portal, allowed: readonly string[], gone?: string): Patch {
    const isUnknown = allowed.length === 0 && !this.state.fbClasses;
    if (isUnknown && !gone) return {};
    const answers = this.askFeatures(({ classesAllowed }) => classesAllowed?.(this, allowed));
    const patch: Patch = Object.assign({}, ...answers.map((answer) => answer?.patch));
    const lost = answers.find((answer) => answer?.lost)?.lost ?? gone;
    if (!lost) return patch;
    this.invalidateChildLoads();
    return {
      ...patch,
      ...this.droppedDialog(),
      ...this.patchOfFeatures(({ classLost }) => classLost?.(this)),
      quyenNotice: this.cauLopKhongCon(lost),
    };
  },

  /** The notice that a class is no longer the user's. */
  cauLopKhongCon(this: Portal, id: string): string {
    const known = filled(this.state.fbClasses).find((row) => row.id === id || row.code === id);
    const ownId = id.includes(':') || id.length > 32 ? '' : id;
    const label = text(known?.code) || text(fields(known).name) || ownId;
    return (
      `${label ? `Lớp ${label}` : 'Một lớp'} vừa được trung tâm cập nhật nên không còn trong danh sách của bạn. ` +
      'Nội dung của lớp đã được đóng lại. Nếu bạn cho là nhầm, liên hệ trung tâm giúp mình nhé.'
    );
  },

  /** Closes all that the portal shows, for an account that may no longer see it. */
  onTaiKhoanKhoa(this: Portal, message = ''): void {
    const patch = {
      ...this.goBoLopMatQuyen([]),
      ...this.droppedDialog(),
      ...this.patchOfFeatures(({ accountClosed }) => accountClosed?.(this)),
      fbClasses: [],
      quyenNotice:
        message || 'Tài khoản vừa bị khóa nên cổng đã đóng nội dung. Liên hệ trung tâm nếu bạn cho là nhầm.',
    };
    this.invalidateChildLoads();
    this.setState(patch);
  },
};
