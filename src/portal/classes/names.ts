import { fields, filled } from '../../common/record';
import { text } from '../../common/text';
import type { User } from '../../records';
import type { Portal } from '../portal';

export const methods = {
  /** Empty until the name is known; it is asked for meanwhile. */
  personName(this: Portal, uid: User['uid'] | null | undefined): string {
    if (!uid) return '';
    const known = filled(this.state.fbRoster).find((row) => row.uid === uid) ?? this.nguoiDung(uid);
    if (!known) this.canTenNguoiDung([uid]);
    return text(known?.name) || text(fields(known).email);
  },
};
