/**
 * Campuses, rooms and staff profiles. The curriculum cache adds its own members to this global later, among them
 * `status` beside `STATUS`.
 */
export { hhmm } from '../../common/clock';
export { codeKey, placeLabel, roomKey, roomRelation, textKey } from './keys';
export { ACTIONS, opFingerprint } from './operations';
export { cleanStatus, STATUS, validateCampus, validateRoom } from './places';
export { availabilityOf, availLabel, toMin, validateStaff, weekday } from './staff-profiles';
