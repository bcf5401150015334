export { CAPACITY_MISSING as CAP_MISS, readCapacity as parseCapacity } from '../common/seats';
export {
  activeCount,
  decideEnroll,
  decideSetCapacity,
  decideTransfer,
  decideUnenroll,
  STATUSES,
} from './enrolment/decisions';
export { enrollDocId, parsePickerId, resolveSubject } from './enrolment/learner';
export { matchStoredOp, opFingerprint, parseFingerprintBody } from './enrolment/replay';
