import { trimmed } from '../../../common/text';
import type { DataOperations } from '../../contract';
import type { Core } from '../core/core';
import { refusal } from '../core/failure';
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
      );
    },

    async unenrollStudent(classId, studentKey, status?) {
      const id = core.rights.enrolmentId(classId, learnerId(studentKey));
      if (!id) throw refusal();
      return save(core, 'enrollments', { id, status: status || 'withdrawn' }, adminOnly);
    },
  } satisfies Partial<DataOperations>;
}

/** The pickers mark learners without an account as `person:<id>`. */
function learnerId(studentKey: unknown): string {
  return trimmed(studentKey).replace(/^person:/, '');
}
