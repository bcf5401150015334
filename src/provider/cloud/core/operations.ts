import type { Unread } from '../../../common/record';
import type { Submission, User } from '../../../records';
import type { DataOperations, WorkFilters } from '../../contract';
import type { Query } from '../platform/query';

/** The write that was last sent without an id of its own, until it succeeds. */
type PendingOp = Readonly<{ fp: string; opId: string }>;

export type WorkCollection = 'submissions' | 'submissionStats';

/** The contract's operations without the phone's own, and the steps that several of them share. */
export interface CloudOperations extends Omit<DataOperations, 'mobileClassSummary' | 'rosterForSession'> {
  _pendingOp: PendingOp | null;
  _ensureTeacher(staffUid?: User['uid']): Promise<void>;
  _writeUserAdminPatch(
    uid: User['uid'],
    patch: Unread,
    keys: readonly string[],
    action?: string,
  ): Promise<undefined>;
  /** Null where a learner's scope is incomplete; nothing for staff without a class. */
  _workScope(
    collection: WorkCollection,
    filters?: WorkFilters,
  ): Pick<Query<Submission>, 'rows'> | null | undefined;
}

/** One subject's share of the operations. */
export type Room = Partial<CloudOperations>;
