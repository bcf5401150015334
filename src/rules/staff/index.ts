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
} from './accounts';
export { dayStartMs, subWindow, validYmd, vnNow } from './clock';
export { opFingerprint } from './fingerprint';
export { decideHandoverAndStop } from './hand-over';
export { decideReassignStaff } from './reassign';
export { decideRecordReview, recordCheck } from './record-review';
export { estimateWrites, sessionState, teacherConflicts, WRITE_LIMIT } from './sessions';
export { activeUids, classTerms, mergeReceiver, nextChangeMs, termActiveAt } from './terms';
