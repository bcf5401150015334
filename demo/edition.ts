/** The build defines `EDITION` for the rules. The demo imports them unbuilt, so it sets the portal's value itself. */
Reflect.set(globalThis, 'EDITION', 'portal');
