/** An administrator looks at one real learner's pages. Nobody is impersonated: every read is the administrator's own. */
import type { DataOperations, UserRow } from '../../provider/contract';
import type { ClassRecord, User } from '../../records';
import type { Loaded } from '../frame/records';
import { begin, load, reasonOf } from '../kit/load';
import type { Patch, Portal } from '../portal';
import { noClass } from './open-class';

interface State {
  readonly lmsViewUid: User['uid'];
  readonly lmsViewUser: UserRow | null;
  /** Null while they load and after a failure; empty for an account that is no active learner. */
  readonly lmsViewClasses: Loaded<ClassRecord>;
  readonly lmsViewErr: string;
}

/**
 * Also the reset value: `clearLmsView` spreads it, so a field added here is cleared along with the
 * rest.
 */
export const state: State = { lmsViewUid: '', lmsViewUser: null, lmsViewClasses: null, lmsViewErr: '' };

export const fields = { _lmsViewReq: 0 };

export const methods = {
  async loadLmsViewStudent(this: Portal, uid: User['uid']): Promise<void> {
    // Clearing comes before the test for an empty uid, so choosing nobody also removes the last
    // learner's records.
    this.clearLmsView();
    if (!uid) return;
    const isConnected = Boolean(globalThis.OEAuth?.data.classesOfStudent);
    const lmsViewErr = isConnected ? '' : 'Chưa nối được cổng để tải lớp học viên.';
    this.setState({ lmsViewUid: uid, lmsViewErr });
    if (!isConnected) return;
    await load(begin(this, '_lmsViewReq'), (data) => readLearner(data, uid), {
      done: (learner) => this.setState(learner),
    });
  },

  clearLmsView(this: Portal): void {
    // Counting up makes an answer that is still on its way outdated, so it can't put the former
    // learner back after the reset.
    this._lmsViewReq += 1;
    this.dropOpsData();
    this.dropWork();
    this.setState({ ...state, ...noClass, ...this.dropOpenedMaterials(), fbProgress: null });
  },
};

async function readLearner(data: DataOperations, uid: User['uid']): Promise<Patch> {
  // Each read handles its own rejection, so one failure doesn't lose the other answers. When the
  // classes fail, the patch carries just `lmsViewErr` and `lmsViewClasses` stays null, which
  // differs from an empty list.
  const [lmsViewUser, fbProgress, classes] = await Promise.all([
    data.userOf(uid).catch(() => null),
    data.progressOf(uid).catch(() => null),
    data.classesOfStudent(uid).then(
      (lmsViewClasses) => ({ lmsViewClasses }),
      (error) => ({ lmsViewErr: reasonOf(error, 'Không tải được lớp của học viên này.') }),
    ),
  ]);
  // A record without `active` counts as active; only an explicit false shuts it out. The other
  // branch leaves out the user and the progress, even though they were read.
  return lmsViewUser?.role === 'hv' && lmsViewUser.active !== false
    ? { lmsViewUser, fbProgress, ...classes }
    : { lmsViewClasses: [], lmsViewErr: 'Hồ sơ không phải học viên đang hoạt động.' };
}
