export { attendRowsForChild, attendStatusLabel } from './parent/attendance';
export {
  activeLinks,
  canMutateWork,
  childChipStyle,
  childChips,
  childDataState,
  initialsOf,
  isPhPortal,
  linksState,
  pickChildUid,
  remoteChildAction,
  rowsForChild,
} from './parent/children';
export { classSide } from './parent/classes';
export { learnerMatsForChild, publishedGradesForChild, reportBundle, resultsBundle } from './parent/records';
export {
  dueLabel,
  dueRowStyle,
  dueStatusLabel,
  dueTone,
  dueWorkItems,
  isSubmitted,
  promptOpenKind,
} from './parent/work';
