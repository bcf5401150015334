/** The rules ask for which edition they were built. Here nobody builds them: the demo uses them as the portal does. */
Reflect.set(globalThis, 'EDITION', 'portal');
