/*
 * Lists, saves and publishes the assignments of a class. Staff query the database directly, while
 * a learner's list is collected page by page through a server call. Saving and publishing are
 * separate steps: a save leaves the status of a stored assignment alone, and publishing checks the
 * record as it is stored, not what a form holds. The checks themselves come from rules on
 * `globalThis`, which are looked up at each call and must be loaded by then.
 */
import { text } from '../../../common/text';
import type { Cloud } from '../core/cloud';
import { codeOf, failure, loaded, messageOf, refuseWith } from '../core/errors';
import { pageSize, shortPages } from '../core/lists';
import type { Room } from '../core/operations';

export const assignmentRules = () => loaded(globalThis.OEAssignOps, 'Thiếu module giao bài.');

/** The server lists them, because a stored assignment names its material and its rubric. */
async function learnerAssignments(cloud: Cloud, classId: string) {
  const rules = globalThis.OEMaterials;
  const collect = loaded(rules?.collectLearnerAssignmentPages, 'Chưa nối được danh sách bài giao.');
  // The first page has no cursor yet; a null or empty one is sent as undefined.
  const ask = (cursor: unknown) =>
    cloud.data.callReadOp('learnerAssignmentList', { classId, cursor: cursor || undefined });
  try {
    return await collect(ask, cloud.sameReader(), classId);
  } catch (error) {
    // The rules' own wording wins, then the error's message. An empty string from either falls
    // through to the general advice below, and the error's code is kept.
    const message = rules?.assignmentListError?.(error) ?? messageOf(error);
    throw failure(codeOf(error), message || 'Không tải được bài giao. Bấm Tải lại.');
  }
}

export function assignments(cloud: Cloud) {
  return {
    async listAssignments({ classId } = {}) {
      const db = cloud.needDb();
      if (!classId) return [];
      if (!cloud.isStaff) return learnerAssignments(cloud, classId);
      return db.assignments.equal(assignmentRules().staffAssignmentFilters(classId)).rows();
    },

    async listAssignmentsPage(classId, cursor, limit) {
      const ordered = cloud.needDb().assignments.equal({ classId }).orderBy('id');
      const page = await ordered.after(cursor).page(pageSize(limit, shortPages));
      // An empty page has no last row, so its cursor is null.
      return { ...page, cursor: page.rows.at(-1)?.id ?? null };
    },

    async saveAssignment(input) {
      const db = cloud.needDb();
      const rules = assignmentRules();
      refuseWith(rules.checkAssignment(input));
      const assignment = db.assignments.doc(text(input.id) || rules.newAssignmentId());
      const stored = await assignment.read();
      // The status is split off here so that the merge can leave it out. A stored record without a
      // status still gets one, but no new `createdAt`.
      const { status, ...built } = rules.buildCreateAssignment(input, db.uid);
      const record = { ...built, updatedAt: db.now() };
      if (stored && stored.classId !== record.classId) throw new Error('Không đổi lớp sau khi tạo bài.');
      // A colleague may publish a stored one meanwhile.
      await db.write((batch) =>
        stored?.status
          ? batch.merge(assignment, record)
          : batch.merge(assignment, { ...record, status, ...(!stored && { createdAt: db.now() }) }),
      );
      return { id: assignment.id };
    },

    async publishAssignment(id, on) {
      const db = cloud.needDb();
      const assignment = db.assignments.doc(id);
      const stored = await assignment.read();
      if (!stored) throw new Error('Không tìm thấy bài giao.');
      if (on) refuseWith(assignmentRules().checkPublishAssignment(stored));
      // Reports count an assignment in the period in which it was given.
      const since = on && stored.status !== 'published' && { publishedAt: db.now() };
      // Publishing what is already published, or withdrawing it, makes `since` false, which
      // spreads to nothing and keeps the earlier date. Withdrawn and published again, it gets a
      // new one.
      await db.write((batch) =>
        batch.update(assignment, { status: on ? 'published' : 'draft', ...since, ...db.signature() }),
      );
      return undefined;
    },

    classWorkStats: (classId, ids) => cloud.data.callReadOp('classWorkStats', { classId, ids: ids ?? [] }),
  } satisfies Room;
}
