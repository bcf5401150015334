/*
 * Replaces the operations on classes, sessions, rosters, logs and attendance so that a teacher can
 * work in a single session of another's class. Where the user has rights to the whole class, most
 * operations hand over to `former` or to the core's own roster. Otherwise they look for a session
 * assigned to the user and answer for that session alone. Reads outside these rights come back
 * empty or are refused, depending on the operation; a substitute's writes go through
 * `writeAsSubstitute`, which checks the right twice.
 */
import { finite } from '../../../common/number';
import { fields, list, type Unread } from '../../../common/record';
import { text } from '../../../common/text';
import type { DataOperations } from '../../contract';
import type { Stored, StoredRow } from '../core/collections';
import type { Core } from '../core/core';
import { refusal } from '../core/failure';
import { writeActorGuard } from '../core/writing';
import { attendanceRecord, logRecord } from '../coursework/session-records';
import { sessionsOfProgram } from '../materials/program';
import { assignedSessions, contentOf, mobileAssigned, mobileTeaching } from './session-rights';

/** Classes and sessions for teachers of the class and, session by session, for their substitutes. */
export function phoneSessions(core: Core, former: DataOperations) {
  const { rights, store } = core;

  // An unknown session and a forbidden one give the same refusal, so a caller can't tell them
  // apart.
  const taughtSession = (sessionId: string) => {
    const session = store.get('sessions', sessionId);
    if (!session || !mobileTeaching(core, session)) throw refusal('Không có quyền buổi học.');
    return session;
  };

  /** The substitute's own session that a read names, if it is one of the class. */
  const ownSession = (classId: string, context: unknown): string | undefined => {
    // `sessionId` wins when both are given; `makeupSid` serves only if the first is empty.
    const { sessionId, makeupSid } = fields(context);
    const id = text(sessionId) || text(makeupSid);
    const session = store.get('sessions', id);
    return session?.classId === classId && mobileAssigned(core, session) ? id : undefined;
  };

  const recordsOf = <Name extends 'attendance' | 'sessionLogs'>(
    collection: Name,
    classId: string,
    sessionNo: unknown,
    context: unknown,
  ) => {
    // With no session of the user's own there is nothing to show, and the caller gets an empty
    // list.
    const sessionId = ownSession(classId, context);
    if (!sessionId) return [];
    // The session id is compared as well as the number, because another session of the class may
    // carry the same number. Both numbers go through `Number`, so '3' finds 3.
    const isOfSession = (row: Unread) =>
      row.sessionId === sessionId && Number(row.sessionNo) === Number(sessionNo);
    return core.rows(collection, isOfSession);
  };

  return {
    // Adds the substituted classes after the teacher's own. The sets keep a class from appearing
    // twice, be it through two sessions or because it is already listed, and a class whose record
    // is gone is left out.
    async myClasses() {
      const classes = await former.myClasses();
      const listed = new Set(classes.map(({ id }) => id));
      const substituted = new Set(assignedSessions(core).map((row) => text(row.classId)));
      const others = [...substituted].filter((id) => !listed.has(id));
      return [
        ...classes,
        ...others.flatMap((id) => {
          const row = core.doc('classes', id);
          return row ? { ...row, sessionOnly: true } : [];
        }),
      ];
    },

    async sessionById(sessionId) {
      // Answers null where `rosterForSession` would refuse, so a caller can treat a closed session
      // like a missing one.
      const [session] = core.rows('sessions', (_, id) => id === sessionId);
      return session && mobileTeaching(core, session) ? session : null;
    },

    async rosterForSession(sessionId) {
      // The role comes first: `taughtSession` asks about rights to the class, not about being
      // staff.
      if (!rights.roleNeed(['gv', 'admin'])) throw refusal('Không có quyền buổi học.');
      const { classId } = taughtSession(sessionId);
      if (rights.canClass(classId)) return core.call('roster', text(classId));
      // The substitute's roster is put together here from the enrolments, since the core's roster
      // is called only for users with rights to the class.
      const learners = store
        .entries('enrollments')
        .filter(([, row]) => row.classId === classId && row.status === 'active')
        .map(([enrollId, row]) => {
          // An enrolment without a `uid` is known by its `personId`. The name comes from the user,
          // then from the person, and at last is a general word for a learner.
          const uid = text(row.uid || row.personId);
          const name = store.get('users', uid)?.name || store.get('people', text(row.personId))?.name;
          return { uid, name: text(name) || 'Học viên', enrollId, status: 'active' as const };
        });
      return { current: learners, all: learners };
    },

    async mobileClassSummary(classId) {
      // A list of one or none, so that `flatMap` below drops uids without a user record.
      const named = (uid: string) => {
        const record = store.get('users', uid);
        return record ? [{ uid, name: text(record.name) }] : [];
      };
      // A substitute gets a summary without progress, naming nobody but themselves. Cancelled
      // sessions count here too.
      if (!rights.canClass(classId)) {
        const uid = text(core.state.user?.uid);
        if (!assignedSessions(core).some((row) => row.classId === classId)) {
          throw refusal('Không có quyền lớp.');
        }
        const name = named(uid)[0]?.name || 'Giáo viên';
        return { classId, done: null, total: null, teachers: [{ uid, name }] };
      }
      const record = core.doc('classes', classId);
      if (!record) throw refusal('Lớp không còn tồn tại.');
      const ofSessions = store.entries('sessions').filter(([, row]) => row.classId === classId);
      // The class's own staff come first, then the teachers of its sessions; the set keeps the
      // first place of each uid.
      const uids = [...list(record.staffUids), ...ofSessions.map(([, row]) => row.staffUid)];
      return {
        classId,
        done: typeof record.done === 'number' ? record.done : null,
        total: sessionsOfProgram(core, record.programId),
        teachers: [...new Set(uids.map(text))].flatMap(named),
      };
    },

    async readSessionStandard(classId, sessionId) {
      const session = taughtSession(sessionId);
      if (session.classId !== classId) throw refusal('Không có quyền buổi học.');
      // A make-up session borrows the standard of the session it replaces. If none is kept under
      // that id, the lesson number decides, taken from the replaced session or, when that is gone,
      // from the make-up itself.
      const standardId = text(session.makeupOf) || sessionId;
      const standard = await former.readSessionStandard(classId, standardId);
      return standard ?? standardOfLesson(core, classId, store.get('sessions', standardId) ?? session);
    },

    async sessionLog(classId, sessionNo, context) {
      if (rights.canClass(classId)) return former.sessionLog(classId, sessionNo, context);
      return recordsOf('sessionLogs', classId, sessionNo, context)[0] ?? null;
    },

    async attendanceOf(classId, sessionNo, context) {
      if (rights.canClass(classId)) return former.attendanceOf(classId, sessionNo, context);
      const rows = recordsOf('attendance', classId, sessionNo, context);
      // Keyed by learner, so of two rows for one learner the later one stays.
      return Object.fromEntries(rows.map((row) => [text(row.studentUid), row]));
    },

    async saveSessionLog(classId, sessionNo, payload) {
      if (rights.canClass(classId)) return former.saveSessionLog(classId, sessionNo, payload);
      // Passed on as a function, because it has to be asked again just before the write.
      const reason = () => mobileSessionWrite(core, classId, sessionNo, payload);
      return writeAsSubstitute(core, 'sessionLogs', reason, () =>
        logRecord(core, classId, sessionNo, payload),
      );
    },

    async saveAttendance(classId, sessionNo, studentUid, record) {
      if (rights.canClass(classId)) return former.saveAttendance(classId, sessionNo, studentUid, record);
      // The session is judged first, so a learner's enrolment is looked at only when the session
      // itself may be recorded. The message returned is the first that applies.
      const reason = () =>
        mobileSessionWrite(core, classId, sessionNo, record) ??
        (rights.classIdsFor(studentUid).includes(classId) ? null : 'Học viên không còn ghi danh lớp.');
      return writeAsSubstitute(core, 'attendance', reason, () =>
        attendanceRecord(core, classId, sessionNo, studentUid, record),
      );
    },
  } satisfies Partial<DataOperations>;
}

/** A standard is kept under its lesson's id, which a dated session does not know; both know the lesson number. */
function standardOfLesson(core: Core, classId: string, session: Stored<'sessions'>) {
  // A missing lesson number must end the search: null would equal the null of a standard whose
  // number can't be read.
  const lesson = contentOf(session);
  const programId = text(core.store.get('classes', classId)?.programId);
  if (lesson === null || !programId) return null;
  return (
    core.rows(`programs/${programId}/sessionStandards`, (row) => finite(row.sessionNo) === lesson)[0] ?? null
  );
}

/** Why the signed user may not record this session, or null. */
function mobileSessionWrite(core: Core, classId: string, sessionNo: unknown, record: unknown): string | null {
  // A payload without a session of the user's own is refused, whatever lesson number is passed.
  const session = core.store.get('sessions', text(fields(record).sessionId));
  const isOwn =
    session?.classId === classId && mobileAssigned(core, session) && session.status !== 'cancelled';
  const content = isOwn ? contentOf(session) : null;
  // The number must be that of the content taught. For a session with `contentSessionNo` 3, both 3
  // and '3' pass and 4 is refused, even if the session's own `sessionNo` is 4.
  const matches = content !== null && content === finite(sessionNo);
  return matches ? null : 'Không có quyền ghi nhận buổi học này.';
}

async function writeAsSubstitute<Name extends 'attendance' | 'sessionLogs'>(
  core: Core,
  collection: Name,
  reason: () => string | null,
  recordOf: () => Stored<Name> & { readonly id: string },
): Promise<StoredRow<Name>> {
  // The record is built only after this check has passed.
  const refused = reason();
  if (refused) throw new Error(refused);
  const record = recordOf();
  // The guard is made before the pause and asked after it, so a right lost in between stops the
  // write. Nothing may be awaited between `recheck` and the write, or that gap would open again.
  const recheck = writeActorGuard(core, () => reason() === null);
  await Promise.resolve();
  recheck();
  return core.write(collection, record.id, record);
}
