/*
 * Saves session logs and attendance under keys that differ for regular sessions and make-ups. Both
 * saves check the role and the input, read the session to learn whether it is a make-up, refuse
 * one that teaches another lesson, and merge over what is stored. The actor check taken at the
 * start is repeated after the waits, because the sign-in can change while a call is under way.
 * Attendance also leaves an edit entry, written in the same transaction as the record.
 */
import { text } from '../../../common/text';
import type { Session } from '../../../records';
import type { FormNumber, Row } from '../../contract';
import type { Cloud } from '../core/cloud';
import { codeOf, refuseWith } from '../core/errors';
import type { Room } from '../core/operations';
import { progressRules, scheduleRules } from '../core/rules';
import type { Database } from '../platform/database';
import { attendanceKey, logKey } from './record-keys';

/**
 * The session if it is a make-up. One that is missing or closed to the writer counts as regular. Any other failed read
 * fails the save: a guess could write the make-up's record over the regular one.
 */
async function makeupOf(db: Database, sessionId?: Session['id']): Promise<Row<Session> | null> {
  if (!sessionId) return null;
  try {
    const session = await db.sessions.doc(sessionId).read();
    return scheduleRules().isMakeup(session) ? session : null;
  } catch (error) {
    if (codeOf(error) === 'permission-denied') return null;
    throw error;
  }
}

/** The lesson that a make-up teaches, where that is not the one being recorded. */
function otherLesson(makeup: Row<Session> | null, sessionNo: FormNumber): number | null {
  // Number on both sides lets a form's "4" match a stored 4. A make-up of lesson 4 recorded under
  // 3 gives 4, which the callers name in their refusal; recorded under 4 it gives null. A make-up
  // without a lesson number fits any lesson.
  const lesson = makeup?.contentSessionNo;
  return lesson && Number(lesson) !== Number(sessionNo) ? lesson : null;
}

/** A record is tied to its dated session once, and never to another. */
function sessionLink(
  stored: { readonly sessionId?: string } | null,
  sessionId: string | undefined,
  what: string,
) {
  if (stored?.sessionId && sessionId && stored.sessionId !== sessionId) {
    throw new Error(`${what} đã nối với một buổi lịch khác — không đổi được.`);
  }
  // With s-past stored, sending s-past again or nothing returns an empty object, so the merge
  // leaves the link alone. The id is written only when the record has none yet.
  return sessionId && !stored?.sessionId ? { sessionId } : {};
}

export function recordWrites(cloud: Cloud) {
  return {
    async saveSessionLog(classId, sessionNo, input) {
      const checkActor = cloud.captureWriteActor(
        ['gv', 'admin'],
        'Chỉ giáo viên lớp hoặc quản trị được ghi nhật ký.',
      );
      const db = cloud.needDb();
      const rules = progressRules();
      refuseWith(rules.checkSessionLog({ ...input, classId, sessionNo }));
      const makeup = await makeupOf(db, input.sessionId);
      checkActor();
      const lesson = otherLesson(makeup, sessionNo);
      if (lesson)
        throw new Error(`Buổi bù này dạy nội dung buổi ${lesson} — ghi nhận ở trang buổi ${lesson}.`);

      // The key depends on the make-up, so the session has to be read before the log can be
      // addressed.
      const log = db.sessionLogs.doc(logKey(classId, sessionNo, makeup));
      const stored = await log.read();
      checkActor();
      // The same attempt sent again returns here, before the write, and the stored text stands
      // even if the input differs.
      if (rules.applySessionRetry(stored, input).action === 'reuse') return { id: log.id, reused: true };
      // Optional fields left out of the input fall back to the stored text, while an empty string
      // passes the ?? and replaces it. The taught text has no such fallback, and createdAt is set
      // only for a new log.
      await db.write((batch) =>
        batch.merge(log, {
          classId,
          sessionNo: Number(sessionNo),
          taught: text(input.taught),
          homework: text(input.homework ?? stored?.homework),
          speakingLink: text(input.speakingLink ?? stored?.speakingLink),
          generalNote: text(input.generalNote ?? stored?.generalNote),
          nextWork: text(input.nextWork ?? stored?.nextWork),
          attemptId: text(input.attemptId),
          ...sessionLink(stored, input.sessionId, `Nhật ký buổi số ${sessionNo}`),
          ...(!stored && { createdAt: db.now() }),
          ...db.signature(),
        }),
      );
      checkActor();
      return { id: log.id, reused: false };
    },

    async saveAttendance(classId, sessionNo, studentUid, input) {
      const checkActor = cloud.captureWriteActor(
        ['gv', 'admin'],
        'Chỉ giáo viên lớp hoặc quản trị được ghi điểm danh.',
      );
      const db = cloud.needDb();
      const rules = progressRules();
      refuseWith(rules.checkAttendanceStatus(input.status));
      const makeup = await makeupOf(db, input.sessionId);
      checkActor();
      const lesson = otherLesson(makeup, sessionNo);
      if (lesson) throw new Error(`Buổi bù này dạy nội dung buổi ${lesson}.`);

      const record = db.attendance.doc(attendanceKey(classId, sessionNo, studentUid, makeup));
      // The edit's id and the time are fixed outside the transaction, so every run of its body
      // writes the same entry and can recognise its own earlier work.
      const edit = db.attendanceEdits(record.id).newDoc();
      const [status, nowMs] = [rules.canonStatus(input.status), Date.now()];
      // Kept outside the body, which may run more than once: it tells the next run what the
      // previous one had queued.
      let sent: 'nothing' | 'record' | 'edit' = 'nothing';
      await db.transaction(async (transaction) => {
        checkActor();
        const stored = await transaction.read(record);
        // The first time and the edit are still there when a colleague has saved over this call's record since.
        const landed =
          sent === 'edit'
            ? await transaction.read(edit)
            : sent === 'record' && [stored?.updatedAtMs, stored?.atMs].includes(nowMs);
        checkActor();
        // An earlier run did commit, so writing again could undo a colleague's later save. For a
        // new record made at 1000 and saved over at 2000, updatedAtMs is 2000, but atMs is still
        // 1000 and gives the match.
        if (landed) return;
        const note = text(input.note ?? stored?.note);
        transaction.merge(record, {
          classId,
          sessionNo: Number(sessionNo),
          studentUid,
          status,
          note,
          hw: text(input.hw ?? stored?.hw),
          atMs: stored?.atMs ?? nowMs,
          updatedAtMs: nowMs,
          ...sessionLink(stored, input.sessionId, `Điểm danh buổi số ${sessionNo}`),
          ...db.signature(),
        });
        sent = 'record';
        // A first record is no edit, and neither is a change of homework alone: absent to absent
        // with the same note stops here.
        if (!stored || (stored.status === status && text(stored.note) === note)) return;
        transaction.set(edit, {
          prevStatus: text(stored.status),
          nextStatus: status,
          note,
          byUid: db.uid,
          at: nowMs,
        });
        sent = 'edit';
      });
      checkActor();
      return { id: record.id };
    },
  } satisfies Room;
}
