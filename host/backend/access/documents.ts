/**
 * Who may read and write which documents from a browser. What is not named here is the functions' alone, and nothing is
 * ever deleted. A `read` sees of a query only the values that its filters fix, so it may ask that a field has a value,
 * never that it lacks one.
 */
import { isStaffRole } from '../../../src/common/centre/staff-role';
import { text } from '../../../src/common/text';
import { stampMs } from '../../../src/common/time-stamp';
import { isSame } from '../database/order';
import type { Data, Timestamp } from '../store/values';
import type { Rights } from './rights';

export interface Edit {
  readonly before: Data | undefined;
  readonly after: Data;
  /** The fields that differ between the two. */
  readonly changed: readonly string[];
  readonly time: Timestamp;
  readonly afterCommit: (path: string) => Data | undefined;
}

/** `ids` are what stands for the stars of the pattern; a query leaves the last one open. */
interface Rule {
  readonly read: (who: Rights, row: Data, ...ids: (string | undefined)[]) => boolean;
  /** Who else may learn that a document is not there. Without it: the staff, who look before they write. */
  readonly miss?: (who: Rights, ...ids: string[]) => boolean;
  readonly write?: (who: Rights, edit: Edit, ...ids: string[]) => boolean;
}

const admin = (who: Rights) => who.isAdmin;
const member = (who: Rights) => who.isMember;
const classStaff = (who: Rights, row: Data) => who.teaches(row.classId);
const staffOrFamily = (who: Rights, row: Data) => classStaff(who, row) || who.standsFor(row.studentUid);
const oncePublished = (who: Rights, row: Data) =>
  classStaff(who, row) || (row.status === 'published' && who.standsFor(row.studentUid));
const aboutLearner: Rule['read'] = (who, _, uid) => who.standsFor(uid) || who.teachesLearner(uid);

const staffOrAuthor = (who: Rights, submissionId = '') =>
  who.isStaff || (who.isMember && submissionId.endsWith(`_${who.uid}`));

const onlyOf = (changed: readonly string[], allowed: readonly string[]) =>
  changed.every((name) => allowed.includes(name));
const signedByAdmin = (who: Rights, { after }: Edit) => who.isAdmin && who.is(after.byUid);

/** A record of a class: written by its staff under their own name, and never moved to another class. */
const signedByStaff = (who: Rights, { before, after }: Edit) =>
  who.teaches(after.classId) && who.is(after.byUid) && (!before || before.classId === after.classId);

/** Its id begins with the class, so that nobody takes the place of another class's record. */
const ofSession = (who: Rights, edit: Edit, id = '') =>
  signedByStaff(who, edit) && id.startsWith(`${text(edit.after.classId)}_`);

/** Stopping staff, changing their role and making an administrator need the server's checks. */
function editsAccount(who: Rights, { before, after, changed }: Edit, uid?: string): boolean {
  if (!before) return false;
  if (who.is(uid) && who.role === 'ph') {
    return (
      onlyOf(changed, ['selectedStudentUid']) &&
      (!after.selectedStudentUid || who.standsFor(after.selectedStudentUid))
    );
  }
  const wasStaff = isStaffRole(before.role);
  if (changed.includes('role') && (wasStaff || !['hv', 'ph', 'gv'].includes(text(after.role)))) return false;
  if (changed.includes('active') && wasStaff && after.active !== true) return false;
  return who.isAdmin && onlyOf(changed, ['name', 'phone', 'role', 'active', 'updatedAt']);
}

/** Who teaches and who sits in a class is decided by the functions. */
function editsClass(who: Rights, { before, changed }: Edit): boolean {
  const guarded = ['staffUids', 'staffTerms', 'formerStaffUids', 'studentUids', 'capacity'];
  return who.isAdmin && !(before && changed.some((name) => guarded.includes(name)));
}

const workTexts = [
  ...['assignmentId', 'classId', 'studentUid', 'attemptId', 'status', 'byUid'],
  ...['text', 'storagePath', 'fileName', 'contentType'],
];

/** Pages trust a stored `submittedAtMs` before the server's time: with fields of their own, a learner is never late. */
function isPlainWork({ submittedAt, updatedAt, version, fileSize = 0, ...texts }: Data): boolean {
  const isText = ([name, value]: [string, unknown]) => workTexts.includes(name) && typeof value === 'string';
  return typeof fileSize === 'number' && Object.entries(texts).every(isText);
}

/** The next version of one's own work for a published assignment, together with its entry in the history. */
function handsIn(who: Rights, { before, after, time, afterCommit }: Edit, id?: string): boolean {
  const [classId, assignmentId, uid] = [after.classId, after.assignmentId, after.studentUid].map(text);
  const assignment = who.record('assignments', assignmentId);
  const version = Number(before?.version ?? 0) + 1;
  return (
    who.isLearner(uid) &&
    who.attends(classId) &&
    isPlainWork(after) &&
    id === `${assignmentId}_${uid}` &&
    assignment?.status === 'published' &&
    assignment.classId === classId &&
    after.version === version &&
    isSame(after.submittedAt, time) &&
    (!after.storagePath || text(after.storagePath).startsWith(`work/${classId}/${assignmentId}/${uid}/`)) &&
    afterCommit(`submissions/${id}/versions/${version}`) !== undefined
  );
}

function recordsVersion(who: Rights, { before, after, afterCommit }: Edit, id?: string, version?: string) {
  const work = afterCommit(`submissions/${id}`);
  const copied = ['assignmentId', 'classId', 'studentUid', 'version', 'text', 'storagePath', 'submittedAt'];
  return (
    !before &&
    who.is(work?.studentUid) &&
    isPlainWork(after) &&
    version === text(work?.version) &&
    copied.every((name) => isSame(after[name], work?.[name]))
  );
}

/** A grade belongs to the version that stands. */
function gradesWork(who: Rights, edit: Edit, id?: string): boolean {
  const work = who.record('submissions', id);
  const copied = ['assignmentId', 'classId', 'studentUid', 'version'];
  return signedByStaff(who, edit) && !!work && copied.every((name) => work[name] === edit.after[name]);
}

export function readsMaterial(who: Rights, row: Data): boolean {
  if (row.visibility === 'personal' && row.isTemplate === false && oncePublished(who, row)) return true;
  const isOfProgram = row.classId === '' && (row.visibility === 'teacher' || row.visibility === 'enrolled');
  return classStaff(who, row) || (isOfProgram && who.teachesProgram(row.programId));
}

/** The functions hand out the file that a material names, so a teacher names only files of its own class. */
function editsMaterial(who: Rights, edit: Edit): boolean {
  const { classId, storagePath } = edit.after;
  const isNewFile = edit.changed.includes('storagePath') && !!storagePath;
  const isOwnFile = !isNewFile || text(storagePath).split('/')[1] === classId;
  return signedByAdmin(who, edit) || (signedByStaff(who, edit) && isOwnFile);
}

const repeatMs = 10 * 60_000;

/** An entry is never changed. But the client sends a write again when its answer was lost, and that must not fail. */
function addsAuditEntry(who: Rights, { before, after, changed, time }: Edit): boolean {
  const isRepeat = onlyOf(changed, ['at']) && time.toMillis() - (stampMs(before?.at) ?? 0) < repeatMs;
  const isOwnSubject = who.isAdmin || (who.isStaff && text(after.action).startsWith('material'));
  const isDatedNow = isSame(after.at, time) && !('atMs' in after);
  return (!before || isRepeat) && isOwnSubject && who.is(after.byUid) && isDatedNow;
}

const materialStaff = (who: Rights, _: unknown, id?: string) =>
  who.teaches(who.record('materials', id)?.classId);

export const documentRules: Readonly<Record<string, Rule>> = {
  'users/*': {
    // Whoever is stopped still reads their own record: that is how the page learns of it.
    read: (who, row, uid) =>
      (!!uid && uid === who.uid) || aboutLearner(who, row, uid) || (who.isStaff && isStaffRole(row.role)),
    write: editsAccount,
  },
  'progress/*': { read: aboutLearner },
  'certStamps/*': { read: aboutLearner },
  'people/*': { read: admin },
  'staffProfiles/*': { read: (who, _, uid) => who.isAdmin || who.is(uid) },
  'familyLinks/*': { read: (who, row) => who.isAdmin || who.is(row.parentUid), write: signedByAdmin },
  'campuses/*': { read: member },
  'rooms/*': { read: member },

  'classes/*': { read: (who, _, id) => who.teaches(id) || who.attends(id), write: editsClass },
  'enrollments/*': { read: (who, row) => classStaff(who, row) || who.standsFor(row.uid) },
  'sessions/*': {
    read: (who, row) => classStaff(who, row) || who.attends(row.classId) || who.is(row.staffUid),
    miss: member,
  },
  'sessions/*/private/*': { read: admin },
  'sessionLogs/*': { read: classStaff, write: ofSession },
  'attendance/*': { read: staffOrFamily, write: ofSession },
  'attendance/*/edits/*': {
    read: (who, _, id) => {
      const attendance = who.record('attendance', id);
      return attendance ? classStaff(who, attendance) : who.isStaff;
    },
    write: (who, { before, after }, id) =>
      !before && who.is(after.byUid) && who.teaches(who.record('attendance', id)?.classId),
  },

  'assignments/*': { read: classStaff, write: signedByStaff },
  'submissions/*': {
    read: staffOrFamily,
    miss: staffOrAuthor,
    write: handsIn,
  },
  'submissions/*/versions/*': { read: staffOrFamily, miss: staffOrAuthor, write: recordsVersion },
  'submissionStats/*': { read: staffOrFamily },
  'grades/*': { read: oncePublished, write: gradesWork },
  'progressReports/*': {
    read: oncePublished,
    write: (who, edit, id) => signedByStaff(who, edit) && id.startsWith(`pr_${text(edit.after.classId)}_`),
  },
  'certificates/*': { read: admin },

  'materials/*': { read: readsMaterial, write: editsMaterial },
  'materials/*/staffMeta/*': {
    read: materialStaff,
    write: (who, { afterCommit }, id) => who.teaches(afterCommit(`materials/${id}`)?.classId),
  },
  'classes/*/sessionPlans/*': { read: (who, _, id) => who.teaches(id), miss: admin, write: signedByAdmin },
  'programs/*/sessionStandards/*': { read: admin, write: signedByAdmin },
  'curriculum/*': {
    // Under a programme's id stands only its number of sessions.
    read: (who, row, id = '') =>
      (who.isMember && /^P\d\d$/.test(id)) ||
      classStaff(who, row) ||
      (row.visibility === 'enrolled' && who.attends(row.classId)),
    miss: member,
    write: signedByAdmin,
  },

  'siteContent/*': { read: (who, row) => who.isAdmin || row.status === 'published', write: signedByAdmin },
  'auditLog/*': { read: admin, write: addsAuditEntry },
  'aggMeta/*': { read: (who) => who.isStaff },
  'aggSessions/*': { read: classStaff },
  'aggClassSeats/*': { read: admin },
};
