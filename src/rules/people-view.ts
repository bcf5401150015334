/**
 * The rows behind the administrators' lists of staff, learners, parents and classes. Who attends a class is read
 * from enrolments only, who belongs to whom from family links only, who teaches from class records only.
 */
export { fold as noMark } from '../common/text';
export { classDetail, classListRows, filterClasses } from './directory/classes';
export { directoryRows } from './directory/directory';
export {
  childrenOf,
  endedLinks,
  linkIsCurrent,
  parentRows,
  parentsOf,
  pendingLinks,
} from './directory/family';
export { classCodesLabel, classesOfStudent, enrollIsCurrent, studentRows } from './directory/learners';
export { activeLabel, activeState, tenHienThi } from './directory/people';
export {
  classesOfStaff,
  endedClassesOfStaff,
  staffClassMismatch,
  staffRows,
  staffStopImpact,
  staffTermState,
  upcomingClassesOfStaff,
} from './directory/staff';
export {
  classOptions,
  filterDirectory,
  filterStaff,
  filterStudents,
  pageSizes,
  paginate,
  roleOptions,
  search,
  sortRows,
} from './directory/table';
