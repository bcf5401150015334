/** The timetable: what a valid session is, what it clashes with, what it releases and how a page draws it. */

export { conflictText, dayLockId, findConflicts, lockedByHistory } from './booking/conflicts';
export { opFingerprint } from './booking/fingerprint';
export { normalize } from './booking/form';
export { SERIES_MAX, seriesDates, seriesItems, seriesOpId, seriesPreview } from './booking/series';
export { decideSubstitute } from './booking/substitute';
export {
  addDays,
  dayLabel,
  dayShort,
  endOfMonth,
  startOfMonth,
  startOfWeek,
  validDate,
  weekday,
} from './dates';
export {
  attIdFor,
  contentNoFromRecords,
  isMakeup,
  l11Label,
  liveMakeupOf,
  logIdFor,
  makeupSuffix,
} from './makeup';
export { sortSessions } from './order';
export { contentReleased, materialReleased, nextUpcoming, releasedRows } from './release';
export { nowMinVn, overlaps, slotLabel, todayVn, toHhmm, toMin } from './time';
export {
  blockGeom,
  DAY_WINDOW,
  dayWindow,
  outsideCount,
  viewWindow,
  windowGeom,
  windowOffsetMin,
} from './view/block';
export { sessionFactRows, sessionViewLead, staffLabel } from './view/detail';
export { errorText } from './view/error-text';
export { dayClusters, layoutDayLanes } from './view/lanes';
export { daysBetween, navStepLabel, rangeLabel, rangeOf, shiftAnchor } from './view/ranges';
export { STATUS, statusColor, statusLabel } from './view/status';
export {
  classIdsKey,
  filterSessions,
  mapPublicSession,
  sessionClassesStale,
  sessionClassKey,
  sessionsAllowed,
  staffUidsOf,
} from './visibility';
