export { classStatusLabel as statusLabel } from '../common/class-status';
export {
  buildEnrollWrite,
  buildUnenrollPatch,
  capacityUnconfigured,
  checkEnrollPreconditions,
  checkTransfer,
} from './class/enrolment';
export { finiteSessions, progressCountLabel, progressPct, sessionMetaLabel } from './class/progress';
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
} from './class/record';
export {
  classAlreadyExists,
  classCreateBlockedNotice,
  classSaveMayFollow,
  classSaveOutcome,
  classSaveResult,
  noteClassSave,
  planClassSave,
  validCapacity,
} from './class/save';
export { wizardWarningLines } from './class/wizard';
