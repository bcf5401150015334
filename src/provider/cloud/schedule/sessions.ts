/** The timetable: read from the database, written by the server. */
import { list } from '../../../common/record';
import { text, trimmed } from '../../../common/text';
import type { Session, SessionPrivate } from '../../../records';
import type { Row, SessionMeta } from '../../contract';
import type { Cloud } from '../core/cloud';
import { distinctIds, joined } from '../core/lists';
import type { Room } from '../core/operations';
import { scheduleRules } from '../core/rules';
import type { Database } from '../platform/database';

const queriesAtOnce = 4;

/**
 * Runs a query for each id, with at most four under way. Given ten ids, four start at once and
 * each later one goes to whichever worker is free first. Rows therefore come in order of arrival,
 * and one failed query rejects the whole call. An id must not be empty, since that would end its
 * worker's loop.
 */
async function fewAtOnce<T>(
  ids: readonly string[],
  ask: (id: string) => Promise<readonly T[]>,
): Promise<T[]> {
  const waiting = [...ids];
  const found: T[] = [];
  const work = async () => {
    // The shift happens before the wait, so two workers never take the same id.
    for (let id = waiting.shift(); id; id = waiting.shift()) found.push(...(await ask(id)));
  };
  await Promise.all(Array.from({ length: queriesAtOnce }, work));
  return found;
}

/**
 * Prefers the separate private record. Without one it looks for the same fields on the session
 * itself and marks the answer with legacyParent; when these are empty too, or the session is
 * missing, it gives null.
 */
async function privateMeta(db: Database, sessionId: string): Promise<SessionMeta | null> {
  const meta = await db.sessionPrivate(sessionId).fields();
  if (meta) return meta;
  const { history, byUid, cancelReason } = (await db.sessions.doc(sessionId).fields()) ?? {};
  if (!history && !byUid && !cancelReason) return null;
  return { history: list(history).length ? history : [], byUid, cancelReason, legacyParent: true };
}

export function sessions(cloud: Cloud) {
  const publicRow = (row: Row<Session & SessionPrivate>): Row<Session> =>
    scheduleRules().mapPublicSession(cloud.user?.role, row);

  return {
    async listSessionsRange(from, to, classIds) {
      const db = cloud.needDb();
      const ids = distinctIds(classIds);
      const range = db.sessions.whereGiven('date', '>=', from).whereGiven('date', '<=', to);
      // Only an administrator may leave the classes out to get the whole range. For others an
      // empty list asks no class query, and a teacher still gets the sessions they staff.
      if (cloud.isAdmin && ids.length === 0) return (await range.rows()).map(publicRow);
      const rows = await joined(
        fewAtOnce(ids, (classId) => range.equal({ classId }).rows()),
        // A teacher also stands in at single sessions of other classes.
        cloud.user?.role === 'gv' ? range.equal({ staffUid: db.uid }).rows() : [],
      );
      // Sorted here because the rows come from several queries in no fixed order.
      return scheduleRules().sortSessions(rows.map(publicRow));
    },

    async sessionById(sessionId) {
      const { sessions } = cloud.needDb();
      // An empty id makes no valid document path, so a placeholder id is looked up instead.
      const found = await sessions.doc(sessionId || '_').read();
      return found && publicRow(found);
    },

    async recordSession(sessionId) {
      if (!sessionId) return null;
      const session = cloud.needDb().sessions.doc(sessionId);
      // A failed read looks like a missing session here. A save must not decide by this answer
      // whether it has a make-up, which is why makeupOf does its own read and lets most failures
      // through.
      return session.read().catch(() => null);
    },

    async sessionPrivateMeta(sessionId) {
      const id = trimmed(sessionId);
      if (!id) return null;
      const db = cloud.needDb();
      // Others than administrators get null without a read, and a failed read gives null as well.
      return cloud.isAdmin ? privateMeta(db, id).catch(() => null) : null;
    },

    adminScheduleConflicts: (query) => cloud.data.callReadOp('adminScheduleConflicts', query ?? {}),
    sessionCreate: (input) => cloud.data.callTrustedOp('sessionCreate', input),
    sessionMove: (input) => cloud.data.callTrustedOp('sessionMove', input),
    sessionCancel: (input) => cloud.data.callTrustedOp('sessionCancel', input),
    sessionMakeup: (input) => cloud.data.callTrustedOp('sessionMakeup', input),
    sessionSetContent: (sessionId, contentSessionNo, opId) =>
      cloud.data.callTrustedOp('sessionSetContent', { sessionId, contentSessionNo, opId }),

    sessionStudentPreview: (classId, items, excludeSessionId, place) =>
      cloud.data.callReadOp('sessionStudentPreview', {
        classId,
        items: items ?? [],
        excludeSessionId: text(excludeSessionId),
        ...place,
      }),

    bulkMoveList: (classId, from, to, after) =>
      cloud.data.callReadOp('bulkMoveList', {
        classId: text(classId),
        from: text(from),
        to: text(to),
        after: after || '',
      }),
    bulkMovePreview: (query) => cloud.data.callReadOp('bulkMovePreview', query),
  } satisfies Room;
}
