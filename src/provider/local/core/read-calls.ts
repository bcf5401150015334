import { text } from '../../../common/text';
import type { CallHandlers, DataOperations, ReadName } from '../../contract';
import { demoProgram } from '../materials/program';
import type { Core } from './core';
import { refusal } from './failure';
import { adminOnly, staffRoles } from './writing';

/** What the pages ask of the centre's server by name. */
export function readCalls(core: Core) {
  const { rights, store } = core;

  /** The server has no such function, and no page asks for it. */
  const offlineOnly = {
    async staffSummary() {
      await core.call('whenReady');
      const ids = new Set(rights.myClassIds());
      return {
        classes: core.rows('classes', (_, id) => ids.has(id)),
        sessions: core.scope('sessions'),
        logs: core.scope('sessionLogs'),
      };
    },
  };

  const calls: Partial<CallHandlers<ReadName>> = {
    ...offlineOnly,

    async learnerCatalog({ classId }) {
      const record = store.get('classes', text(classId));
      if (!record || !rights.canClass(classId)) throw refusal('Không có quyền lớp demo.');
      const programId = text(record.programId);
      return { scope: 'learner', classId, programId, program: demoProgram(core, programId, text(classId)) };
    },

    async staffCatalog({ programId }) {
      if (!rights.roleNeed(staffRoles)) throw refusal('Không có quyền nội dung giáo viên demo.');
      const classes = store.entries('classes').filter(([, row]) => row.programId === programId);
      const classId = classes.find(([id]) => rights.canClass(id))?.[0];
      if (!classId && !rights.roleNeed(adminOnly)) throw refusal('Không có lớp demo thuộc khóa này.');
      return {
        scope: 'staff',
        programId,
        sourceWorkbook: 'Quilo Android DEMO - dữ liệu minh họa',
        program: demoProgram(core, text(programId), classId),
      };
    },

    async staffCatalogAux({ part, programId }) {
      if (!rights.roleNeed(staffRoles)) throw refusal('Không có quyền.');
      return { ok: true, part, programId, data: { programs: {}, pilots: {}, items: [] } };
    },

    adminOpsStats: () => core.call('adminOpsByScreen', 'home'),

    async sessionStandardRead({ classId, sessionId }) {
      await core.call('whenReady');
      return core.call('readSessionStandard', text(classId), text(sessionId));
    },

    certList: (payload) => core.call('listCertificatesPage', payload),

    classRosterPage: ({ classId, part = 'current', q, after }) =>
      core.call('classRosterPage', text(classId), part, text(q), after),
  };

  return {
    async callReadOp(name, payload) {
      const call = Object.hasOwn(calls, name) ? calls[name] : undefined;
      if (!call) throw refusal(`Phần ${name} chưa mô phỏng trong demo.`);
      return call({ ...payload });
    },
  } satisfies Partial<DataOperations>;
}
