import type { SignedUser } from '../../provider/contract';
import type { User } from '../../records';

/** Whose results are shown: the child that a parent has chosen, else the user's own. */
export function viewedLearner({ role, uid, selectedStudentUid }: SignedUser): User['uid'] | undefined {
  return role === 'ph' ? selectedStudentUid : uid;
}
