import type { Row, UserRow } from '../../provider/contract';
import type { ClassRecord, FamilyLink, Session, User } from '../../records';

/** A parent's link with the child's name, as far as it is known. */
export type NamedLink = Row<FamilyLink> & { readonly childName?: string };

/** Null means not loaded, an empty list that there are none. */
export type Loaded<T> = readonly Row<T>[] | null;

/** Whose classes and which child the user may see. The frame loads and watches these; every area reads them. */
interface State {
  /** Empty for an administrator, whose screens ask for the classes that they show. So is `fbLinks`. */
  readonly fbClasses: Loaded<ClassRecord>;
  readonly fbLinks: readonly NamedLink[] | null;
  /** The child that a parent looks at. */
  readonly phChild: User['uid'];
  readonly phChildUser: UserRow | null;
  readonly phSchedRows: Loaded<Session>;
  readonly fbProgress: Readonly<Record<string, unknown>> | null;
}

export const state: State = {
  fbClasses: null,
  fbLinks: null,
  phChild: '',
  phChildUser: null,
  phSchedRows: null,
  fbProgress: null,
};

export const actorChanged = (): State => state;
