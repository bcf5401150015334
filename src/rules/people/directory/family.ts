import { groupedBy } from '../../../common/lists';
import { filled, type Loose, type Rows } from '../../../common/record';
import { text } from '../../../common/text';
import type { FamilyLink, Person, User } from '../../../records';
import { type Account, accountsByUid, type PersonRow, personRow, sortedByName } from './people';

type AnyLink = Loose<FamilyLink>;
type Uid = User['uid'] | null | undefined;

interface ChildRow {
  readonly uid: User['uid'];
  readonly name: string;
  readonly code: string;
  /** Whether the account is at hand. */
  readonly known: boolean;
}

interface ParentOfRow {
  readonly uid: User['uid'];
  readonly name: string;
  readonly email: string;
  readonly known: boolean;
}

export interface ParentChildren {
  readonly children: readonly ChildRow[];
  readonly childCount: number;
  readonly pendingCount: number;
}

type ParentRow = PersonRow & ParentChildren;

const joinsAccounts = (link: AnyLink) => Boolean(text(link.parentUid) && text(link.studentUid));

export function linkIsCurrent(link: AnyLink | null | undefined): boolean {
  return link?.status === 'active' && joinsAccounts(link);
}

/** A revoked link is never called pending, by whichever word it was revoked. */
export function pendingLinks<T extends AnyLink>(links: Rows<T>): T[] {
  const decided = ['active', 'ended', 'revoked'];
  return filled(links).filter((link) => joinsAccounts(link) && !decided.includes(text(link.status)));
}

export function endedLinks<T extends AnyLink>(links: Rows<T>): T[] {
  return filled(links).filter((link) => link.status === 'ended');
}

/** The people at the other end of the current links of one person, each once. */
function linked<T extends { readonly name: string }>(
  links: Rows<AnyLink>,
  end: 'parentUid' | 'studentUid',
  uid: string,
  rowOf: (uid: User['uid']) => T,
): T[] {
  if (!uid) return [];
  const otherEnd = end === 'parentUid' ? 'studentUid' : 'parentUid';
  const own = filled(links).filter((link) => text(link[end]) === uid && linkIsCurrent(link));
  return sortedByName([...new Set(own.map((link) => text(link[otherEnd])))].map(rowOf));
}

const nameOf = (account: Account | undefined) => text(account?.name) || text(account?.email);

export function childrenOf(links: Rows<AnyLink>, accounts: Rows<Account>, parentUid: Uid): ChildRow[] {
  return childrenAmong(links, accountsByUid(accounts), text(parentUid));
}

function childrenAmong(
  links: Rows<AnyLink>,
  accounts: ReadonlyMap<string, Account>,
  parentUid: string,
): ChildRow[] {
  return linked(links, 'parentUid', parentUid, (uid) => {
    const account = accounts.get(uid);
    return { uid, name: nameOf(account), code: text(account?.studentCode), known: account !== undefined };
  });
}

export function parentsOf(links: Rows<AnyLink>, accounts: Rows<Account>, studentUid: Uid): ParentOfRow[] {
  const known = accountsByUid(accounts);
  return linked(links, 'studentUid', text(studentUid), (uid) => {
    const account = known.get(uid);
    return { uid, name: nameOf(account), email: text(account?.email), known: account !== undefined };
  });
}

/** Gives the children of one parent after another. */
export function childFinder(
  links: Rows<AnyLink>,
  accounts: Rows<Account>,
): (parentId: User['uid'] | Person['id']) => ParentChildren {
  const known = accountsByUid(accounts);
  const byParent = groupedBy(filled(links), ({ parentUid }) => text(parentUid));
  return (parentId) => {
    const own = byParent.get(parentId);
    const children = childrenAmong(own, known, parentId);
    return { children, childCount: children.length, pendingCount: pendingLinks(own).length };
  };
}

export function parentRows(accounts: Rows<Account>, links: Rows<AnyLink>): ParentRow[] {
  const childrenOfParent = childFinder(links, accounts);
  const parents = filled(accounts).filter(({ role }) => role === 'ph');
  return sortedByName(
    parents.map((account) => {
      const person = personRow(account);
      return { ...person, ...childrenOfParent(person.uid) };
    }),
  );
}
