import { list, type Unread } from '../../../src/common/record';
import { text, trimmed } from '../../../src/common/text';
import type { EnrollPreviewRow } from '../../../src/provider/contract';
import {
  decideEnroll,
  decideTransfer,
  decideUnenroll,
  opFingerprint,
  resolveSubject,
} from '../../../src/rules/enrolment';
import { identityOf, type Learner } from '../../../src/rules/enrolment/learner';
import { malformed } from '../refusal';
import { admins, allowed, type Callables } from './ground/callable';
import type { Work } from './ground/work';
import { confirm, enrolmentClashes, learnerKey, learnerName } from './schedule/clashes';

const PREVIEW_LIMIT = 200;

export const enrolment: Callables<'enrollStudent' | 'unenrollStudent' | 'transferStudent' | 'enrollPreview'> =
  {
    enrollStudent: {
      roles: admins,
      fingerprint: opFingerprint,
      answer(input, work) {
        const classId = trimmed(input.classId);
        const request = requestOf(work, input, [classId]);
        const decision = allowed(
          decideEnroll({ ...request, classId, classData: work.row('classes', classId) }),
        );
        if (decision.already) return { id: decision.id, already: true };
        seat(work, decision.id, decision.data);
        confirmClashes(work, allowed(request.subject), classId, '', input.ackClash);
        work.audit = { classId, ...identityOf(input) };
        return { id: decision.id, status: 'active' };
      },
    },

    unenrollStudent: {
      roles: admins,
      fingerprint: opFingerprint,
      answer(input, work) {
        // Whoever is locked or archived can't join a class, but can still leave one.
        const { studentUid, personId } = identityOf(input);
        const key = learnerKey({ uid: studentUid, personId });
        const classId = trimmed(input.classId);
        const [existing] = work.rows(
          'enrollments',
          (row) => row.classId === classId && learnerKey(row) === key,
        );
        const { status, patch } = allowed(
          decideUnenroll({ status: input.status, existing, now: work.today }),
        );
        const id = text(existing?.id);
        seat(work, id, patch);
        work.audit = { classId, studentUid, personId, status };
        return { id, status };
      },
    },

    transferStudent: {
      roles: admins,
      fingerprint: opFingerprint,
      answer(input, work) {
        const [fromClassId, toClassId] = [trimmed(input.fromClassId), trimmed(input.toClassId)];
        const { subject, decision } = transfer(work, input, fromClassId, toClassId);
        const { fromId, fromPatch, to } = allowed(decision);
        seat(work, fromId, fromPatch);
        seat(work, to.id, to.data);
        confirmClashes(work, allowed(subject), toClassId, fromClassId, input.ackClash);
        work.audit = { fromClassId, toClassId, ...identityOf(input) };
        return { id: to.id, status: 'active' };
      },
    },

    enrollPreview: {
      roles: admins,
      answer(input, work) {
        const { id: classId, capacity = null } = work.heldClass(input.classId);
        const keys = [...new Set(list(input.keys).map(trimmed))];
        if (keys.length > PREVIEW_LIMIT) throw malformed(`Tối đa ${PREVIEW_LIMIT} học viên một lượt.`);
        const rows = keys.map((key) => tried(work, key, classId, trimmed(input.fromClassId)));
        return { classId, capacity, rows };
      },
    },
  };

function requestOf(work: Work, named: Unread, classIds: readonly string[]) {
  const { studentUid, personId } = identityOf(named);
  const [linked] = studentUid ? work.rows('people', ({ authUid }) => authUid === studentUid) : [];
  const personDoc = linked ?? work.row('people', personId);
  return {
    subject: resolveSubject(named, work.row('users', studentUid), personDoc),
    personDoc,
    enrollments: work.rows('enrollments', ({ classId }) => classIds.includes(text(classId))),
    now: work.today,
  };
}

function transfer(work: Work, named: Unread, fromClassId: string, toClassId: string) {
  const request = requestOf(work, named, [fromClassId, toClassId]);
  const [fromClass, toClass] = [work.row('classes', fromClassId), work.row('classes', toClassId)];
  return { ...request, decision: decideTransfer({ ...request, fromClassId, toClassId, fromClass, toClass }) };
}

/** Writes an enrolment, and the lists that the class and the account keep of it. */
function seat(work: Work, id: string, patch: Unread): void {
  work.draft.patch('enrollments', id, patch);
  const { uid, classId = '', status } = work.row('enrollments', id) ?? {};
  if (!uid) return;
  const listed = (ids: readonly string[] = [], own: string) => [
    ...ids.filter((other) => other !== own),
    ...(status === 'active' ? [own] : []),
  ];
  const [record, account] = [work.row('classes', classId), work.row('users', uid)];
  if (record) work.draft.patch('classes', classId, { studentUids: listed(record.studentUids, uid) });
  if (account) work.draft.patch('users', uid, { classes: listed(account.classes, classId) });
}

function confirmClashes(work: Work, learner: Learner, classId: string, fromClassId: string, ack: unknown) {
  const { name } = learner;
  const personKey = learnerKey(learner);
  const check = enrolmentClashes(work, personKey, classId);
  confirm(
    { ...check, clash: true, kind: 'enroll', name, personKey, classId, fromClassId },
    ack,
    `Học viên ${name} trùng lịch ${check.total} buổi`,
  );
}

/** Seats the learner in the draft, so that those further down the list find the seat taken. */
function tried(work: Work, key: string, classId: string, fromClassId: string): EnrollPreviewRow {
  const named = { pickerId: key };
  const { studentUid: uid, personId } = identityOf(named);
  const row = { key, label: learnerName(work, { uid, personId }) };
  const decision = fromClassId
    ? transfer(work, named, fromClassId, classId).decision
    : decideEnroll({
        ...requestOf(work, named, [classId]),
        classId,
        classData: work.row('classes', classId),
      });
  if (!decision.ok) {
    const { reason } = decision;
    return { ...row, status: reason === 'Lớp đã đủ chỗ.' ? 'full' : 'blocked', reason };
  }
  if ('fromId' in decision) seat(work, decision.fromId, decision.fromPatch);
  const joining = 'to' in decision ? decision.to : decision;
  if (joining.already) return { ...row, status: 'already', reason: 'Đang học lớp này.' };
  seat(work, joining.id, joining.data);
  const { key: ack, ...check } = enrolmentClashes(work, key, classId);
  return { ...row, ...check, status: 'ok', ack, clashKey: ack, noSchedule: check.scanned === 0 };
}
