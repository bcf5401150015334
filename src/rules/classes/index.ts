/** What a valid class is, how its form is saved step by step, who may join it and how far it has come. */
export { classStatusLabel as statusLabel } from '../../common/centre/class-status';
export {
  buildEnrollWrite,
  buildUnenrollPatch,
  capacityUnconfigured,
  checkEnrollPreconditions,
  checkTransfer,
} from './enrolment';
export { finiteSessions, progressCountLabel, progressPct, sessionMetaLabel } from './progress';
export {
  auditFields,
  buildCreateClassData,
  buildUpdateClassPatch,
  checkCreateClass,
  checkUpdateClass,
  findProgram,
  levelCodeOfProgram,
  normalizeClassCode,
  retainedId,
  staffCountDeltas,
} from './record';
export {
  classAlreadyExists,
  classCreateBlockedNotice,
  classSaveMayFollow,
  classSaveOutcome,
  classSaveResult,
  noteClassSave,
  planClassSave,
  validCapacity,
} from './save';
export { wizardWarningLines } from './wizard';
