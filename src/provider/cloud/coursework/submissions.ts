/*
 * Reads submissions, their totals and their version history. What may be read is decided in one
 * place, `_workScope`, which the two lists go through: staff see a class, learners only their own
 * work in it. The history is read a page at a time, or in a loop up to a fixed number of pages
 * when all of it is asked for.
 */
import type { Cursor, VersionRow, WorkFilters } from '../../contract';
import type { Cloud } from '../core/cloud';
import { pageSize } from '../core/lists';
import type { Room, WorkCollection } from '../core/operations';
import { assignmentRules } from './assignments';

/**
 * Ends the loop even if the pages never do. At 50 rows a page it is enough for 10,050 versions.
 */
const mostVersionPages = 201;

/** The read-only window hands a scope out too, and a query carries the database's whole client, which can write. */
function onlyRows<Rows>(query: { rows(): Rows }) {
  return { rows: () => query.rows() };
}

export function submissions(cloud: Cloud) {
  async function rowsInScope(
    collection: WorkCollection,
    filters: WorkFilters | undefined,
    incomplete: string,
  ) {
    cloud.needDb();
    const scope = cloud.data._workScope(collection, filters);
    if (scope === null) throw new Error(incomplete);
    // Null means that a learner's class or identity is missing, which is an error. Undefined means
    // that staff have chosen no class, which is simply an empty list.
    return scope ? scope.rows() : [];
  }

  return {
    _workScope(collection, { classId, assignmentId } = {}) {
      const work = cloud.database()[collection];
      if (cloud.isStaff) return classId ? onlyRows(work.equal({ classId })) : undefined;
      const { learnerUid } = cloud;
      if (!classId || !learnerUid) return null;
      return onlyRows(work.filter(assignmentRules().ownSubmissionFilters(assignmentId, learnerUid, classId)));
    },

    listSubmissions: (filters) => rowsInScope('submissions', filters, 'Thiếu ngữ cảnh lớp khi tải bài nộp.'),
    listSubmissionStats: (filters) =>
      rowsInScope('submissionStats', filters, 'Thiếu ngữ cảnh lớp khi tải tổng hợp bài nộp.'),

    async listSubmissionVersions(submission, options = {}) {
      const db = cloud.needDb();
      if (!submission?.id || !submission.classId) throw new Error('Thiếu bài nộp.');
      const { id, classId, studentUid } = submission;
      const versions = db
        .versions(id)
        .filter({ classId, studentUid: cloud.isStaff ? '' : studentUid })
        .orderBy('version');
      const pageAfter = async (after: Cursor) => {
        const { rows, done, cursor } = await versions
          .after(after)
          .take(pageSize(options.limit, { usual: 50 }));
        // The row's own id moves to `verDoc`, because `id` is set to that of the submission.
        return { rows: rows.map((row) => ({ ...row, id, verDoc: row.id })), hasMore: !done, cursor };
      };
      if (!options.all) return pageAfter(options.cursor);

      const rows: VersionRow[] = [];
      // Reading everything still starts after the caller's cursor, if there is one.
      let { cursor } = options;
      for (let read = 0; read < mostVersionPages; read++) {
        const page = await pageAfter(cursor);
        rows.push(...page.rows);
        if (!page.hasMore) return rows;
        cursor = page.cursor;
      }
      // Fails rather than passing off a part of the history as the whole.
      throw new Error('Lịch sử bài nộp quá dài, chưa đọc hết.');
    },
  } satisfies Room;
}
