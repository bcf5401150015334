/** Whether a learner may be enrolled, withdrawn or moved to another class, and what is then written. */
export { CAP_MISS, parseCapacity } from '../../common/centre/seats';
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
