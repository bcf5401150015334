/*
 * Turns a teacher's form into a stored attendance or session log record and hands it to `save` for
 * staff roles. Both kinds take the same path: rights on the class, a key checked against the
 * schedule, the link to a dated session, then the merged record. The builders throw before
 * anything is saved, so a refused form leaves the store as it was.
 */
import { finite } from '../../../common/number';
import { fields, type Unread } from '../../../common/record';
import { text } from '../../../common/text';
import type { ClassRecord, SessionLog } from '../../../records';
import type { DataOperations } from '../../contract';
import type { Stored } from '../core/collections';
import type { Core } from '../core/core';
import { refusal } from '../core/failure';
import { plain, save, staffRoles } from '../core/writing';

/** Attendance and logs, as the teacher keeps them during a session. */
export function sessionRecordOperations(core: Core) {
  return {
    async saveAttendance(classId, sessionNo, studentUid, record) {
      // Also learners who have left: what they attended may still be put right.
      const enrolled = core.rights.enrolmentId(classId, studentUid);
      if (!enrolled || !core.rights.canClass(classId)) {
        throw refusal('Học viên không thuộc lớp demo được phép.');
      }
      const attendance = attendanceRecord(core, classId, sessionNo, studentUid, record);
      return save(core, 'attendance', attendance, staffRoles);
    },

    async saveSessionLog(classId, sessionNo, payload) {
      if (!core.rights.canClass(classId)) throw refusal('Không có quyền lớp demo.');
      return save(core, 'sessionLogs', logRecord(core, classId, sessionNo, payload), staffRoles);
    },
  } satisfies Partial<DataOperations>;
}

/**
 * Spread order decides who wins: the form first, then the stored session link, then the fields
 * derived from the arguments, so a form can't move the record to another class, session number or
 * learner.
 */
export function attendanceRecord(
  core: Core,
  classId: string,
  sessionNo: unknown,
  studentUid: string,
  record: unknown,
): Stored<'attendance'> & { readonly id: string } {
  // For class WAY-01, session 3 and learner demo-hv-a this gives `WAY-01_3_demo-hv-a`; a make-up
  // held in session s9 gives `WAY-01_3_ms9_demo-hv-a`.
  const id = `${scheduleRecordKey(core, classId, sessionNo, record)}_${studentUid}`;
  const form = plain(record);
  const stored = core.store.get('attendance', id);
  const link = sessionLink(stored, form, `Điểm danh buổi số ${sessionNo}`);
  // Saving again without a time keeps the stored one; the clock is used only when neither has it.
  // A time of 0 counts as given.
  const atMs = form.atMs ?? stored?.atMs ?? core.environment.now();
  return { ...form, ...link, id, classId, sessionNo: Number(sessionNo), studentUid, atMs };
}

export function logRecord(
  core: Core,
  classId: string,
  sessionNo: unknown,
  log: unknown,
): Stored<'sessionLogs'> & { readonly id: string } {
  const id = scheduleRecordKey(core, classId, sessionNo, log);
  const form = plain(log);
  const stored = core.store.get('sessionLogs', id);
  const link = sessionLink(stored, form, `Nhật ký buổi số ${sessionNo}`);
  const record = { ...form, ...link, id, classId, sessionNo: Number(sessionNo) };
  // The rule sees the new values laid over the stored log, so fields the form leaves out still
  // count in the check. Only the new record is returned, without those stored fields.
  const reason = core.environment.rules.OEProgressOps?.checkSessionLog({ ...stored, ...record });
  if (reason) throw refusal(reason);
  return record;
}

/** A record is tied to its dated session once, and never to another. */
function sessionLink(stored: Unread | undefined, form: Unread, what: string): Unread {
  const [kept, given] = [text(stored?.sessionId), text(form.sessionId)];
  if (kept && given && kept !== given) {
    throw refusal(`${what} đã nối với một buổi lịch khác — không đổi được.`);
  }
  // An empty result leaves the form's own session id in place, which is how a record gets its
  // first link. A stored id is returned so that a form without one doesn't lose it.
  return kept ? { sessionId: kept } : {};
}

/**
 * The key of a session's log; attendance adds the learner. A regular session shares the key of records from before
 * they named their session, a make-up has its own.
 */
function scheduleRecordKey(
  core: Core,
  classId: ClassRecord['code'],
  sessionNo: unknown,
  record: unknown,
): SessionLog['id'] {
  const mismatch = new Error('Buổi lịch không khớp nội dung hoặc đã nghỉ.');
  const no = finite(sessionNo);
  if (no === null) throw mismatch;
  const key = `${classId}_${no}`;
  const sessionId = text(fields(record).sessionId);
  // Without a session id the key rests on class and number alone, and none of the schedule checks
  // below run.
  if (!sessionId) return key;

  const session = core.store.get('sessions', sessionId);
  if (!session) throw new Error('Buổi không còn tồn tại.');
  // A session that gives no content number accepts any `sessionNo`; one that gives 4 refuses a
  // record for 3.
  const content = finite(session.contentSessionNo);
  if (session.classId !== classId || session.status === 'cancelled' || (content !== null && content !== no)) {
    throw mismatch;
  }
  return session.makeupOf ? `${key}_m${sessionId}` : key;
}
