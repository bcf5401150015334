/** Every demo account signs in with it; the sign-in page shows it. */
export const password = 'Quilo-Demo-26!';

/** Raise it when records change their shape: devices then drop their copy of the older ones. */
export const schemaVersion = 2;
