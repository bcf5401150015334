/** Course materials: what a valid record is, who sees it, and how the lists of learners are read. */
export { isStaffKind } from '../../common/centre/material-kinds';
export { isLocalPath as pathLooksLocal, storageName as safeName } from '../../common/upload';
export {
  assignmentLinkBody,
  assignmentListError,
  learnerAssignmentRow,
} from './assignment-list';
export { checkFile, checkMeta, checkPublish, checkUrl, MAX_BYTES } from './checks';
export {
  audienceLabel,
  GROUPS,
  groupOf,
  KINDS,
  kindLabel,
  kindOf,
  STAFF_KINDS,
  visibilityOf,
} from './kinds';
export {
  ENROLLED_LIST_KINDS,
  enrolledListFilters,
  learnerListMeta,
  learnerMaterialScope,
  learnerReleaseLabel,
  learnerRowsForClass,
  opaqueMaterialRow,
  personalListFilters,
  publicMaterialRow,
} from './learner-rows';
export {
  collectLearnerAssignmentPages,
  collectLearnerMaterialPages,
  collectProgramPages,
} from './pages';
export {
  buildCreateData,
  filterRows,
  newId,
  sourceIdOf,
  staffNoteOf,
  storagePath,
} from './record';
