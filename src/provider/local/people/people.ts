import { fields, list, type Unread } from '../../../common/record';
import { collation, fold, text, trimmed } from '../../../common/text';
import type { DataOperations, ShortUser } from '../../contract';
import { knownRoles } from '../../roles';
import type { StoredRow } from '../core/collections';
import type { Core } from '../core/core';
import { refusal } from '../core/failure';
import { page } from '../core/paging';

/** Account records and the people without an account. */
export function peopleReads(core: Core) {
  const { rights } = core;

  const people = (filters: unknown) => core.scope('people', fields(filters));

  const directoryPage = (filters: unknown, search: boolean) => {
    const found = rights.identityAdmin() ? directory(core, fields(filters), search) : [];
    const { rows, ...rest } = page(found, filters);
    return { ...rest, rows: rows.flatMap((uid) => core.doc('users', uid) ?? []), search };
  };

  return {
    async userOf(uid) {
      const id = trimmed(uid);
      if (!rights.identityIds([id]).length || !rights.identityAllowed(id)) {
        throw refusal('Không có quyền hồ sơ tài khoản demo.');
      }
      return core.doc('users', id);
    },
    async usersByIds(uids) {
      return rights
        .identityIds(uids)
        .filter((uid) => rights.identityAllowed(uid))
        .flatMap((uid) => core.doc('users', uid) ?? [])
        .map(shortUser);
    },
    listUsersPage: async (filters) => directoryPage(filters, false),
    searchUsersPage: async (filters) => directoryPage(filters, true),
    async countUsers(filters) {
      return rights.identityAdmin() ? directory(core, fields(filters), false).length : null;
    },
    async staffDirectory(filters) {
      return directoryPage({ ...filters, role: fields(filters).role || 'gv' }, false);
    },
    async getStaffProfile(uid) {
      if (!rights.identityAllowed(uid)) return null;
      return core.doc('staffProfiles', text(uid)) ?? core.doc('users', text(uid));
    },

    listPeople: async () => core.rows('people'),
    listPeoplePage: async (filters) => page(people(filters), filters),
    async searchPeoplePage(filters) {
      return core.call('listPeoplePage', filters);
    },
    async countPeople(kind) {
      return core.store.entries('people').filter(([, row]) => !kind || row.kind === kind).length;
    },
  } satisfies Partial<DataOperations>;
}

/** The uids of the accounts that pass the filters, by name. */
function directory(core: Core, filters: Unread, search: boolean): string[] {
  const { role, active, q } = filters;
  const roles = list(filters.roles);
  const wanted = search ? fold(q) : '';
  return core.store
    .entries('users')
    .filter(
      ([uid, row]) =>
        (!role || row.role === role) &&
        (!roles.length || roles.includes(row.role)) &&
        (typeof active !== 'boolean' || row.active === active) &&
        (!wanted || fold(row.name).includes(wanted) || fold(row.email) === wanted || uid === trimmed(q)),
    )
    .sort(([, a], [, b]) => byName(text(a.name), text(b.name)))
    .map(([uid]) => uid);
}

const byName = collation();

function shortUser({ id, name, email, role, active, classes }: StoredRow<'users'>): ShortUser {
  return {
    id,
    uid: id,
    name: text(name),
    email: text(email),
    role: knownRoles.find((known) => known === role) ?? '',
    active: active !== false,
    classes: list(classes).map(text),
  };
}
