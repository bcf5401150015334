/*
 * Turns accounts, people records and classes into picker choices of one shape. Accounts are
 * filtered and labelled first; people records then add those whom no listed account stands for, so
 * that one person is not offered twice. Accounts that read the same are marked once their list is
 * complete, because a clash shows only then. Prefixes on ids keep accounts and people records
 * apart in mixed lists.
 */
import { filled, type Loose, list, type Rows } from '../../common/record';
import { text, trimmed } from '../../common/text';
import type { ClassRecord, Person, Role, User } from '../../records';
import {
  type Account,
  classLabel,
  disambiguateLabels,
  type Item,
  NAMELESS,
  personLabel,
  studentCode,
} from './labels';
import { pageOf } from './search';

/** Accounts that may be chosen. One without `active: true` has never been opened and is left out. */
function activeAccounts(accounts: Rows<Account>, roles?: readonly unknown[]): readonly Account[] {
  return filled(accounts).filter(
    ({ uid, role, active }) => uid && active === true && (!roles || roles.includes(role)),
  );
}

function accountItem(account: Account): Item {
  return {
    id: text(account.uid),
    label: personLabel(account),
    name: text(account.name),
    email: text(account.email),
    code: studentCode(account),
  };
}

export function fromUsers(accounts: Rows<Account>, role?: Role | ''): Item[] {
  // An empty role means no filter by role, not a search for accounts without one.
  return disambiguateLabels(activeAccounts(accounts, role ? [role] : undefined).map(accountItem));
}

/** People records that no listed account already stands for. */
function unlisted(people: Rows<Loose<Person>>, kind: unknown, uids: readonly User['uid'][]) {
  // A record whose account is inactive or has another role is kept, since uids holds just the
  // accounts on offer.
  return filled(people)
    .filter((person) => person.id && person.kind === kind && !person.archived)
    .filter(({ authUid }) => !uids.includes(text(authUid)))
    .map(({ id, name, phone }) => ({ id: text(id), name: text(name), phone: text(phone) }));
}

export function fromEnrollSubjects(accounts: Rows<Account>, people: Rows<Loose<Person>>): Item[] {
  const learners = fromUsers(accounts, 'hv');
  const uids = learners.map(({ id }) => id);
  // The id in each label sets namesakes apart, so these need no disambiguateLabels.
  const others = unlisted(people, 'hv', uids).map(({ id, name }) => ({
    id: `person:${id}`,
    label: `${name || NAMELESS} · ${id}`,
    name,
    email: '',
    code: id,
  }));
  return [...learners, ...others];
}

/** Says of each who has an account: only a link between two accounts lets a parent see anything. */
export function fromFamilySubjects(
  accounts: Rows<Account>,
  people: Rows<Loose<Person>>,
  kind: 'hv' | 'ph' = 'hv',
): Item[] {
  const listed = activeAccounts(accounts, [kind]).map(accountItem);
  const withAccount = listed.map((item) => ({
    ...item,
    id: `u:${item.id}`,
    label: `${item.label} · có tài khoản`,
    code: item.code || item.id,
  }));
  // Taken from listed, not from withAccount: with the 'u:' prefix no uid would equal an authUid,
  // and people would appear twice.
  const uids = listed.map(({ id }) => id);
  const withoutAccount = unlisted(people, kind, uids).map(({ id, name, phone }) => ({
    id: `p:${id}`,
    label: `${name || NAMELESS} · ${phone || `mã ${id}`} · chưa có tài khoản`,
    name,
    email: '',
    code: phone ? `${phone} ${id}` : id,
  }));
  return disambiguateLabels([...withAccount, ...withoutAccount]);
}

export function fromClasses(classes: Rows<Loose<ClassRecord> & { readonly id?: unknown }>): Item[] {
  return filled(classes)
    .map((record) => {
      // A record without a code goes by its id; one with neither is filtered out below.
      const code = text(record.code) || text(record.id);
      const name = text(record.programName) || text(record.programId);
      return { id: code, label: classLabel(record), name, email: '', code };
    })
    .filter(({ id }) => id);
}

/** The options of a teacher select. The current choice never drops out, whatever is searched for. */
export function staffOptions(
  accounts: Rows<Account>,
  options: {
    readonly roles?: readonly Role[];
    readonly extraIds?: unknown;
    readonly cur?: unknown;
    readonly q?: unknown;
    readonly nameOf?: (uid: User['uid']) => unknown;
  } = {},
): Item[] {
  const current = text(options.cur);
  const items = new Map<User['uid'], Item>();
  for (const account of activeAccounts(accounts, options.roles ?? ['gv', 'admin'])) {
    const item = { ...accountItem(account), code: '' };
    // With a repeated uid the first account wins.
    if (!items.has(item.id)) items.set(item.id, item);
  }
  // Accounts take precedence; nameOf is asked just for ids that no account covers.
  for (const id of [...list(options.extraIds).map(text), current]) {
    if (!id || items.has(id)) continue;
    const name = text(options.nameOf?.(id)) || 'Giáo viên';
    items.set(id, { id, label: name, name, email: '', code: '' });
  }
  // Marked before the search, so a namesake keeps its uid mark even when the other one is not
  // among the rows found.
  const all = disambiguateLabels([...items.values()]);
  // A search is cut to the 25 rows of pageOf, while a blank one keeps the whole list.
  const rows = trimmed(options.q) ? pageOf(all, options.q).rows : all;
  // An empty or already shown current choice adds nothing. Otherwise it goes in front, so a search
  // can give 26 rows.
  const chosen = rows.some(({ id }) => id === current) ? undefined : all.find(({ id }) => id === current);
  return chosen ? [chosen, ...rows] : rows;
}
