/** The timetable: what a valid session is, what it clashes with, what it releases and how a page draws it. */
export {
  blockGeom,
  DAY_WINDOW,
  dayWindow,
  outsideCount,
  viewWindow,
  windowGeom,
  windowOffsetMin,
} from './schedule/block';
export { conflictText, dayLockId, findConflicts, lockedByHistory } from './schedule/conflicts';
export {
  addDays,
  dayLabel,
  dayShort,
  endOfMonth,
  startOfMonth,
  startOfWeek,
  validDate,
  weekday,
} from './schedule/dates';
export { sessionFactRows, sessionViewLead, staffLabel } from './schedule/detail';
export { errorText } from './schedule/error-text';
export { opFingerprint } from './schedule/fingerprint';
export { normalize } from './schedule/form';
export { dayClusters, layoutDayLanes } from './schedule/lanes';
export {
  attIdFor,
  contentNoFromRecords,
  isMakeup,
  l11Label,
  liveMakeupOf,
  logIdFor,
  makeupSuffix,
} from './schedule/makeup';
export { sortSessions } from './schedule/order';
export { daysBetween, navStepLabel, rangeLabel, rangeOf, shiftAnchor } from './schedule/ranges';
export { contentReleased, materialReleased, nextUpcoming, releasedRows } from './schedule/release';
export { SERIES_MAX, seriesDates, seriesItems, seriesOpId, seriesPreview } from './schedule/series';
export { STATUS, statusColor, statusLabel } from './schedule/status';
export { decideSubstitute } from './schedule/substitute';
export { nowMinVn, overlaps, slotLabel, todayVn, toHhmm, toMin } from './schedule/time';
export {
  classIdsKey,
  filterSessions,
  mapPublicSession,
  sessionClassesStale,
  sessionClassKey,
  sessionsAllowed,
  staffUidsOf,
} from './schedule/visibility';
