/** Logs and attendance. Each role asks only for what it may read: the database refuses a wider query as a whole. */
import { fields } from '../../../common/record';
import { text } from '../../../common/text';
import { stampMs } from '../../../common/time-stamp';
import type { Attendance, Session } from '../../../records';
import type { AttendanceMark, Row, SessionContext, UnmappedRow } from '../../contract';
import type { Cloud } from '../core/cloud';
import { distinctIds, inChunks, joined } from '../core/lists';
import type { Room } from '../core/operations';
import { progressRules } from '../core/rules';
import { attendanceKey, logKey, makeupIn } from './record-keys';

/**
 * Each class costs two queries, so at most 40 go out; ids after the twentieth are left out of the
 * answer.
 */
const mostContextClasses = 20;
/**
 * Counts the records read for a page, not those that are returned from it.
 */
const scanSize = 100;

/**
 * Prefers the time stamp itself for `updatedAtMs`, because `rowOf` keeps a stored number of that
 * name over the one it would derive.
 */
const markOf = (row: Row<Attendance>): AttendanceMark => ({
  status: text(row.status),
  note: text(row.note),
  hw: text(row.hw),
  byUid: row.byUid,
  atMs: row.atMs ?? null,
  updatedAtMs: stampMs(fields(row).updatedAt) ?? row.updatedAtMs ?? null,
  sessionId: text(row.sessionId),
});

const contextOf = (session: Row<Session>): SessionContext => ({
  status: text(session.status),
  makeupOf: text(session.makeupOf),
  makeupBy: text(session.makeupBy),
  contentSessionNo: session.contentSessionNo ?? null,
});

export function recordReads(cloud: Cloud) {
  return {
    async sessionLog(classId, sessionNo, context) {
      const { sessionLogs } = cloud.needDb();
      return sessionLogs.doc(logKey(classId, sessionNo, makeupIn(context))).read();
    },

    async listSessionLogs({ classId } = {}) {
      const { sessionLogs } = cloud.needDb();
      // `filter` drops a missing class, so an administrator who names none gets every log. Staff
      // must name one, and others get an empty list without a query.
      return cloud.isAdmin || (cloud.isStaff && classId) ? sessionLogs.filter({ classId }).rows() : [];
    },

    async attendanceOf(classId, sessionNo, context) {
      const { attendance } = cloud.needDb();
      // Regular and make-up marks can share class and number, so the ids have to tell them apart
      // below.
      const rows = await attendance.equal({ classId, sessionNo: Number(sessionNo) }).rows();
      // For class `c1` and session 3 the prefix is `c1_3_`. Then `c1_3_u7` leaves `u7`, a regular
      // mark if that is its `studentUid`, while `c1_3_ms9_u7` belongs to make-up `s9`. An id
      // without the prefix leaves nothing and counts as regular.
      const prefix = `${classId}_${Number(sessionNo)}_`;
      const belongs = ({ id, studentUid }: Row<Attendance>) => {
        const rest = id.startsWith(prefix) ? id.slice(prefix.length) : '';
        // Not by the mark of a make-up: a learner's uid may look like one.
        return context?.makeupSid ? rest.startsWith(`m${context.makeupSid}_`) : !rest || rest === studentUid;
      };
      return Object.fromEntries(rows.filter(belongs).map((row) => [text(row.studentUid), markOf(row)]));
    },

    async listAttendance(filters) {
      const { attendance } = cloud.needDb();
      if (!filters) return cloud.isAdmin ? attendance.rows() : [];
      const { classId, sessionNo = null } = filters;
      if (!classId) return [];
      if (cloud.isStaff) {
        // A null number is dropped by `filter`, which gives the whole class; session 0 is kept as
        // a real number.
        return attendance
          .filter({ classId, sessionNo: sessionNo === null ? null : Number(sessionNo) })
          .rows();
      }
      const { learnerUid } = cloud;
      return learnerUid
        ? attendance.equal(progressRules().attendanceStudentFilters(learnerUid, classId)).rows()
        : [];
    },

    async listAttendanceEdits(classId, sessionNo, studentUid, context) {
      const db = cloud.needDb();
      return db.attendanceEdits(attendanceKey(classId, sessionNo, studentUid, makeupIn(context))).rows();
    },

    async attendanceSessionContext(classIds) {
      const { sessions } = cloud.needDb();
      const reads = distinctIds(classIds)
        .slice(0, mostContextClasses)
        .flatMap((classId) => [
          sessions.equal({ classId, status: 'cancelled' }).rows(),
          sessions.equal({ classId, kind: 'makeup' }).rows(),
        ]);
      // A cancelled make-up matches both queries, but keying by id leaves one entry for it.
      return Object.fromEntries((await joined(...reads)).map((session) => [session.id, contextOf(session)]));
    },

    async sessionRecordNos(sessionId) {
      if (!sessionId) return [];
      const db = cloud.needDb();
      const records = await Promise.all([
        db.sessionLogs.equal({ sessionId }).rows(),
        db.attendance.equal({ sessionId }).rows(),
      ]);
      // Numbers may repeat: one log and three marks of session 4 give four 4s.
      return records.flat().map(({ sessionNo }) => Number(sessionNo));
    },

    async recordsForSessions(classId, sessionIds) {
      const db = cloud.needDb();
      const ids = distinctIds(sessionIds);
      // Firestore limits how many values an `in` filter may hold, so the ids go out in chunks.
      const [logs, att] = await Promise.all([
        inChunks(ids, (chunk) => db.sessionLogs.equal({ classId }).where('sessionId', 'in', chunk).rows()),
        inChunks(ids, (chunk) => db.attendance.equal({ classId }).where('sessionId', 'in', chunk).rows()),
      ]);
      return { logs, att };
    },

    // Finds records without a `sessionId`. Firestore cannot query for an absent field, so a page
    // is read whole and sifted here. A page of 100 may therefore return 3 rows, or none, while
    // `hasMore` is true; callers must go by `hasMore` and not by the number of rows.
    async unmappedRecordsPage(classId, collection, cursor) {
      const records = cloud.needDb()[collection === 'attendance' ? 'attendance' : 'sessionLogs'];
      // Ordering by key lets a plain id serve as cursor. It is the last id read, not the last
      // returned, so mapped records are not read again. After exactly 200 records a third, empty
      // page follows, which hands back the cursor it was given.
      const { rows, done } = await records.equal({ classId }).orderBy('id').after(cursor).take(scanSize);
      return {
        rows: rows
          .filter(({ sessionId }) => !sessionId)
          .map(
            (row): UnmappedRow => ({
              ...row,
              updatedAtMs: row.updatedAtMs ?? undefined,
              missingField: !('sessionId' in row),
            }),
          ),
        scanned: rows.length,
        cursor: rows.at(-1)?.id ?? (cursor || null),
        hasMore: !done,
      };
    },

    async classSessionSummary(classIds) {
      const db = cloud.needDb();
      const ids = distinctIds(classIds);
      // Aggregates count only with `refs` above zero, and come as stored, without keys; the logs
      // come as full rows.
      const [agg, logs] = await Promise.all([
        inChunks(ids, (chunk) => db.aggSessions.where('classId', 'in', chunk).where('refs', '>', 0).fields()),
        inChunks(ids, (chunk) => db.sessionLogs.where('classId', 'in', chunk).rows()),
      ]);
      return { agg, logs };
    },
  } satisfies Room;
}
