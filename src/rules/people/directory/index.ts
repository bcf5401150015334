/**
 * The rows behind the administrators' lists of staff, learners, parents and classes. Who attends a class is read
 * from enrolments only, who belongs to whom from family links only, who teaches from class records only.
 */
export { fold as noMark } from '../../../common/text';
export { classDetail, classListRows, filterClasses } from './classes';
export { directoryRows } from './directory';
export {
  childrenOf,
  endedLinks,
  linkIsCurrent,
  parentRows,
  parentsOf,
  pendingLinks,
} from './family';
export { classCodesLabel, classesOfStudent, enrollIsCurrent, studentRows } from './learners';
export { activeLabel, activeState, tenHienThi } from './people';
export {
  classesOfStaff,
  endedClassesOfStaff,
  staffClassMismatch,
  staffRows,
  staffStopImpact,
  staffTermState,
  upcomingClassesOfStaff,
} from './staff';
export {
  classOptions,
  filterDirectory,
  filterStaff,
  filterStudents,
  PAGE_SIZES as pageSizes,
  paginate,
  roleOptions,
  search,
  sortRows,
} from './table';
