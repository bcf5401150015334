/** The administrator's to-do lists, the period of a class report and the change log, for the page and the server. */
export { auditActions, auditDetail, auditLabel, auditTarget } from './audit';
export { monthsOf, periodOk } from './period';
export { dayStartMs, toMs, vnDate, vnMin } from './time';
export { assignmentInPeriod, needsGrade, needsLog, ratio } from './to-do';
