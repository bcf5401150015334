/*
 * Builds the read operations for accounts, staff profiles and people without an account on top of
 * one core. The account directory filters and sorts uids first, cuts the page, and then loads
 * documents for the uids on that page. It opens to identity administrators, while reads of named
 * accounts ask the rights about the uid itself. People are found through the core's own scope and
 * share its paging.
 */
import { fields, list, type Unread } from '../../../common/record';
import { collation, fold, text, trimmed } from '../../../common/text';
import type { DataOperations, ShortUser } from '../../contract';
import { knownRoles } from '../../roles';
import type { StoredRow } from '../core/collections';
import type { Core } from '../core/core';
import { refusal } from '../core/failure';
import { foundOrNamed, page } from '../core/paging';

/** Account records and the people without an account. */
export function peopleReads(core: Core) {
  const { rights } = core;

  const people = (filters: Unread) => core.scope('people', filters);

  // Pages uids rather than records. A uid whose document does not come back is dropped from
  // `rows`, so a page can hold fewer rows than uids.
  const accountPage = (uids: readonly string[], filters: unknown, search: boolean) => {
    const { rows, ...rest } = page(uids, filters);
    return { ...rest, rows: rows.flatMap((uid) => core.doc('users', uid) ?? []), search };
  };

  // Whoever is no identity administrator gets an empty page, not an error.
  const directoryPage = (filters: unknown, search: boolean) =>
    accountPage(rights.identityAdmin() ? directoryUsers(core, fields(filters), search) : [], filters, search);

  return {
    async userOf(uid) {
      const id = trimmed(uid);
      // Both checks must pass: `identityIds` has to keep the trimmed uid and `identityAllowed` has
      // to grant it.
      if (!rights.identityIds([id]).length || !rights.identityAllowed(id)) {
        throw refusal('Không có quyền hồ sơ tài khoản demo.');
      }
      return core.doc('users', id);
    },
    // Uids that may not be read are left out silently, so the answer can be shorter than the
    // question and must not be matched to it by position.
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
      // Null says that the count is withheld, which differs from a count of 0.
      return rights.identityAdmin() ? directoryUsers(core, fields(filters), false).length : null;
    },
    async staffDirectory(filters) {
      const asked = fields(filters);
      // Passes on nothing but the role, "gv" when none is asked for. The text is left to
      // `isWantedStaff`, which also knows staff codes.
      const staff = rights.identityAdmin() ? directoryUsers(core, { role: asked.role || 'gv' }, false) : [];
      return accountPage(
        staff.filter((uid) => isWantedStaff(core, uid, asked)),
        filters,
        false,
      );
    },
    async getStaffProfile(uid) {
      if (!rights.identityAllowed(uid)) return null;
      // Falls back to the account record where there is no staff profile, so callers can receive
      // either shape.
      return core.doc('staffProfiles', text(uid)) ?? core.doc('users', text(uid));
    },

    listPeople: async () => core.rows('people'),
    listPeoplePage: async (filters) => page(foundOrNamed(people, filters), filters),
    async searchPeoplePage(filters) {
      return core.call('listPeoplePage', filters);
    },
    async countPeople(kind) {
      return core.store.entries('people').filter(([, row]) => !kind || row.kind === kind).length;
    },
  } satisfies Partial<DataOperations>;
}

/** The uids of the accounts that pass the filters, by name. */
function directoryUsers(core: Core, filters: Unread, search: boolean): string[] {
  const { role, active, q } = filters;
  const roles = list(filters.roles);
  // Outside a search `q` is ignored; an empty text switches the condition off.
  const wanted = search ? fold(q) : '';
  // `active` filters just when it is a boolean, so false is a real question and undefined is none.
  // Records without the field match neither true nor false.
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

/**
 * An empty `q` passes everyone, since each name includes the empty text. With `status` "active"
 * the account must have `active` exactly true; any other non-empty status asks for the rest.
 */
function isWantedStaff(core: Core, uid: string, { q, title, program, status }: Unread): boolean {
  const account = core.store.get('users', uid);
  const profile = core.store.get('staffProfiles', uid);
  const wanted = fold(q);
  return (
    (fold(account?.name).includes(wanted) ||
      [account?.email, profile?.staffCode].map(fold).includes(wanted)) &&
    (!fold(title) || fold(profile?.title) === fold(title)) &&
    (!program || list(profile?.programs).includes(program)) &&
    (!status || (account?.active === true) === (status === 'active'))
  );
}

/**
 * Cuts a record down to the short form. An unknown role becomes an empty text, and a missing
 * `active` counts as active.
 */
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
