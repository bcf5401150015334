export { isMakeupRecord } from '../common/makeup-record';
export {
  countableAttendance,
  currentAttendanceRows,
  emptyRatioLabel,
  enrolledProgressCaption,
  learnerDoneCard,
  summarizeAttendance,
} from './progress/attendance';
export { summarizeAssignments, summarizeCertificates, summarizeGrades } from './progress/coursework';
export {
  attendanceId,
  attendanceSessionFilters,
  attendanceSlotKey,
  attendanceStudentFilters,
  rowSessionKey,
  sessionKey,
  sessionLogId,
  stableSessionKey,
} from './progress/keys';
export {
  adminOpsSummary,
  classLiveProgress,
  classLoggedCount,
  classMissingLogKeys,
  classRecordedSessionCount,
  rosterHeadline,
} from './progress/live';
export {
  applySessionRetry,
  checkSessionLog,
  logHasBody,
  sessionLogFilters,
  sessionRecorded,
} from './progress/log';
export { classifyAttendance, supersededByMakeup } from './progress/makeup';
export { PERIOD_FIELDS } from './progress/period';
export {
  buildReport,
  checkReport,
  publishedReportFilters,
  reportId,
  staffReportFilters,
} from './progress/report';
export {
  canonStatus,
  checkAttendanceStatus,
  isPresent,
  STATUS,
  STATUS_LABEL,
  statusLabel,
} from './progress/status';
