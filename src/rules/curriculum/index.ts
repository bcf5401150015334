/** What each session of a programme teaches: its number, its texts and the materials that belong to it. */
export { levelOfProgram as LEVEL_OF, programOfLevel as programIdOfLevel } from '../../common/centre/levels';
export { isStaffKind } from '../../common/centre/material-kinds';
export {
  courseGoalText,
  courseGuide,
  courseGuideForClass,
  pickRows,
  pickRowsForClass,
  rowsForLevel,
  rowsForProgram,
  uiRow,
} from './catalog';
export { guessKind, looksExcelSerial, recoverDisplay, sessionKind } from './cells';
export { paginate, preview, stripUrls } from './display';
export { availabilityLabel, kindLabel, waitLabel } from './labels';
export { catalogCount, catalogSessionMax, sessionItemLabel, sessionSpan } from './numbers';
export { explicitSessions } from './record-sessions';
export {
  mapFor,
  materialIdOf,
  programMapStats,
  programWaitSample,
  sessionMapRow,
  staffWaitForSession,
} from './session-map';
export { learnerMaterials, mergeCatalogAndLms } from './session-materials';
