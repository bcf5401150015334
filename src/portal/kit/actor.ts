import type { Portal } from '../portal';

/** Differs after every change of who is signed in, also when the same user signs out and in again. */
export function actorOf(page: Portal): string {
  return `${page._actorReq}:${page.signedUser()?.uid ?? ''}`;
}

/**
 * Something that a screen keeps beside the page's state for as long as the same user is signed in. The next user gets a
 * new one, so nothing has to be cleared; `isTheirs` tells the old one that its time is over.
 */
export function perActor<Kept>(
  create: (page: Portal, isTheirs: () => boolean) => Kept,
): (page: Portal) => Kept {
  const kept = new WeakMap<Portal, { readonly actor: string; readonly value: Kept }>();
  return (page) => {
    const actor = actorOf(page);
    const known = kept.get(page);
    if (known?.actor === actor) return known.value;
    const value: Kept = create(page, () => actorOf(page) === actor && kept.get(page)?.value === value);
    kept.set(page, { actor, value });
    return value;
  };
}
