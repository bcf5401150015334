/** The offline core decides and writes the timetable. What only a server knows is checked on its result. */
import { fields, list, type Unread } from '../../../../src/common/record';
import { text, trimmed } from '../../../../src/common/text';
import type { ScheduleAnswer } from '../../../../src/provider/contract';
import { recordNos } from '../../../../src/provider/local/schedule/records';
import { scheduleContent } from '../../../../src/provider/local/schedule/wanted';
import { historyEvent, storedSession } from '../../../../src/provider/local/schedule/write';
import { opFingerprint as contentFingerprint } from '../../../../src/rules/enrolment';
import {
  conflictText,
  decideSubstitute,
  findConflicts,
  normalize,
  opFingerprint,
  SERIES_MAX,
} from '../../../../src/rules/schedule';
import { malformed } from '../../refusal';
import { admins, allowed, type Callables, refused } from '../ground/callable';
import { offline } from '../ground/offline-core';
import type { Work } from '../ground/work';
import { confirm, roomsCompared, sessionClashes } from './clashes';

type Placing = 'sessionCreate' | 'sessionMove' | 'sessionMakeup';

/**
 * Creating, moving and making up differ in the core's call alone. What follows is shared:
 * conflicts that cannot be overridden, then warnings that can be confirmed, then the audit line.
 */
function placing(name: Placing) {
  return {
    roles: admins,
    fingerprint: opFingerprint,
    async answer(input: Unread, work: Work): Promise<ScheduleAnswer> {
      // The core goes first because the checks need the finished session with its id, date and
      // slot, also when it has just been created. A refusal thrown afterwards stops the call
      // before it can answer.
      const answer = await offline(work.core, name, input);
      const session = storedSession(work.core, answer.id);
      const { id, classId, date, slot } = session;

      const relation = roomsCompared(work);
      const sameDay = work.rows('sessions', (row) => row.date === date);
      // The session's own id goes along so that it does not count as its own rival. This comes
      // before `confirm`, so no `ackClash` can carry a session past a taken room or a busy
      // teacher.
      const taken = findConflicts(session, sameDay, id, (a, b) => relation(a, b) === 'same');
      if (taken.length) throw refused(conflictText(taken));

      const check = sessionClashes(work, session);
      // When learners and rooms are both concerned, the message names the learners; the details
      // passed to `confirm` hold both.
      const what = check.rows.length ? `${check.rows.length} học viên trùng lịch` : 'Phòng cần đối chiếu';
      confirm({ ...check, clash: true, kind: 'session' }, input.ackClash, what);

      const teacher = decideSubstitute({
        ...session,
        classStaffUids: work.row('classes', classId)?.staffUids,
      });
      // The note on a substitute is added only when the teacher counts as one; otherwise the
      // result is just the date and slot.
      const result = [`${date} ${slot}`, ...(teacher.ok && teacher.substitute ? [teacher.audit] : [])];
      work.audit = { sessionId: id, classId, result: result.join(' · '), reason: trimmed(input.reason) };
      return answer;
    },
  };
}

/** Copies the reason for a cancellation into the session's history, where the offline core leaves it out. */
function explainCancellation({ core, draft }: Work, id: string, reason: string): void {
  // An empty draft means that the cancellation changed nothing, as when the session was cancelled
  // before. Going on would replace the first reason with the later one.
  if (draft.isEmpty) return;
  // The history is rebuilt as a whole list: the cancel events gain the reason and the others pass
  // through unchanged.
  const history = list(core.store.get('sessionPrivate', id)?.history)
    .map(fields)
    .map((event) => (event.action === 'cancel' ? { ...event, reason } : event));
  core.commit([{ collection: 'sessionPrivate', key: id, record: { history } }]);
}

export const schedule: Callables<
  Placing | 'sessionCancel' | 'sessionSetContent' | 'sessionStudentPreview' | 'adminScheduleConflicts'
> = {
  sessionCreate: placing('sessionCreate'),
  sessionMove: placing('sessionMove'),
  sessionMakeup: placing('sessionMakeup'),

  sessionCancel: {
    roles: admins,
    fingerprint: opFingerprint,
    async answer(input, work) {
      const { id, classId } = storedSession(work.core, input.sessionId);
      const reason = trimmed(input.reason);
      const answer = await offline(work.core, 'sessionCancel', input);
      // Has to follow the core's call, which writes the event that receives the reason.
      if (reason) explainCancellation(work, id, reason);
      work.audit = { sessionId: id, classId, reason };
      return answer;
    },
  },

  sessionSetContent: {
    roles: admins,
    fingerprint: contentFingerprint,
    answer(input, work) {
      const { core } = work;
      const session = storedSession(core, input.sessionId);
      const { id, classId } = session;
      // Turns the given number into the stored form, so that '5' becomes 5 and the strict
      // comparison below can match.
      const contentSessionNo = scheduleContent(core, classId, input.contentSessionNo);
      if (session.status === 'cancelled') throw refused('Buổi đã hủy, không gắn nội dung được.');
      // Nothing is written or audited when the number stays. Standing before the make-up test, it
      // also lets a make-up be sent again with the number it already has.
      if (session.contentSessionNo === contentSessionNo) return { contentSessionNo };
      if (session.makeupOf) throw refused('Buổi bù phải giữ nội dung buổi nghỉ.');
      // Records under the wanted number do no harm. With records of lesson 4, a change to 5 is
      // refused and names 4, since those records would be left behind.
      const other = recordNos(core, id).find((no) => no !== contentSessionNo);
      if (other) throw refused(`Buổi đã có điểm danh hoặc nhật ký của nội dung buổi ${other}.`);
      refuseTaken(work, classId, contentSessionNo);
      // The number and its history event go into one commit, so neither is stored without the
      // other.
      core.commit([
        { collection: 'sessions', key: id, record: { contentSessionNo } },
        historyEvent(core, id, { action: 'content' }),
      ]);
      work.audit = { sessionId: id, classId, result: String(contentSessionNo) };
      return { contentSessionNo };
    },
  },

  sessionStudentPreview: {
    roles: admins,
    answer({ classId, items, roomId, room }, work) {
      if (list(items).length > SERIES_MAX) throw malformed(`Tối đa ${SERIES_MAX} buổi một lượt.`);
      // The class need not exist yet: the wizard asks before it creates one.
      const check = (item: unknown) => {
        // One item that `normalize` rejects fails the whole preview. The class and room of the
        // request are spread last and win over those in an item.
        const { value } = allowed(normalize({ ...fields(item), classId, room }));
        // `roomId` is added after `normalize`, so that the room is compared by its catalogue id as
        // well as by its typed name.
        return { date: value.date, ...sessionClashes(work, { ...value, roomId: text(roomId) }) };
      };
      return { items: list(items).map(check) };
    },
  },

  adminScheduleConflicts: {
    roles: admins,
    async answer(input, work) {
      const report = await offline(work.core, 'adminScheduleConflicts', input);
      // The fields are picked by name, so anything else in the core's report stays out of the
      // answer.
      const { scope, pairs, complete, truncated, truncatedBy, coverage } = report;
      return { scope, pairs, complete, truncated, truncatedBy, coverage };
    },
  },
};

/** Records are kept by class and number, so two sessions of one number would share them. */
export function refuseTaken(work: Work, classId: unknown, no: number): void {
  // The caller's own session is not left out. It must therefore be called only while that session
  // lacks the number, as both callers here see to. Cancelled sessions free theirs.
  const namesakes = work.rows(
    'sessions',
    (row) => row.classId === classId && row.contentSessionNo === no && row.status !== 'cancelled',
  );
  if (namesakes.length > 0) throw refused(`Nội dung buổi ${no} đã gắn cho buổi khác của lớp.`);
}
