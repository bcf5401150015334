/*
 * Answers reads of sessions, attendance, corrections and logs from the local store, without
 * changing it. Most lists start from `core.scope` and are then narrowed by class, day or session.
 * Ids and numbers from callers are turned into text where stored values may differ in type.
 */
import { fields, list, type Unread } from '../../../common/record';
import { text } from '../../../common/text';
import type { DataOperations } from '../../contract';
import type { Core } from '../core/core';

/** The timetable and what teachers recorded of it. */
export function sessionReads(core: Core) {
  const ofClasses = (classIds: unknown) => {
    const wanted = new Set<unknown>(list(classIds));
    return (row: Unread) => wanted.has(row.classId);
  };

  return {
    async listSessionsRange(from, to, classIds) {
      // An empty list means no limit by class here, whereas in `classSessionSummary` it matches no
      // row.
      const inClasses = list(classIds).length ? ofClasses(classIds) : () => true;
      return core.scope('sessions').filter((row) => {
        const date = text(row.date);
        // Both bounds are inclusive and an empty one is open; days compare as text.
        return (!from || date >= from) && (!to || date <= to) && inClasses(row);
      });
    },
    async sessionById(sessionId) {
      const [session] = core.rows('sessions', (_, id) => id === sessionId);
      // A session that does not exist and one the user may not see give the same null.
      return session && core.rights.canClass(session.classId) ? session : null;
    },
    async classSessionSummary(classIds) {
      const inClasses = ofClasses(classIds);
      return { agg: core.rows('aggSessions', inClasses), logs: core.scope('sessionLogs').filter(inClasses) };
    },

    async listAttendance(filters) {
      // Compared as text, so 4 and "4" match; an empty number keeps the rows of all sessions.
      const sessionNo = text(fields(filters).sessionNo);
      return core
        .scope('attendance', fields(filters))
        .filter((row) => !sessionNo || text(row.sessionNo) === sessionNo);
    },
    async listAttendanceEdits(classId, sessionNo, studentUid, context) {
      const { makeupSid } = fields(context);
      // Class WAY-01, session 4 and make-up `makeup1` give `WAY-01_4_mmakeup1_` plus the learner,
      // so a make-up's corrections stay apart from those of the regular session 4.
      const session = makeupSid ? `${text(sessionNo)}_m${text(makeupSid)}` : text(sessionNo);
      const attendanceId = `${classId}_${session}_${studentUid}`;
      return core.scope('attendanceEdits', { classId }).filter((row) => row.attendanceId === attendanceId);
    },
    listSessionLogs: async (filters) => core.scope('sessionLogs', fields(filters)),
    async recordsForSessions(classId, sessionIds) {
      const wanted = new Set<unknown>(list(sessionIds));
      const records = <Name extends 'sessionLogs' | 'attendance'>(collection: Name) =>
        core.scope(collection, { classId }).filter((row) => wanted.has(fields(row).sessionId));
      return { logs: records('sessionLogs'), att: records('attendance') };
    },
    async unmappedRecordsPage() {
      // An empty last page: a caller that goes on while `hasMore` is true stops at once.
      return { rows: [], hasMore: false, cursor: null, scanned: 0 };
    },
  } satisfies Partial<DataOperations>;
}
