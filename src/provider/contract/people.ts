/** People records: learners, parents and staff, whether or not they can sign in. */
import type { PersonField } from '../../common/centre/person-fields';
import type { Person } from '../../records';
import type { Choice, DirectoryPage, Paging, Retryable, Row, Written } from './shapes';

/** The cloud does not filter by `kind`. */
export type PeopleFilters = Readonly<{ kind?: Choice<Person['kind']> }>;

type NewPerson = Pick<Person, 'kind' | 'name'> & Partial<Pick<Person, PersonField>>;
/** `requestId` lets a retry find the record that it made. */
export type NewPersonInput = NewPerson & Readonly<{ requestId?: string }>;

/** A field that is left out stays as it is. */
export type PersonPatch = Retryable & Partial<Pick<Person, PersonField | 'archived'>>;

export type PersonUpsertInput =
  | (Retryable & NewPerson & Readonly<{ peopleId?: undefined }>)
  | (PersonPatch & Readonly<{ peopleId: Person['id'] }>);
export type PersonAnswer = Written & Partial<Person> & Readonly<{ peopleId: Person['id']; mode?: string }>;

export interface PeopleOperations {
  /** In the cloud only the first 50. */
  listPeople(): Promise<Row<Person>[]>;
  listPeoplePage(filters?: PeopleFilters & Paging): Promise<DirectoryPage<Row<Person>>>;
  /** In the cloud, a match of code or id comes again on every page. */
  searchPeoplePage(
    filters?: PeopleFilters & Paging & { readonly q?: string },
  ): Promise<DirectoryPage<Row<Person>>>;
  countPeople(kind?: Choice<Person['kind']>): Promise<number | null>;
  /** The cloud answers the `id` alone. */
  createPerson(input: NewPersonInput): Promise<Row<Person> & Written>;
  updatePerson(peopleId: Person['id'], patch: PersonPatch): Promise<Written & Partial<Person>>;
  peopleUpsert(input: PersonUpsertInput): Promise<PersonAnswer>;
  /** Always refused: no page joins a person to a sign-in account. */
  peopleLinkAuth(...ignored: unknown[]): Promise<never>;
}
