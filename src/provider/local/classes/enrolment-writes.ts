/*
 * Writes enrolments and keeps the class's `studentUids` in step with them. Both operations reduce
 * the picker's key to a bare id, then give `save` the enrolment together with `learnerList`, which
 * derives the matching change to the class.
 */
import { list } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import type { DataOperations } from '../../contract';
import type { Stored } from '../core/collections';
import type { Core } from '../core/core';
import { refusal } from '../core/failure';
import { type Change, change } from '../core/store';
import { adminOnly, save } from '../core/writing';

/** Learners join a class and leave it. */
export function enrolmentWrites(core: Core) {
  return {
    async enrollStudent(classId, studentKey) {
      const uid = learnerId(studentKey);
      if (!uid) throw refusal('Thiếu học viên.');
      return save(
        core,
        'enrollments',
        {
          id: `${classId}_${uid}`,
          classId,
          uid,
          personId: uid,
          status: 'active',
        },
        adminOnly,
        (enrolment) => learnerList(core, enrolment),
      );
    },

    async unenrollStudent(classId, studentKey, status?) {
      // The id is looked up instead of built from its parts, so a learner without an enrolment is
      // refused and no record is created by leaving.
      const id = core.rights.enrolmentId(classId, learnerId(studentKey));
      if (!id) throw refusal();
      // The patch holds only the id and the status, so `learnerList` depends on getting the merged
      // enrolment, with its `classId` and `uid`.
      return save(core, 'enrollments', { id, status: status || 'withdrawn' }, adminOnly, (enrolment) =>
        learnerList(core, enrolment),
      );
    },
  } satisfies Partial<DataOperations>;
}

/** A class lists the accounts that learn in it now. People without an account are not on that list. */
function learnerList({ store }: Core, { classId, uid, status }: Stored<'enrollments'>): Change[] {
  const listed = store.get('classes', text(classId));
  // Without a stored class or an account there is nothing to list, and the enrolment is saved
  // alone.
  if (!listed || !store.get('users', text(uid))) return [];
  // The learner is taken out before being appended, which prevents duplicates: enrolling a into
  // [a, b] gives [b, a].
  const others = list(listed.studentUids)
    .map(text)
    .filter((other) => other !== uid);
  return [
    change('classes', text(classId), { studentUids: status === 'active' ? [...others, text(uid)] : others }),
  ];
}

/** The pickers mark learners without an account as `person:<id>`. */
function learnerId(studentKey: unknown): string {
  return trimmed(studentKey).replace(/^person:/, '');
}
