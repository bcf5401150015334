import { newId } from '../../common/id';
import { fields, type Loose } from '../../common/record';
import { text, trimmed } from '../../common/text';
import {
  type ChosenFile,
  storageName,
  UPLOAD_MAX,
  UPLOAD_MAX_BYTES,
  uploadRefusal,
} from '../../common/upload';
import type { Submission, User } from '../../records';

export const MAX_BYTES = UPLOAD_MAX_BYTES;

export const SUBMISSION_KEYS = [
  'assignmentId',
  'classId',
  'studentUid',
  'text',
  'storagePath',
  'fileName',
  'fileSize',
  'contentType',
  'version',
  'attemptId',
  'status',
  'byUid',
  'submittedAt',
  'updatedAt',
] as const;

/** A version is never written again, so it has neither a status nor a time of change. */
export const VERSION_KEYS = SUBMISSION_KEYS.filter((key) => key !== 'status' && key !== 'updatedAt');

/** A hand-in without its key and the time stamps, which the writer adds. */
type SubmissionWrite = Omit<Submission, 'id' | 'submittedAtMs'>;
type VersionWrite = Omit<SubmissionWrite, 'status'>;

/** One record for each assignment and learner, whatever the number of versions. */
export function submissionId(assignmentId: unknown, studentUid: unknown): Submission['id'] {
  return `${text(assignmentId)}_${text(studentUid)}`;
}

export function versionDocId(version: number): string {
  return String(version);
}

export function newAttemptId(): Submission['attemptId'] {
  return newId('t', 8);
}

export function checkAttemptId(id: unknown): string | null {
  return /^[A-Za-z0-9._-]{1,40}$/.test(text(id)) ? null : 'Mã lần nộp không hợp lệ.';
}

export function checkFile(file: ChosenFile | null | undefined): string | null {
  return uploadRefusal(file, MAX_BYTES, `Tệp vượt ${UPLOAD_MAX}. Nén lại rồi nộp.`);
}

export function checkSubmission(payload: unknown, file?: ChosenFile | null): string | null {
  if (file) return checkFile(file);
  return trimmed(fields(payload).text) ? null : 'Nộp văn bản hoặc chọn tệp.';
}

/** Each attempt has a folder of its own, so that a new file never replaces the file of an older version. */
export function storagePath(
  meta: Loose<Pick<Submission, 'classId' | 'assignmentId' | 'studentUid' | 'attemptId'>>,
  fileName: unknown,
): string {
  const folder = [meta.classId, meta.assignmentId, meta.studentUid, 'a', meta.attemptId].map(text).join('/');
  return `work/${folder}/${storageName(fileName)}`;
}

export function buildSubmissionWrite(
  payload: Loose<Submission>,
  uid: User['uid'],
  version: number,
): SubmissionWrite {
  return {
    assignmentId: text(payload.assignmentId),
    classId: text(payload.classId),
    studentUid: uid,
    text: trimmed(payload.text),
    storagePath: text(payload.storagePath),
    fileName: text(payload.fileName),
    fileSize: sizeOf(payload),
    contentType: text(payload.contentType),
    version,
    attemptId: text(payload.attemptId),
    status: 'submitted',
    byUid: uid,
  };
}

export function buildVersionWrite(
  submission: Loose<Submission> & Pick<Submission, 'assignmentId' | 'classId' | 'studentUid' | 'version'>,
  uid: User['uid'],
): VersionWrite {
  return {
    assignmentId: submission.assignmentId,
    classId: submission.classId,
    studentUid: submission.studentUid,
    version: submission.version,
    attemptId: text(submission.attemptId),
    text: text(submission.text),
    storagePath: text(submission.storagePath),
    fileName: text(submission.fileName),
    fileSize: sizeOf(submission),
    contentType: text(submission.contentType),
    byUid: uid,
  };
}

function sizeOf({ fileSize }: Loose<Submission>): number {
  return typeof fileSize === 'number' ? fileSize : 0;
}

export function submissionListFilters(classId: unknown): { classId: string } {
  return { classId: text(classId) };
}

export function ownSubmissionFilters(
  assignmentId: unknown,
  studentUid: unknown,
  classId: unknown,
): { assignmentId: string; studentUid: string; classId: string } {
  return { assignmentId: text(assignmentId), studentUid: text(studentUid), classId: text(classId) };
}
