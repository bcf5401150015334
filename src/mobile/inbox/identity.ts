import { text } from '../../common/text';
import type { SignedUser } from '../../provider/contract';
import { inboxScope } from '../../provider/shared-demo/protocol';

export const signedUser = (): SignedUser | null => globalThis.OEAuth?.state.user ?? null;

/** Whose inbox is meant now; empty when nobody is signed in. */
export function identityKey(): string {
  const user = signedUser();
  return user ? JSON.stringify([user.uid, user.role, inboxScope(user)]) : '';
}

export const isSignedIn = (): boolean => signedUser() !== null && !globalThis.QuiloSharedDemo?.expired;

export function isOwnInbox({ uid, scope }: { readonly uid?: unknown; readonly scope?: unknown }): boolean {
  const user = signedUser();
  return user !== null && uid === user.uid && scope === inboxScope(user);
}

export function lacksChild(): boolean {
  const user = signedUser();
  return user?.role === 'ph' && !user.selectedStudentUid;
}

/** What a parent's requests say beside their own matter. */
export function childInView(): Record<string, string> {
  const user = signedUser();
  return user?.role === 'ph' ? { selectedStudentUid: text(user.selectedStudentUid) } : {};
}
