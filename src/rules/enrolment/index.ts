export { CAPACITY_MISSING as CAP_MISS, readCapacity as parseCapacity } from '../../common/seats';
export {
  activeCount,
  decideEnroll,
  decideSetCapacity,
  decideTransfer,
  decideUnenroll,
  STATUSES,
} from './decisions';
export { enrollDocId, parsePickerId, resolveSubject } from './learner';
export { matchStoredOp, opFingerprint, parseFingerprintBody } from './replay';
