/** What a parent is shown: which child, and that child's classes, attendance, work and results. */
export { attendRowsForChild, attendStatusLabel } from './attendance';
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
} from './children';
export { classSide } from './classes';
export { learnerMatsForChild, publishedGradesForChild, reportBundle, resultsBundle } from './records';
export {
  dueLabel,
  dueRowStyle,
  dueStatusLabel,
  dueTone,
  dueWorkItems,
  isSubmitted,
  promptOpenKind,
} from './work';
