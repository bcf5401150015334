/** The platform's client, as far as the provider uses it. The build serves each file of `library/` as a module. */
export interface Library {
  readonly app: typeof import('./library/app');
  readonly auth: typeof import('./library/auth');
  readonly firestore: typeof import('./library/firestore');
  readonly storage: typeof import('./library/storage');
  readonly functions: typeof import('./library/functions');
}

const failures = new Map<keyof Library, number>();

export async function loadModule<Name extends keyof Library>(name: Name): Promise<Library[Name]> {
  const address = new URL(`../vendor/firebase/${name}.js`, document.baseURI);
  const failed = failures.get(name) ?? 0;
  // A browser remembers that a module failed to load, and never asks that address again.
  if (failed) address.search = `try=${failed}`;
  try {
    return await import(/* @vite-ignore */ address.href);
  } catch (error) {
    failures.set(name, failed + 1);
    throw error;
  }
}
