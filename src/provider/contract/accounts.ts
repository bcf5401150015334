import type { Role, User } from '../../records';
import type {
  Choice,
  DirectoryPage,
  OfflineEcho,
  OnError,
  Paging,
  Retryable,
  Row,
  Unsubscribe,
  Written,
} from './shapes';

/** An account goes by its `uid`. Only the offline provider repeats it as `id`. */
export type UserRow = Partial<Row<User>> & Pick<User, 'uid'>;

/** What staff and families see of an account: enough to name it. */
export type ShortUser = Pick<User, 'uid' | 'name' | 'email' | 'active' | 'classes'> &
  Pick<UserRow, 'id'> &
  Readonly<{ role: Role | '' }>;

export type UserFilters = Readonly<{ role?: Choice<Role>; roles?: readonly Role[]; active?: boolean }>;

/** The cloud refuses `email`, which the phone's editor may change. */
export type UserPatch = Partial<Pick<User, 'name' | 'phone' | 'role' | 'active' | 'email'>>;

/** Gives a role to somebody who can already sign in; it makes no account. */
export type AssignRoleInput = Retryable &
  Readonly<{ email: string; name: string; role: Exclude<Role, 'admin'> }>;
export type AssignRoleAnswer = Written & Partial<Pick<User, 'uid' | 'role'>>;

export type AccountInput = Retryable & Pick<User, 'uid'>;

export interface AccountOperations {
  userOf(uid: User['uid']): Promise<UserRow | null>;
  /** Those that are missing, or that the caller may not see, are left out. */
  usersByIds(uids: readonly User['uid'][]): Promise<ShortUser[]>;
  listUsersPage(filters?: UserFilters & Paging): Promise<DirectoryPage<UserRow>>;
  /** By name, e-mail or uid. The cloud finds only the beginning of a name, accents and capitals as they are stored. */
  searchUsersPage(filters?: UserFilters & Paging & { readonly q?: string }): Promise<DirectoryPage<UserRow>>;
  countUsers(filters?: UserFilters): Promise<number | null>;
  setRole(uid: User['uid'], role: Role): Promise<OfflineEcho<User>>;
  adminUpdateUser(uid: User['uid'], patch: UserPatch): Promise<OfflineEcho<User>>;
  /** Only in the cloud. */
  adminAssignRole(input: AssignRoleInput): Promise<AssignRoleAnswer>;
  watchMyUser(onData: (user: UserRow) => void, onError?: OnError): Unsubscribe;
}
