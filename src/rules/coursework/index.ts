/** Coursework: what a valid assignment, hand-in and grade is, and what a repeated hand-in becomes. */
export { storageName as safeName } from '../../common/upload';
export {
  allowedAssignmentUpdateKeys,
  buildCreateAssignment,
  checkAssignment,
  checkPublishAssignment,
  immutableAssignmentKeys,
  newAssignmentId,
  parseDueAt,
  parseSessionNo,
  publishedAssignmentFilters,
  staffAssignmentFilters,
} from './assignments';
export {
  applySubmitTransaction,
  attemptStorageKey,
  clearAttempt,
  nextVersion,
  peekOrCreateAttempt,
  planStorageWrite,
  planSubmit,
  simulateSubmitRace,
} from './attempts';
export {
  checkGrade,
  gradeId,
  gradeIsPublished,
  parseScore,
  publishedGradeFilters,
  staffGradeFilters,
} from './grades';
export {
  dueLabel,
  formatScore,
  gradeStateLabel,
  judgedAt,
  publishedGradeLabel,
  rowsForClassView,
  submissionStateLabel,
} from './labels';
export { parseMaxScore } from './points';
export {
  buildSubmissionWrite,
  buildVersionWrite,
  checkAttemptId,
  checkFile,
  checkSubmission,
  MAX_BYTES,
  newAttemptId,
  ownSubmissionFilters,
  SUBMISSION_KEYS,
  storagePath,
  submissionId,
  submissionListFilters,
  VERSION_KEYS,
  versionDocId,
} from './submissions';
export { bytesEqual, decideWorkUpload, storagePathConflictsWithGraded } from './work-files';
