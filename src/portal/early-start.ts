/**
 * Has the website's home page drawn before the module scripts and the provider are even fetched, where they cannot change
 * what it says. Whoever is signed in, has edited the website on this device or asks for another page waits for them: the
 * early page would be the wrong one, and would only hold up the right one.
 *
 * `index.html` names the place at which each of the steps runs while the document is read.
 */
import { isKnownDevice } from '../provider/device-keys';

export function fetchScriptsUnlessVisitor(): void {
  if (!isPlainVisit()) fetchScripts();
}

export function drawForVisitor(): void {
  const isStaffAddress = globalThis.OESiteHost?.kind(location.hostname) === 'staff';
  if (isPlainVisit() && !isStaffAddress) document.dispatchEvent(new Event('x-dc-ready'));
}

export function compileAreasUnlessVisitor(): void {
  if (!isPlainVisit()) document.dispatchEvent(new CustomEvent('x-dc-needs', { detail: './areas.js' }));
}

export function fetchScripts(): void {
  const waiting = document.getElementById('quilo-scripts');
  if (!waiting) return;
  waiting.remove();
  // Only written tags are deferred scripts like any other: they keep their order, and `DOMContentLoaded` waits for them.
  document.write(waiting.innerHTML);
}

function isPlainVisit(): boolean {
  if (location.hash) return false;
  try {
    return !isKnownDevice(Object.keys(localStorage));
  } catch {
    // A browser that forbids storage remembers nobody.
    return true;
  }
}
