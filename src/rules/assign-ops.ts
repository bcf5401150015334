/** Coursework: what a valid assignment, hand-in and grade is, and what a repeated hand-in becomes. */
export { storageName as safeName } from '../common/upload';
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
} from './coursework/assignments';
export {
  applySubmitTransaction,
  attemptStorageKey,
  clearAttempt,
  nextVersion,
  peekOrCreateAttempt,
  planStorageWrite,
  planSubmit,
  simulateSubmitRace,
} from './coursework/attempts';
export {
  checkGrade,
  gradeId,
  gradeIsPublished,
  parseScore,
  publishedGradeFilters,
  staffGradeFilters,
} from './coursework/grades';
export {
  dueLabel,
  formatScore,
  gradeStateLabel,
  publishedGradeLabel,
  rowsForClassView,
  submissionStateLabel,
} from './coursework/labels';
export { parseMaxScore } from './coursework/points';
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
} from './coursework/submissions';
export { bytesEqual, decideWorkUpload, storagePathConflictsWithGraded } from './coursework/work-files';
