export { levelOfProgram as LEVEL_OF, programOfLevel as programIdOfLevel } from '../common/levels';
export { isStaffKind } from '../common/material-kinds';
export {
  courseGoalText,
  courseGuide,
  courseGuideForClass,
  pickRows,
  pickRowsForClass,
  rowsForLevel,
  rowsForProgram,
  uiRow,
} from './curriculum/catalog';
export { guessKind, looksExcelSerial, recoverDisplay, sessionKind } from './curriculum/cells';
export { paginate, preview, stripUrls } from './curriculum/display';
export { availabilityLabel, kindLabel, waitLabel } from './curriculum/labels';
export { catalogCount, catalogSessionMax, sessionItemLabel, sessionSpan } from './curriculum/numbers';
export { explicitSessions } from './curriculum/record-sessions';
export {
  mapFor,
  materialIdOf,
  programMapStats,
  programWaitSample,
  sessionMapRow,
  staffWaitForSession,
} from './curriculum/session-map';
export { learnerMaterials, mergeCatalogAndLms } from './curriculum/session-materials';
