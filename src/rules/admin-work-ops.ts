/** The administrator's to-do lists, the period of a class report and the change log, for the page and the server. */
export { auditActions, auditDetail, auditLabel, auditTarget } from './admin-work/audit';
export { monthsOf, periodOk } from './admin-work/period';
export { dayStartMs, toMs, vnDate, vnMin } from './admin-work/time';
export { assignmentInPeriod, needsGrade, needsLog, ratio } from './admin-work/to-do';
