/** What the change log says of a record that was written. It names the record, and never copies a score or a comment. */
import { personFields } from '../../../common/centre/person-fields';
import { entryOf, type Unread } from '../../../common/record';
import { text } from '../../../common/text';

export interface Written {
  readonly collection: string;
  readonly id: string;
  readonly before: Unread | undefined;
  readonly after: Unread;
  /** The records of its collection as they were before. */
  readonly others: () => readonly Unread[];
}

/** An entry of the log, without its author and time. */
export type Deed = Unread & { readonly action: string };

interface Seen extends Written {
  readonly changed: (...names: readonly string[]) => boolean;
  /** Whether the record has just got this status. */
  readonly became: (status: string) => boolean;
}

/** Answers null for a write that changes nothing worth telling, such as a retry. */
type Tellers = Readonly<Record<string, (seen: Seen) => Deed | null>>;

const deed = (action: string, details: Unread): Deed => ({
  ...Object.fromEntries(Object.entries(details).filter(([, value]) => text(value) !== '')),
  action,
});

/** Of what is drafted, published and perhaps taken back. */
function publication(seen: Seen, subject: string, content: readonly string[], details: Unread): Deed | null {
  if (seen.became('published')) return deed(`${subject}Publish`, details);
  if (seen.before?.status === 'published' && seen.changed('status'))
    return deed(`${subject}Unpublish`, details);
  return seen.changed(...content) ? deed(`${subject}Save`, details) : null;
}

const ofLesson = ({ classId, sessionId, sessionNo }: Unread) => ({
  classId,
  sessionId,
  result: `Buổi ${text(sessionNo)}`,
});

/** What teachers and learners do. */
export const classroom: Tellers = {
  // A roll is written learner by learner, and is one entry. A later correction names its learner.
  attendance({ before, after, others, changed }) {
    const lesson = ofLesson(after);
    const { studentUid } = after;
    if (before) return changed('status') ? deed('attendanceEdit', { ...lesson, studentUid }) : null;
    const isOfSameRoll = (other: Unread) =>
      ['classId', 'sessionNo', 'sessionId'].every((name) => text(other[name]) === text(after[name]));
    return others().some(isOfSameRoll) ? null : deed('attendanceSave', lesson);
  },
  sessionLogs: ({ after, changed }) =>
    changed('taught', 'homework', 'speakingLink', 'generalNote', 'nextWork')
      ? deed('sessionLogSave', ofLesson(after))
      : null,
  assignments(seen) {
    const { classId, title: result } = seen.after;
    const content = ['title', 'instructions', 'sessionNo', 'dueAtMs', 'maxScore', 'rubric', 'materialId'];
    return publication(seen, 'assignment', content, { classId, result });
  },
  submissions: ({ after: { classId, studentUid, version }, changed }) =>
    changed('version') ? deed('workSubmit', { classId, studentUid, result: `Bản ${text(version)}` }) : null,
  grades(seen) {
    const { classId, studentUid } = seen.after;
    return publication(seen, 'grade', ['score', 'comment', 'version'], { classId, studentUid });
  },
  progressReports(seen) {
    const { classId, studentUid, periodKey: result } = seen.after;
    return publication(seen, 'report', ['strengths', 'improve', 'suggest'], { classId, studentUid, result });
  },
};

/** What the office does, under the names that the server's functions give it. */
export const office: Tellers = {
  classes({ id: classId, before, after: { programId, capacity }, changed }) {
    if (!before) return deed('classCreate', { classId, programId });
    if (changed('staffUids', 'staffTerms')) return deed('classReassignStaff', { classId });
    if (changed('programId', 'sched', 'room', 'status')) return deed('classUpdate', { classId, programId });
    return changed('capacity') ? deed('setClassCapacity', { classId, result: capacity }) : null;
  },
  enrollments({ after: { classId, uid: studentUid, status }, changed }) {
    if (!changed('status')) return null;
    if (status === 'active') return deed('enrollStudent', { classId, studentUid });
    return deed(status === 'moved' ? 'transferStudent' : 'unenrollStudent', { classId, studentUid, status });
  },
  sessions({ id: sessionId, before, after: { classId, date, slot, makeupOf }, changed, became }) {
    const details = { sessionId, classId, result: `${text(date)} ${text(slot)}`.trim() };
    if (!before) return deed(makeupOf ? 'sessionMakeup' : 'sessionCreate', details);
    if (became('cancelled')) return deed('sessionCancel', details);
    return changed('date', 'startMin', 'endMin', 'room', 'staffUid') ? deed('sessionMove', details) : null;
  },
  users({ id: targetUid, changed }) {
    if (changed('role')) return deed('setRole', { targetUid });
    return changed('name', 'phone', 'active') ? deed('adminUpdateUser', { targetUid }) : null;
  },
  people: ({ id, changed }) =>
    changed(...Object.keys(personFields), 'archived') ? deed('peopleUpsert', { result: id }) : null,
  familyLinks({ after: { parentUid: uid, studentUid, status }, changed }) {
    const action = entryOf({ pending: 'familyLinkPropose', active: 'familyLinkApprove' }, status);
    return changed('status') ? deed(action ?? 'familyLinkRevoke', { uid, studentUid, status }) : null;
  },
  certificates(seen) {
    const { id: certId, before, after, changed, became } = seen;
    if (certId.includes('/private/')) return null;
    const details = { certId, classId: after.classId, studentUid: after.studentUid };
    if (became('revoked')) return deed('certRevoke', details);
    if (before && changed('filePath')) return deed('certAttach', details);
    return publication(seen, 'cert', ['classId', 'title', 'kind', 'issuedAtMs', 'note', 'demo'], details);
  },
  materials(seen) {
    const { id: materialId, before, after } = seen;
    const details = { materialId, classId: after.classId };
    if (before && Boolean(before.archived) !== Boolean(after.archived))
      return deed(after.archived ? 'materialArchive' : 'materialRestore', details);
    const content = ['title', 'description', 'classId', 'sessionNo', 'url', 'storagePath'];
    return publication(seen, 'material', content, details);
  },
  siteContent: ({ id: contentId, after: { status }, changed }) =>
    changed('status', 'data', 'order') ? deed('siteContentSave', { contentId, status }) : null,
};

export function deedOf(tellers: Tellers, written: Written): Deed | null {
  const { collection, before, after } = written;
  const changed = (...names: readonly string[]) =>
    names.some((name) => JSON.stringify(before?.[name]) !== JSON.stringify(after[name]));
  const became = (status: string) => after.status === status && changed('status');
  return entryOf(tellers, collection)?.({ ...written, changed, became }) ?? null;
}
