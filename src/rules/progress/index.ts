/** How attendance, session logs and coursework are counted into the progress of a learner or a class. */
export { isMakeupRecord } from '../../common/centre/makeup-record';
export {
  countableAttendance,
  currentAttendanceRows,
  emptyRatioLabel,
  enrolledProgressCaption,
  latestMarks,
  learnerDoneCard,
  summarizeAttendance,
} from './attendance';
export { summarizeAssignments, summarizeCertificates, summarizeGrades } from './coursework';
export {
  attendanceId,
  attendanceSessionFilters,
  attendanceSlotKey,
  attendanceStudentFilters,
  rowSessionKey,
  sessionKey,
  sessionLogId,
  stableSessionKey,
} from './keys';
export {
  adminOpsSummary,
  classLiveProgress,
  classLoggedCount,
  classMissingLogKeys,
  classRecordedSessionCount,
  rosterHeadline,
} from './live';
export {
  applySessionRetry,
  checkSessionLog,
  logHasBody,
  sessionLogFilters,
  sessionRecorded,
} from './log';
export { classifyAttendance, supersededByMakeup } from './makeup';
export { PERIOD_FIELDS } from './period';
export {
  buildReport,
  checkReport,
  publishedReportFilters,
  reportId,
  staffReportFilters,
} from './report';
export {
  canonStatus,
  checkAttendanceStatus,
  isPresent,
  STATUS,
  STATUS_LABEL,
  statusLabel,
} from './status';
