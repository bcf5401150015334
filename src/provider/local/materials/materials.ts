/*
 * Answers reads of materials, their audit entries, curriculum documents, session plans and session
 * standards from the local store. Material lists go through `core.scope`, so each starts from the
 * rows the core hands out for the filters. The library page and its count share `stored`, which
 * adds two filters on top. Plans lie under a class and standards under a programme, so a standard
 * asked for by class first needs that class's programme.
 */
import { fields, list } from '../../../common/record';
import { text } from '../../../common/text';
import type { DataOperations } from '../../contract';
import type { Stored, StoredRow } from '../core/collections';
import type { Core } from '../core/core';
import { foundOrNamed, page } from '../core/paging';

/** The list of materials and what the curriculum says of each session. */
export function materialReads(core: Core) {
  const { store } = core;
  const listed = (filters: unknown) => core.scope('materials', fields(filters));

  /**
   * The library page has two more filters: archived (by flag or status), and `bind`, owned by a class or a
   * programme.
   */
  const stored = (filters: unknown): StoredRow<'materials'>[] => {
    const { bind, status, ...others } = fields(filters);
    // `status` is held back from the scope when it is 'archived', because a row archived by its
    // flag may carry another status and would be lost there.
    const rows = status === 'archived' ? listed(others).filter(isArchived) : listed({ ...others, status });
    // A row with a `classId` counts as 'class' even if it names a programme too.
    return bind ? rows.filter((row) => (row.classId ? 'class' : 'program') === bind) : rows;
  };

  const standards = (programId: unknown) => `programs/${text(programId)}/sessionStandards` as const;

  return {
    listMaterials: async (filters) => listed(filters),
    materials: async (filters) => listed(filters),
    listMaterialsPage: async (filters) => page(foundOrNamed(stored, filters), filters),
    countMaterials: async (filters) => stored(filters).length,
    listMaterialsOfProgram: async (programId) => ({ rows: listed({ programId }), capped: false }),
    listProgramStaffMaterials: async (programId) => listed({ programId }),
    async materialsBySource(sourceIds) {
      // Ids are matched without conversion, so the number 5 does not find a row whose `sourceId`
      // is '5'.
      const wanted = new Set<unknown>(list(sourceIds));
      return listed({}).filter((row) => wanted.has(row.sourceId));
    },
    /** Newest first. */
    listMaterialAudit: async (materialId) =>
      core
        .scope('materialAudit')
        .filter((row) => row.materialId === materialId)
        .sort((a, b) => Number(b.atMs) - Number(a.atMs)),

    getCurriculum: async (docId) => core.doc('curriculum', text(docId)),
    getSessionPlan: async (classId, sessionId) =>
      core.doc(`classes/${text(classId)}/sessionPlans`, text(sessionId)),
    async readSessionStandard(classId, sessionId) {
      // An unknown class, or one without a programme, gives null.
      const programId = store.get('classes', text(classId))?.programId;
      return programId ? core.doc(standards(programId), text(sessionId)) : null;
    },
    getSessionStandardAdmin: async (programId, sessionId) => core.doc(standards(programId), text(sessionId)),
    listSessionStandards: async (programId) =>
      store.entries(standards(programId)).map(([sessionId]) => sessionId),
  } satisfies Partial<DataOperations>;
}

export function isArchived(row: Stored<'materials'>): boolean {
  return Boolean(row.archived) || row.status === 'archived';
}
