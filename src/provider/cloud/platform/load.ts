/** The platform's client, as far as the provider uses it. */
export type Library = typeof import('./library/index');

let failures = 0;

/** One file, loaded once: of several, a page that is open while the site is updated could get some of each release. */
export async function loadLibrary(): Promise<Library> {
  const address = new URL('../vendor/firebase.js', document.baseURI);
  // A browser remembers that a module failed to load, and never asks that address again.
  if (failures) address.search = `try=${failures}`;
  try {
    return await import(/* @vite-ignore */ address.href);
  } catch (error) {
    failures += 1;
    throw error;
  }
}
