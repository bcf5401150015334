import type { FamilyLink, Person, User } from '../../records';
import type { Choice, OnError, Page, Paging, Retryable, Row, Unsubscribe, Written } from './shapes';

/** One side of a link: `u:` and a uid, or `p:` and the id of a people record. */
export type FamilyKey = string;

export type FamilyLinkFilters = Readonly<{ status?: Choice<FamilyLink['status']> }>;
export type FamilyPairInput = Retryable & Readonly<{ parentKey: FamilyKey; studentKey: FamilyKey }>;

/** `already`: the link stood like this before, and nothing was written. */
export type FamilyLinkAnswer = Written & Partial<FamilyLink> & Readonly<{ already?: boolean }>;

export interface FamilyOperations {
  /** Offline only the active ones; in the cloud those of every status, and for an administrator everybody's. */
  myFamilyLinks(): Promise<Row<FamilyLink>[]>;
  /**
   * The cloud leaves out the links of an account with a person who has none, since the account stands only in the link's
   * id. They come with `contactsOf`: for `ph` those of the named parents, for `hv` those of every learner's account.
   */
  linksFor(
    ids: readonly (User['uid'] | Person['id'])[],
    contactsOf?: 'ph' | 'hv',
  ): Promise<Row<FamilyLink>[]>;
  listFamilyLinksPage(filters?: FamilyLinkFilters & Paging): Promise<Page<Row<FamilyLink>>>;
  countFamilyLinks(filters?: FamilyLinkFilters): Promise<number | null>;
  /** Sets `selectedStudentUid` on the signed user. The cloud does not tell the listeners. */
  selectChild(studentUid: User['uid']): Promise<void>;
  watchMyFamilyLinks(onRows: (rows: Row<FamilyLink>[]) => void, onError?: OnError): Unsubscribe;

  /** Only the cloud heeds the `opId` of these three. */
  familyLinkPropose(parentKey: FamilyKey, studentKey: FamilyKey, opId?: string): Promise<FamilyLinkAnswer>;
  familyLinkApprove(parentKey: FamilyKey, studentKey: FamilyKey, opId?: string): Promise<FamilyLinkAnswer>;
  familyLinkRevoke(linkId: FamilyLink['id'], opId?: string): Promise<FamilyLinkAnswer>;
  /** Only in the cloud. */
  familyLinkCreate(parentKey: FamilyKey, studentKey: FamilyKey): Promise<FamilyLinkAnswer>;

  /** Only in the cloud, as are the next three: they link two accounts without a proposal. */
  createFamilyLink(parentUid: User['uid'], studentUid: User['uid']): Promise<void>;
  revokeFamilyLink(parentUid: User['uid'], studentUid: User['uid']): Promise<void>;
  restoreFamilyLink(parentUid: User['uid'], studentUid: User['uid']): Promise<void>;
  updateFamilyLinkStatus(linkId: FamilyLink['id'], status: 'active' | 'ended'): Promise<void>;
}
