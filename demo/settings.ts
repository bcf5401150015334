/** Every demo account signs in with it; the sign-in page shows it. */
export const password = 'Quilo-Demo-26!';

/** Raise it when records change their shape: devices then drop their copy of the older ones. */
export const schemaVersion = 2;

/** The timetable runs from so many weeks before the day of the build to so many after it. */
export const weeksBack = 8;
export const weeksAhead = 16;
