import { text } from '../../../common/text';
import type { DataOperations } from '../../contract';
import type { Core } from '../core/core';
import { adminOnly, save } from '../core/writing';

/** A class's own plan for a lesson of its programme. */
export function sessionPlanWrites(core: Core) {
  return {
    async saveSessionPlan(input) {
      return save(
        core,
        `classes/${text(input.classId)}/sessionPlans`,
        { ...input, id: input.sessionId },
        adminOnly,
      );
    },
  } satisfies Partial<DataOperations>;
}
