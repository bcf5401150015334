/** The timetable: what a valid session is, what it clashes with, what it releases and how a page draws it. */
export {
  blockGeom,
  DAY_WINDOW,
  dayWindow,
  outsideCount,
  viewWindow,
  windowGeom,
  windowOffsetMin,
} from './block';
export { conflictText, dayLockId, findConflicts, lockedByHistory } from './conflicts';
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
export { sessionFactRows, sessionViewLead, staffLabel } from './detail';
export { errorText } from './error-text';
export { opFingerprint } from './fingerprint';
export { normalize } from './form';
export { dayClusters, layoutDayLanes } from './lanes';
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
export { daysBetween, navStepLabel, rangeLabel, rangeOf, shiftAnchor } from './ranges';
export { contentReleased, materialReleased, nextUpcoming, releasedRows } from './release';
export { SERIES_MAX, seriesDates, seriesItems, seriesOpId, seriesPreview } from './series';
export { STATUS, statusColor, statusLabel } from './status';
export { decideSubstitute } from './substitute';
export { nowMinVn, overlaps, slotLabel, todayVn, toHhmm, toMin } from './time';
export {
  classIdsKey,
  filterSessions,
  mapPublicSession,
  sessionClassesStale,
  sessionClassKey,
  sessionsAllowed,
  staffUidsOf,
} from './visibility';
