/*
 * Reads the logs and attendance of dated sessions, and the few facts about a session that a reader
 * needs to tell a make-up from a regular one. The reads of logs and attendance take class and
 * content number, and pass their rows through scheduleRecordVisible. The session numbers go the
 * other way, from a session to the numbers in its records.
 */
import { list } from '../../../common/record';
import { text } from '../../../common/text';
import type { DataOperations, SessionContext } from '../../contract';
import type { Stored } from '../core/collections';
import type { Core } from '../core/core';

/** Which attendance and logs belong to which dated session. */
export function sessionRecordReads(core: Core) {
  return {
    async attendanceSessionContext(classIds) {
      // A class named twice is read once, and empty names are dropped.
      const classes = [...new Set(list(classIds).map(text))].filter(Boolean);
      const sessions = classes.flatMap((classId) => core.scope('sessions', { classId }));
      // A session absent from the answer is neither cancelled nor a make-up.
      const told = sessions.filter((row) => row.status === 'cancelled' || row.makeupOf);
      return Object.fromEntries(told.map((row) => [row.id, contextOf(row)]));
    },

    async sessionRecordNos(sessionId) {
      const session = core.store.get('sessions', sessionId);
      // An unknown session and one of a class closed to the user give the same empty list.
      return session && core.rights.canClass(session.classId) ? recordNos(core, sessionId) : [];
    },

    async sessionPrivateMeta(sessionId) {
      return core.rights.identityAdmin() ? core.doc('sessionPrivate', sessionId) : null;
    },

    async sessionLog(classId, sessionNo, context?) {
      const belongs = scheduleRecordVisible(core, classId, sessionNo, context?.makeupSid);
      return core.scope('sessionLogs', { classId }).find(belongs) ?? null;
    },

    async attendanceOf(classId, sessionNo, context?) {
      const belongs = scheduleRecordVisible(core, classId, sessionNo, context?.makeupSid);
      const rows = core.scope('attendance', { classId }).filter(belongs);
      // Keyed by student, so if two rows fit one student the later one stands.
      return Object.fromEntries(rows.map((row) => [text(row.studentUid), row]));
    },
  } satisfies Partial<DataOperations>;
}

function contextOf({ status, makeupOf, makeupBy, contentSessionNo }: Stored<'sessions'>): SessionContext {
  return {
    status: text(status),
    makeupOf: text(makeupOf),
    makeupBy: text(makeupBy),
    contentSessionNo: text(contentSessionNo) ? Number(contentSessionNo) : null,
  };
}

/** The content numbers under which a session's logs, then its attendance, were written. */
export function recordNos(core: Core, sessionId: string): number[] {
  // Duplicates stay: a log and two attendance rows under number 1 give [1, 1, 1].
  return (['sessionLogs', 'attendance'] as const).flatMap((collection) =>
    core.store
      .entries(collection)
      .filter(([, row]) => row.sessionId === sessionId)
      .map(([, row]) => Number(row.sessionNo)),
  );
}

/**
 * A make-up teaches the same content as the session that it replaces, so both have records of one number: the view of
 * the make-up shows only its own, the regular view all others.
 */
function scheduleRecordVisible(
  core: Core,
  classId: string,
  sessionNo: unknown,
  makeupSid?: string,
): (row: Stored<'sessionLogs' | 'attendance'>) => boolean {
  // Gives the session only if it is itself a make-up, not if it has one.
  const makeup = (sessionId: unknown) => {
    const session = core.store.get('sessions', text(sessionId));
    return session?.makeupOf ? session : undefined;
  };
  return (row) => {
    // Numbers may be stored or asked for as text, so '4' and 4 are the same.
    if (row.classId !== classId || Number(row.sessionNo) !== Number(sessionNo)) return false;
    // A row with no session, or with one that is not found, counts as regular.
    if (!makeupSid) return !makeup(row.sessionId);
    // An id that belongs to a regular session or to another class shows nothing at all.
    return row.sessionId === makeupSid && makeup(makeupSid)?.classId === classId;
  };
}
