/*
 * Lists, searches and counts materials for three kinds of reader. Administrators query the
 * collection directly, teachers get a class's materials plus those of its programme through the
 * server, and learners get the server's list joined with their personal reports. The paged search
 * and the count share one filter builder, so the same query means the same records in both.
 * Several methods answer a reader without the right with an empty list or null, while those meant
 * only for administrators throw.
 */
import { text, trimmed } from '../../../common/text';
import type { Material } from '../../../records';
import type { ListedMaterial, MaterialQuery, Row } from '../../contract';
import type { Cloud } from '../core/cloud';
import { couldBeId, distinctIds, joined, listLimit, pageSize } from '../core/lists';
import type { Room } from '../core/operations';
import { materialRules, searchKey } from '../core/rules';
import type { Database } from '../platform/database';

const mostOfProgram = 800;

/**
 * A capital P and exactly two digits: "P07" passes, "P7" and "P007" do not.
 */
export const isProgramId = (id: unknown) => /^P\d\d$/.test(text(id));

/**
 * Being archived is a flag of its own on the record, not a value of its status, so "archived" is
 * turned into a test of that flag. Binding to the programme means an empty classId.
 */
function matching(db: Database, { kind, programId, classId, status, bind }: MaterialQuery) {
  const state = status === 'archived' ? { archived: true } : { status };
  const materials = db.materials.filter({ kind, programId, classId, ...state });
  return bind === 'program' ? materials.equal({ classId: '' }) : materials;
}

/** Older records lack the server's search keys, and are found only by their whole title, source or id. */
async function exactMatches(db: Database, query: MaterialQuery, typed: string): Promise<Row<Material>[]> {
  // The typed text is tried as title, as source and, if it could be one, as id. couldBeId comes
  // first because not every text can name a document.
  const found = await joined(
    matching(db, query).equal({ title: typed }).limit(20).rows(),
    matching(db, query).equal({ sourceId: typed }).limit(20).rows(),
    couldBeId(typed, 120) ? Promise.all([db.materials.doc(typed).read()]) : [],
  );
  const { kind, programId, classId, status, bind } = query;
  const archivedOnly = status === 'archived';
  // The read by id passes by the filters of the query, so everything found is filtered again here.
  // For archived ones the status is left blank and the flag tested separately.
  return materialRules()
    .filterRows(found, { kind, programId, classId, bind, status: archivedOnly ? '' : status })
    .filter((row) => !archivedOnly || row.archived === true);
}

export function materialLists(cloud: Cloud) {
  /** A teacher asks the server: a query of the programme would take in other classes' materials, and be refused. */
  async function programMaterials(
    db: Database,
    classId: string,
    programId?: string,
  ): Promise<Row<Material>[]> {
    if (!programId) return [];
    if (cloud.isAdmin) return db.materials.equal({ programId }).rows();
    const { user } = cloud;
    // The second function tells the collector whether the same teacher is still signed in, since
    // several pages may take a while.
    const rows = await materialRules().collectProgramPages(
      (cursor) => cloud.data.callReadOp('gvProgramMaterials', { classId, cursor }),
      () => cloud.user === user && user?.role === 'gv',
    );
    return rows.map((row) => ({ ...row, id: text(row.id) }));
  }

  async function learnerMaterials(db: Database, classId: string): Promise<ListedMaterial[]> {
    const rules = materialRules();
    // The scope names the learner whose materials are read. A parent who has not chosen a child is
    // told so; any other refusal gives an empty list.
    const scope = rules.learnerMaterialScope(cloud.user);
    if (!scope.ok) {
      if (scope.reason === 'child') throw new Error('Chọn con để xem học liệu.');
      return [];
    }
    const ask = (cursor: unknown) =>
      cloud.data.callReadOp('learnerMaterialList', { classId, cursor: cursor || undefined });
    // In this order, so that the server's list, which notices a change of child, is the last thing waited for.
    const sameReader = cloud.sameReader();
    // Personal reports are queried directly, under filters for this class and learner. They are
    // reduced to their public fields below, and the id is added back there.
    const reports = await db.materials.equal(rules.personalListFilters(classId, scope.studentUid)).rows();
    const served = await rules.collectLearnerMaterialPages(ask, sameReader, classId);
    return joined<ListedMaterial>(
      served
        .map((row) => rules.opaqueMaterialRow(row, classId))
        .map((row) => ({ ...row, kind: rules.kindOf(row.kind)?.id })),
      reports.map((report) => ({ ...rules.publicMaterialRow(report), id: report.id })),
    );
  }

  return {
    async listMaterials({ classId, programId } = {}) {
      const db = cloud.needDb();
      // Without a class, an administrator gets the first 50 of the whole store and anyone else an
      // empty list.
      if (!classId) return cloud.isAdmin ? [...(await cloud.data.listMaterialsPage({ limit: 50 })).rows] : [];
      if (!cloud.isStaff) return learnerMaterials(db, classId);
      const rows = await joined<Row<Material>>(
        db.materials.equal({ classId }).rows(),
        programMaterials(db, classId, programId),
      );
      // An administrator's programme query brings in other classes too. For class A1, rows with no
      // class or with A1 stay and those of B2 go.
      return rows.filter((row) => !row.classId || row.classId === classId);
    },

    materials: () => cloud.data.listMaterials(),

    async listMaterialsPage(query = {}) {
      const db = cloud.needAdmin('Chỉ quản trị xem toàn kho học liệu.');
      const { bind, cursor } = query;
      // A material of the whole programme has no class, so the two conditions exclude each other
      // and no query is needed.
      if (bind === 'program' && query.classId) return { rows: [], hasMore: false, cursor: null, exact: 0 };
      const typed = trimmed(query.q);
      const key = searchKey(typed);
      const materials = matching(db, query).filter({ bindKey: bind === 'class' ? 'class' : '' });
      // A search by beginning has to be ordered by the searched field first. The id that follows
      // separates equal titles, so that the cursor has a definite place.
      const searched = key ? materials.startsWith('titleNoMark', key).orderBy('titleNoMark') : materials;
      // Exact matches are looked up only for the first page. With a cursor they would come back on
      // every page.
      const [page, matches] = await Promise.all([
        searched.orderBy('id').after(cursor).page(pageSize(query.limit)),
        key && !cursor ? exactMatches(db, query, typed) : [],
      ]);
      // Matches already on the page are dropped, and the others go ahead of it. The first page can
      // thus exceed its limit: 50 rows and 2 matches give 52.
      const exact = matches
        .filter(({ id }) => !page.rows.some((row) => row.id === id))
        .map((row) => ({ ...row, exactMatch: true }) as const);
      return { ...page, rows: [...exact, ...page.rows], exact: exact.length, search: key !== '' };
    },

    async countMaterials({ kind, programId, classId, status, indexedOnly } = {}) {
      const db = cloud.needDb();
      if (!cloud.isAdmin) return null;
      const materials = matching(db, { kind, programId, classId, status });
      // The range leaves out records that have no titleNoMark, so indexedOnly counts just those
      // the title search can find.
      return (indexedOnly ? materials.where('titleNoMark', '>=', '') : materials).count();
    },

    async listMaterialsOfProgram(programId) {
      const db = cloud.needAdmin('Chỉ quản trị xem toàn bộ học liệu của khóa.');
      if (!isProgramId(programId)) throw new Error('Mã khóa không hợp lệ.');
      // `capped` tells the caller that the programme holds more than the 800 rows returned.
      const { rows, done } = await db.materials.equal({ programId }).take(mostOfProgram);
      return { rows, capped: !done };
    },

    async materialsBySource(sourceIds) {
      const db = cloud.needDb();
      const ids = distinctIds(sourceIds).slice(0, listLimit);
      return cloud.isAdmin && ids.length > 0 ? db.materials.where('sourceId', 'in', ids).rows() : [];
    },

    async getMaterialStaffMeta(id) {
      const db = cloud.needDb();
      if (!id) return null;
      // `missing` tells a note that was never stored from one that is empty.
      return (await db.staffNote(id).fields()) ?? { sourceNote: '', missing: true };
    },

    async listMaterialAudit(materialId) {
      const db = cloud.needAdmin('Chỉ quản trị xem lịch sử.');
      // Sorted here, so that the query needs no index of its own.
      const entries = await db.auditLog.equal({ materialId }).limit(50).rows();
      // A missing or zero lesson number becomes null. An entry without a time gets 0 and so sorts
      // last, since the newest come first.
      return entries
        .map(({ id, action, sessionNo, classId, rightsChecked, byUid, atMs }) => ({
          id,
          action,
          sessionNo: Number(sessionNo) || null,
          classId: text(classId),
          rightsChecked: rightsChecked === true,
          byUid,
          atMs: atMs ?? 0,
        }))
        .sort((a, b) => b.atMs - a.atMs);
    },
  } satisfies Room;
}
