import { fields as fieldsOf } from '../../../common/record';
import { text } from '../../../common/text';
import { begin, load } from '../../kit/load';
import type { Portal } from '../../portal';

interface Fields {
  _rightsWatchOff: (() => void) | null;
  _rightsWatchKey: string;
  _rightsWatchGen: number;
  /** The classes that the user was last known to have, sorted, one a line. */
  _schedClassIds: string;
  _quyenReq: number;
}

export const fields: Fields = {
  _rightsWatchOff: null,
  _rightsWatchKey: '',
  _rightsWatchGen: 0,
  _schedClassIds: '',
  _quyenReq: 0,
};

interface Snapshot {
  readonly kind: string;
  readonly rows: readonly object[];
}

/**
 * A teacher's classes are asked for every minute. A question that got no answer takes no class away: that would close
 * the register that is being filled in, at every gap in the network. So it is when only the sign-in could not be renewed
 * in time, as on a device that wakes up; one that has ended is told of by the provider.
 */
const isUnanswered = (error: unknown) =>
  /^functions\/(internal|unavailable|deadline-exceeded|unauthenticated)$/.test(text(fieldsOf(error).code));

export const methods = {
  /** Follows the classes that the user may see. An administrator sees them all. */
  startRightsWatch(this: Portal): void {
    const rules = globalThis.OERightsWatch;
    const data = globalThis.OEAuth?.data;
    const user = this.signedUser();
    if (user?.role === 'admin') this.stopRightsWatch();
    if (!rules || !data?.watchMyMembership || !user || user.role === 'admin') return;
    const studentUid = user.role === 'ph' ? user.selectedStudentUid || this.state.phChild : '';
    const key = rules.watchKey(user.role, user.uid, studentUid);
    if (key === this._rightsWatchKey && this._rightsWatchOff) return;
    this.stopRightsWatch();
    this._rightsWatchKey = key;
    const gen = rules.bump(this._rightsWatchGen);
    this._rightsWatchGen = gen;
    this._rightsWatchOff = data.watchMyMembership(
      (snapshot) => this.onMembershipChanged(snapshot, gen),
      (error) => {
        // A teacher who is made an administrator is refused too, and may first save what they are typing: only teachers'
        // classes are asked for again.
        const isTyping = user.role === 'gv' && this.hasDialogInput();
        if (!isUnanswered(error) && !isTyping)
          this.onMembershipChanged({ kind: 'enrollments', rows: [] }, gen);
      },
      { studentUid },
    );
  },

  stopRightsWatch(this: Portal): void {
    unsubscribe(this._rightsWatchOff);
    this._rightsWatchOff = null;
    this._rightsWatchKey = '';
    this._rightsWatchGen += 1;
  },

  onMembershipChanged(this: Portal, snapshot: Snapshot, gen: number): void {
    const rules = globalThis.OERightsWatch;
    const user = this.signedUser();
    // A locked account keeps its own notice: none about a lost class may replace it.
    if (!rules || !user || user.role === 'admin' || this._isClosed) return;
    if (!this._rightsWatchKey || gen !== this._rightsWatchGen || this._phChoice) return;
    const allowed = rules.classIdsFromSnap(snapshot.kind, snapshot.rows);
    const key = rules.idsKey(allowed);
    const isOther = key !== this._schedClassIds;
    const [lost] = this._schedClassIds
      .split('\n')
      .filter((id) => id && !allowed.includes(id) && !rules.parentCacheKey(id));
    this._schedClassIds = key;

    const patch = this.goBoLopMatQuyen(allowed, lost);
    const dropped = Object.keys(patch).length > 0;
    if (dropped) this.setState(patch);

    if (isOther) this.lamMoiQuyenLop();
    this.askFeatures(({ rightsInDoubt }) => rightsInDoubt?.(this, isOther ? 'other' : 'same'));
    rules.trace('listener', { role: user.role, ids: allowed, dropped });
  },

  /** Reads the user's classes again, on the way back to the window and when they have changed. */
  async lamMoiQuyenLop(this: Portal): Promise<void> {
    const role = this.signedUser()?.role;
    if (!role || role === 'admin' || this._phChoice) return;
    await load(begin(this, '_quyenReq', '_req'), (data) => data.myClasses(), {
      done: (fbClasses) =>
        this.setState((now) => ({
          fbClasses,
          ...this.patchOfFeatures(({ classesReread }) => classesReread?.(now, fbClasses)),
        })),
    });
  },
};

export function unsubscribe(off: (() => void) | null): void {
  try {
    off?.();
  } catch (error) {
    console.warn('The watch had ended already:', error);
  }
}
