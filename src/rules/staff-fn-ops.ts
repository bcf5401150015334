/** Who teaches and who works here: stops, hand-overs, teacher changes and sign-in locks, as the server decides them. */
export {
  classesOfStaff,
  decideAdminGrant,
  decideAdminRevoke,
  decideAuthLock,
  decideRestore,
  decideStop,
  futureHeldSessions,
  heldClasses,
  liveAdmins,
} from './staff/accounts';
export { dayStartMs, subWindow, validYmd, vnNow } from './staff/clock';
export { opFingerprint } from './staff/fingerprint';
export { decideHandoverAndStop } from './staff/hand-over';
export { decideReassignStaff } from './staff/reassign';
export { decideRecordReview, recordCheck } from './staff/records';
export { estimateWrites, sessionState, teacherConflicts, WRITE_LIMIT } from './staff/sessions';
export { activeUids, classTerms, mergeReceiver, nextChangeMs, termActiveAt } from './staff/terms';
