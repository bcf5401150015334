/** Which answers about a parent's children still count while their links are watched and their names looked up. */
import { generation, isCurrent, nextGeneration } from '../../common/generation';
import { entryOf, filled, type Loose, type Rows } from '../../common/record';
import { text } from '../../common/text';
import type { FamilyLink, User } from '../../records';

type Link = Loose<FamilyLink> & { readonly childName?: unknown };
type Named<L> = L & { readonly childName: string };
type Names = Record<User['uid'], string>;

export function bump(gen: unknown): number {
  return nextGeneration(gen);
}

export interface FamilyTicket {
  readonly uid: User['uid'];
  readonly gen: number;
}

export function snapshotTicket(uid: unknown, gen: unknown): FamilyTicket {
  return { uid: text(uid), gen: generation(gen) };
}

type Ticket = FamilyTicket | null | undefined;

export function isLive(ticket: Ticket, uid: unknown, gen: unknown): boolean {
  return isCurrent(ticket?.uid, ticket?.gen, uid, gen);
}

export function shouldCommit(ticket: Ticket, uid: unknown, gen: unknown, role: unknown): boolean {
  return role === 'ph' && isLive(ticket, uid, gen);
}

/** The links with the children's names as far as they are known; a child without one stays nameless. */
export function withCachedNames<L extends Link>(
  links: readonly L[] | null | undefined,
  names: Names | null | undefined,
): Named<L>[] {
  return (links ?? []).map(
    (link) => link && { ...link, childName: text(link.childName) || text(entryOf(names, link.studentUid)) },
  );
}

export function missingActive<L extends Link>(links: Rows<L>): L[] {
  return filled(links).filter(
    ({ status, studentUid, childName }) => status === 'active' && studentUid && !childName,
  );
}

/** Puts a name that was looked up into `names`; false when the answer came for an earlier watch. */
export function rememberName(
  ticket: Ticket,
  uid: unknown,
  gen: unknown,
  names: Names,
  studentUid: unknown,
  name: unknown,
): boolean {
  if (!isLive(ticket, uid, gen)) return false;
  if (text(studentUid) && text(name)) names[text(studentUid)] = text(name);
  return true;
}

/** Null drops the whole answer: older links must not come back with their names. */
export function finishNames<L extends Link>(
  ticket: Ticket,
  uid: unknown,
  gen: unknown,
  links: readonly L[] | null | undefined,
  names: Names | null | undefined,
): Named<L>[] | null {
  return isLive(ticket, uid, gen) ? withCachedNames(links, names) : null;
}
