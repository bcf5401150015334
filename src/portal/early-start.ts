/**
 * Has the website's home page drawn before the module scripts and the provider have run, where they cannot change what
 * it says. Whoever is signed in, has edited the website on this device or asks for another page waits for them: the
 * early page would be the wrong one, and would only hold up the right one.
 */
import { isKnownDevice } from '../provider/device-keys';

function isPlainVisit(): boolean {
  if (location.hash || globalThis.OESiteHost?.kind(location.hostname) === 'staff') return false;
  try {
    return !isKnownDevice(Object.keys(localStorage));
  } catch {
    // A browser that forbids storage remembers nobody.
    return true;
  }
}

if (isPlainVisit()) document.dispatchEvent(new Event('x-dc-ready'));
