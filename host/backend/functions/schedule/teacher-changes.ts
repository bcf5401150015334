/** Who teaches a class from which day. A preview and its write ask the same rule the same question. */
import { fields, list, mapped, type Unread } from '../../../../src/common/record';
import { text, trimmed } from '../../../../src/common/text';
import { historyEvent, storedSession } from '../../../../src/provider/local/schedule/write';
import {
  decideHandoverAndStop,
  decideReassignStaff,
  decideRecordReview,
  opFingerprint,
  recordCheck,
} from '../../../../src/rules/staff';
import type { RecordReference } from '../../../../src/rules/staff/record-review';
import type { Terms } from '../../../../src/rules/staff/terms';
import { malformed } from '../../refusal';
import { accountQuestion } from '../accounts';
import { admins, allowed, type Callables } from '../ground/callable';
import type { Work } from '../ground/work';

/**
 * Each write puts its question to the rule again instead of taking a preview's answer from the
 * client, so whatever has changed since the preview counts.
 */
export const teacherChanges: Callables<
  'staffChangePreview' | 'classReassignStaff' | 'staffHandoverAndStop' | 'classRecordReview'
> = {
  staffChangePreview: {
    roles: admins,
    // A reassignment's decision goes back whole, without `allowed`, so a refusal is part of the
    // answer too. A handover leaves out its planned writes and, as it takes no start day from the
    // input, is given as due now.
    answer(input, work) {
      if (input.kind === 'reassign') return reassignment(work, input);
      if (input.kind !== 'handover') throw malformed('Kiểu xem trước không hợp lệ.');
      return { ...handOver(work, input), writes: undefined, due: true, effectiveMs: work.nowMs };
    },
  },

  classReassignStaff: {
    roles: admins,
    fingerprint: opFingerprint,
    answer(input, work) {
      const plan = allowed(reassignment(work, input));
      const { classId, toUid, moving, due, effectiveMs } = plan;
      writeTerms(work, classId, plan.terms, plan.staffUids);
      for (const { id } of moving) giveSession(work, text(id), toUid);
      work.audit = {
        ...plan.termLog,
        classId,
        uid: toUid,
        result: `${moving.length} buổi từ ${plan.effectiveFrom}`,
      };
      return { moved: moving.length, due, effectiveMs };
    },
  },

  staffHandoverAndStop: {
    roles: admins,
    fingerprint: opFingerprint,
    answer(input, work) {
      const plan = allowed(handOver(work, input));
      // A plan without `writes` changes nothing and still answers ok. From a class patch only
      // `staffUids` is used, and from a session patch only `staffUid`; any other field in those
      // two is dropped. Missing terms count as empty.
      for (const { col, id, patch, terms = {} } of 'writes' in plan ? plan.writes : []) {
        if (col === 'classes') writeTerms(work, id, terms, list(patch.staffUids).map(text));
        else if (col === 'sessions') giveSession(work, id, text(patch.staffUid));
        else work.draft.patch(col, id, patch);
      }
      work.audit = { uid: trimmed(input.uid), toUid: trimmed(input.toUid) };
      return { ok: true };
    },
  },

  classRecordReview: {
    roles: admins,
    fingerprint: opFingerprint,
    answer(input, work) {
      const { id: classId } = work.heldClass(input.classId);
      const records = recordsOf(work, classId);
      const sessions = work.rows('sessions', (row) => row.classId === classId);
      const items = list(input.items).map(fields);
      const { docs, count } = allowed(
        decideRecordReview(items, records, sessions, reviewOf(work, classId), work.nowMs),
      );
      work.draft.put({ path: reviewPath(classId), data: { docs } });
      work.audit = { classId, result: `${count} bản ghi` };
      // Counted against the `docs` just decided, not the review that was read for the decision, so
      // the number takes this call into account.
      return { count, remaining: recordCheck(records, { docs }).unmappedCount };
    },
  },
};

const reviewPath = (classId: string) => `_recordReviews/${classId}`;
const reviewOf = (work: Work, classId: string) => work.call.documents.get(reviewPath(classId));

/** A record's version is the time of its last write. */
function recordsOf({ call: { documents } }: Work, classId: string): RecordReference[] {
  return ['sessionLogs', 'attendance'].flatMap((collection) =>
    documents
      .list(collection)
      .filter(([, record]) => record.classId === classId)
      .map(([id, { sessionNo, sessionId }]) => {
        // Logs and attendance share one list, so the collection stays in the path to tell two
        // records with the same id apart.
        const path = `${collection}/${id}`;
        return { path, sessionNo, sessionId, v: documents.stored(path)?.updated.micros };
      }),
  );
}

/**
 * Today's sessions count as coming. Dates are compared as text, so they must be padded and start
 * with the year: `2025-03-09` sorts before `2025-03-10`, but `2025-3-9` would sort after it.
 */
function comingSessionsOf(work: Work, uid: string) {
  return work.rows('sessions', ({ staffUid, date }) => staffUid === uid && text(date) >= work.today);
}

/**
 * With no receiver named, the list stays empty instead of matching sessions whose teacher is an
 * empty text.
 */
function receiverQuestion(work: Work, input: Unread) {
  const toUid = trimmed(input.toUid);
  const receiverSessions = toUid ? comingSessionsOf(work, toUid) : [];
  return { toUid, toUser: work.row('users', toUid), receiverSessions, nowMs: work.nowMs };
}

function reassignment(work: Work, input: Unread) {
  const classId = trimmed(input.classId);
  return decideReassignStaff({
    ...receiverQuestion(work, input),
    classId,
    mode: trimmed(input.mode),
    fromUid: trimmed(input.fromUid),
    effectiveFrom: trimmed(input.effectiveFrom),
    classRow: work.row('classes', classId),
    classSessions: work.rows('sessions', (row) => row.classId === classId),
    records: recordsOf(work, classId),
    review: reviewOf(work, classId),
  });
}

/**
 * Records and reviews are gathered only for classes where the leaver has a coming session, each
 * class once: five sessions in two classes give two entries. `classes` still holds every class, so
 * a class may have no entry in either map.
 */
function handOver(work: Work, input: Unread) {
  const futureSessions = comingSessionsOf(work, trimmed(input.uid));
  const classIds = [...new Set(futureSessions.map(({ classId }) => text(classId)))];
  const recordsByClass = Object.fromEntries(classIds.map((id) => [id, recordsOf(work, id)]));
  const reviewByClass = Object.fromEntries(classIds.map((id) => [id, reviewOf(work, id)]));
  const linked = classIds.flatMap((id) =>
    Object.entries(recordCheck(recordsByClass[id], reviewByClass[id]).linked),
  );
  return decideHandoverAndStop({
    ...accountQuestion(work, input.uid),
    ...receiverQuestion(work, input),
    classes: work.rows('classes'),
    futureSessions,
    recordsByClass,
    reviewByClass,
    linked: Object.fromEntries(linked),
  });
}

/**
 * Nobody who has held a term drops out of sight: with former staff `a`, terms for `b` and `c`, and
 * `c` now teaching, the former staff become `a` and `b`. Someone who returns leaves that list, so
 * no one is in both.
 */
function writeTerms(work: Work, classId: string, terms: Terms, staffUids: readonly string[]): void {
  const ever = new Set([...(work.row('classes', classId)?.formerStaffUids ?? []), ...Object.keys(terms)]);
  work.draft.patch('classes', classId, {
    staffUids,
    formerStaffUids: [...ever].filter((uid) => !staffUids.includes(uid)),
    staffTerms: mapped(terms, ({ fromMs, untilMs, role }) => ({ from: fromMs, until: untilMs, role })),
  });
}

/**
 * The session is read before the commit, because the history event must name the teacher it is
 * taken from. Both records go into one commit, so a change of teacher is handed over together with
 * its trace.
 */
function giveSession({ core }: Work, id: string, toUid: string): void {
  const { date, slot, staffUid, room } = storedSession(core, id);
  core.commit([
    { collection: 'sessions', key: id, record: { staffUid: toUid } },
    historyEvent(core, id, { action: 'move', from: { date, slot, staffUid, room } }),
  ]);
}
