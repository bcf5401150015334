/** A teacher who stands in at one session records that session, and sees nothing else of its class. */
import { fields } from '../../../../src/common/record';
import { text, trimmed } from '../../../../src/common/text';
import type { StoredRow } from '../../../../src/provider/local/core/collections';
import { scheduleContent } from '../../../../src/provider/local/schedule/wanted';
import { canonStatus, checkAttendanceStatus } from '../../../../src/rules/progress/status';
import { attIdFor, logIdFor } from '../../../../src/rules/schedule';
import { opFingerprint, subWindow } from '../../../../src/rules/staff';
import { subWindowText } from '../../../../src/rules/staff/teacher-change';
import { malformed } from '../../refusal';
import { type Callables, refused, staff } from '../ground/callable';
import { denied, type Work } from '../ground/work';
import { learnerName } from './clashes';
import { refuseTaken } from './schedule';

type Session = StoredRow<'sessions'>;

export const substitutes: Callables<'subSessionContext' | 'subSessionRecord'> = {
  subSessionContext: {
    roles: staff,
    answer({ sessionId, sessionNo }, work) {
      const session = ownSession(work, sessionId);
      // Past sessions keep their teacher's name for ever, which must not go on showing who is in the class today.
      if (work.nowMs >= subWindow(session, work.nowMs).untilMs) throw refused(subWindowText(session));
      const { classId } = session;
      // The number planned for the session wins; the one sent along serves when none is planned.
      const no = session.contentSessionNo ?? sessionNo;
      // Drops a row that the caller recorded himself and passes on those of others. A missing row
      // stays missing, so the callers need no test of their own.
      const byOther = <Row extends { readonly byUid?: string }>(row: Row | null | undefined) =>
        row?.byUid === work.me.uid ? undefined : row;
      const markOf = (uid: string) =>
        canonStatus(byOther(work.row('attendance', attIdFor(classId, no, uid, session)))?.status);
      return {
        session: { id: session.id, classId: text(classId) },
        students: learnersOf(work, session).map((learner) => {
          // `mark` is left out altogether when there is none to tell, instead of being sent empty.
          const mark = markOf(learner.uid);
          return mark ? { ...learner, mark } : learner;
        }),
        hasLog: trimmed(byOther(work.row('sessionLogs', logIdFor(classId, no, session)))?.taught) !== '',
      };
    },
  },

  subSessionRecord: {
    roles: staff,
    fingerprint: opFingerprint,
    answer(input, work) {
      const session = ownSession(work, input.sessionId);
      const { id: sessionId, classId, contentSessionNo } = session;
      // Stricter than the context above, which can be opened long before: a session at 17:30 takes
      // records from 17:15, not at 17:14.
      if (!subWindow(session, work.nowMs).ok) throw refused(subWindowText(session));
      const sessionNo = scheduleContent(work.core, classId, input.sessionNo);
      // A session with a planned number accepts no other. Without one, the number sent along
      // decides under which ids the log and marks are kept.
      if (contentSessionNo && contentSessionNo !== sessionNo) {
        throw refused(`Buổi này dạy nội dung buổi ${contentSessionNo}.`);
      }
      const taught = trimmed(input.taught);
      if (!taught) throw malformed('Ghi nội dung đã dạy.');

      const shared = { classId, sessionNo, sessionId, byUid: work.me.uid };
      const logId = logIdFor(classId, sessionNo, session);
      // Log ids are built from class and number, so a log found here may belong to another session
      // and is checked before it is patched.
      const stored = work.row('sessionLogs', logId);
      refuseOtherSession(stored, sessionId, `Nhật ký buổi số ${sessionNo}`);
      // Once this session has its log, the number stays usable for corrections, even if another
      // session has since been planned with it.
      if (!contentSessionNo && !stored) refuseTaken(work, classId, sessionNo);
      const learners = learnersOf(work, session).map(({ uid }) => uid);
      // The whole class is checked, not just the learners marked in this request, so one mark of
      // another session stops the log as well.
      for (const uid of learners) {
        const marked = work.row('attendance', attIdFor(classId, sessionNo, uid, session));
        refuseOtherSession(marked, sessionId, `Điểm danh buổi số ${sessionNo}`);
      }
      // The two empty fields are set for a new log only, so a correction keeps what they hold.
      // With `??`, homework or a note that is not sent keeps its stored text, while an empty one
      // that is sent replaces it.
      work.draft.patch('sessionLogs', logId, {
        ...(!stored && { speakingLink: '', nextWork: '' }),
        ...shared,
        taught,
        homework: trimmed(input.homework ?? stored?.homework),
        generalNote: trimmed(input.generalNote ?? stored?.generalNote),
        attemptId: text(input.opId),
        bySubstitute: true,
      });

      const marks = Object.entries(fields(input.attendance));
      for (const [studentUid, status] of marks) {
        // This can still refuse after the log was drafted; the refused call then stores neither
        // the log nor any mark.
        if (!learners.includes(studentUid)) throw refused('Học viên không còn ghi danh lớp.');
        mark(work, attIdFor(classId, sessionNo, studentUid, session), { ...shared, studentUid }, status);
      }
      work.audit = { sessionId, classId, result: `${marks.length} điểm danh` };
      return { attendance: marks.length };
    },
  },
};

function ownSession(work: Work, sessionId: unknown): Session {
  // An unknown id and a session given to somebody else end in the same refusal, so the answer does
  // not tell which it was.
  const [session] = work.rows('sessions', ({ staffUid }, id) => id === sessionId && staffUid === work.me.uid);
  if (!session) throw denied('Buổi này không giao cho bạn.');
  if (session.status === 'cancelled') throw refused('Buổi đã hủy.');
  return session;
}

function learnersOf(work: Work, session: Session) {
  // A learner without an account goes by the person's id. The same string serves in the roll, in
  // the attendance id and in the test of submitted marks, so the three must stay alike.
  return work
    .rows('enrollments', ({ classId, status }) => classId === session.classId && status === 'active')
    .map((seat) => ({ uid: text(seat.uid || seat.personId), name: learnerName(work, seat) }));
}

function refuseOtherSession(stored: { readonly sessionId?: string } | null, sessionId: string, what: string) {
  // A record that names no session passes, and the patch that follows ties it to this one.
  if (stored?.sessionId && stored.sessionId !== sessionId) {
    throw refused(`${what} đã nối với một buổi lịch khác — không đổi được.`);
  }
}

interface Marked {
  readonly sessionId: string;
  readonly sessionNo: number;
  readonly studentUid: string;
}

function mark(work: Work, id: string, marked: Marked, given: unknown): void {
  const fault = checkAttendanceStatus(given);
  if (fault) throw malformed(fault);
  const status = canonStatus(given);
  const stored = work.row('attendance', id);
  const { nowMs, me, draft } = work;
  // `note`, `hw` and `atMs` are set with the first mark only. A later correction changes the
  // status and `updatedAtMs` and leaves them as they were.
  draft.patch('attendance', id, {
    ...(!stored && { note: '', hw: '', atMs: nowMs }),
    ...marked,
    status,
    updatedAtMs: nowMs,
  });
  // A first mark has nothing to compare with, and sending the same status again is no change, so
  // neither leaves an edit. Late and then present gives one edit with `prevStatus` late.
  if (!stored || stored.status === status) return;
  const edit = {
    prevStatus: text(stored.status),
    nextStatus: status,
    note: text(stored.note),
    byUid: me.uid,
    at: nowMs,
  };
  // Each edit gets a new id, so repeated corrections add up instead of replacing each other.
  draft.put({ path: `attendance/${id}/edits/${work.newId()}`, data: edit });
}
