/** The centre's records of people, with or without an account: what a valid one is, and which may be duplicates. */

import { NAME_MAX, normalizePhone, personFields } from '../../common/centre/person-fields';
import { isStaffRole } from '../../common/centre/staff-role';
import { fields, filled, type Loose, type Rows, type Unread } from '../../common/record';
import { fold, text } from '../../common/text';
import type { FamilyLink, Person, User } from '../../records';

export { fold as noMark } from '../../common/text';
export { NAME_MAX, normalizePhone };

export const KINDS: readonly Person['kind'][] = ['staff', 'hv', 'ph'];

/**
 * An empty result means that the role fits no kind; proposeFromUsers then takes 'hv'.
 */
export function kindOfRole(role: unknown): Person['kind'] | '' {
  if (isStaffRole(role)) return 'staff';
  return role === 'hv' || role === 'ph' ? role : '';
}

/**
 * ok holds exactly when reasons is empty. The order of reasons matters, as insist uses the first
 * one as its error message.
 */
interface Check {
  readonly ok: boolean;
  readonly reasons: readonly string[];
}

const check = (reasons: readonly string[]): Check => ({ ok: reasons.length === 0, reasons });

export function validateCreate(payload: unknown): Check {
  // The name is taken out and checked directly because faultsOf skips absent fields, and a new
  // record must have one. Leaving it in typed as well would report its faults twice.
  const { kind, name, authUid, email, ...typed } = fields(payload);
  return check([
    ...personFields.name.faults(name),
    ...(kind === 'hv' || kind === 'ph' ? [] : ['Chỉ tạo hồ sơ học viên hoặc phụ huynh']),
    ...faultsOf(typed),
    ...(authUid ? ['Hồ sơ mới chưa gắn tài khoản — để trống authUid'] : []),
    ...(email ? ['Không yêu cầu email khi tạo hồ sơ — bỏ trường email'] : []),
  ]);
}

/**
 * Unlike creation, a change may leave out the name, but a field outside personFields, such as
 * kind, is refused. An empty patch passes.
 */
export function validateUpdate(patch: unknown): Check {
  const { archived, ...typed } = fields(patch);
  return check([
    ...Object.keys(typed)
      .filter((field) => !Object.hasOwn(personFields, field))
      .map((field) => `Không được sửa trường "${field}"`),
    ...faultsOf(typed),
    ...(archived === undefined || typeof archived === 'boolean' ? [] : ['Lưu trữ phải là true hoặc false']),
  ]);
}

/**
 * Undefined means not given and is skipped, while null goes to the field's own check, so { name:
 * null } is a fault.
 */
function faultsOf(typed: Unread): string[] {
  return Object.entries(personFields).flatMap(([field, { faults }]) =>
    typed[field] === undefined ? [] : faults(typed[field]),
  );
}

/**
 * One typed field may store several: ' Đỗ Ước ' as a name gives both name 'Đỗ Ước' and nameNoMark
 * 'do uoc'.
 */
function storedOf(typed: Unread): Partial<Person> {
  const record: Partial<Person> = {};
  for (const [field, { stored }] of Object.entries(personFields))
    if (typed[field] !== undefined) Object.assign(record, stored(typed[field]));
  return record;
}

/** Throws the first fault, with the whole check as the error's `peopleGuard`. */
function insist(result: Check): void {
  if (!result.ok) throw Object.assign(new Error(result.reasons[0]), { peopleGuard: result });
}

const blank = { name: '', nameNoMark: '', phone: '', authUid: '', archived: false };

export function buildCreateData(
  payload: Loose<Person> & { readonly kind: Person['kind'] },
  byUid?: User['uid'],
): Omit<Person, 'id'> {
  insist(validateCreate(payload));
  // Later spreads win, so blank supplies just what the payload leaves out. Other payload fields
  // are not copied, as storedOf reads through personFields.
  return { kind: payload.kind, ...blank, ...storedOf(payload), byUid: byUid ?? '' };
}

export function buildUpdateData(patch: Loose<Person>, byUid?: User['uid']): Partial<Person> {
  insist(validateUpdate(patch));
  const { archived, ...typed } = fields(patch);
  // No defaults from blank here: a change of phone must not reset the name or the archived flag.
  return {
    byUid: byUid ?? '',
    ...storedOf(typed),
    ...(archived !== undefined && { archived: archived === true }),
  };
}

export function archivePatch(): Pick<Person, 'archived'> {
  return { archived: true };
}

export function restorePatch(): Pick<Person, 'archived'> {
  return { archived: false };
}

/** People or accounts that a new record might repeat: the same name and, when a phone is given, the same phone. */
export function findDuplicates<P extends Loose<Pick<Person, 'name' | 'phone' | 'archived'>>>(
  people: Rows<P>,
  payload: unknown,
): P[] {
  const name = fold(fields(payload).name);
  const phone = normalizePhone(fields(payload).phone);
  // Without this, a payload with no name could match records that have no name either.
  if (!name) return [];
  // When a phone is given, a namesake without one is no match. Both sides are normalized, so '090
  // 123 4567' equals '090-123-4567'.
  return filled(people).filter(
    (person) =>
      !person.archived && fold(person.name) === name && (!phone || normalizePhone(person.phone) === phone),
  );
}

type Proposal = Pick<Person, 'id' | 'kind' | 'name' | 'phone' | 'authUid' | 'archived'>;

/** People records for accounts that have none yet. */
export function proposeFromUsers(accounts: Rows<Loose<User>>): Proposal[] {
  // Existing records are not consulted here; sameAuthMap tells which proposals to skip. The id
  // derives from the uid, so a repeated run proposes the same ids.
  return filled(accounts)
    .filter(({ uid }) => uid)
    .map(({ uid, role, name, phone }) => ({
      id: `p_${text(uid)}`,
      kind: kindOfRole(role) || 'hv',
      name: text(name),
      phone: text(phone),
      authUid: text(uid),
      archived: false,
    }));
}

export function sameAuthMap(
  proposals: Rows<Pick<Proposal, 'id' | 'authUid'>>,
  existing: Rows<Loose<Person>>,
): { readonly id: Person['id']; readonly authUid: User['uid']; readonly action: 'skip' | 'create' }[] {
  // Archived records count as well, so an account whose record was archived is not given a second
  // one.
  const linked = new Set(filled(existing).map(({ authUid }) => text(authUid)));
  return filled(proposals).map(({ id, authUid }) => ({
    id,
    authUid,
    action: linked.has(authUid) ? 'skip' : 'create',
  }));
}

export function linkStatusPatch(status: unknown): Pick<FamilyLink, 'status'> {
  // Anything but the exact text 'active', a missing status included, becomes 'ended'.
  return { status: status === 'active' ? 'active' : 'ended' };
}

/** Fit to be part of an operation id. */
export function sanitizeRequestId(raw: unknown): string {
  // Characters are dropped before the cut, so the 64 count just the kept ones. The result may be
  // empty.
  return text(raw)
    .replace(/[^A-Za-z0-9_-]/g, '')
    .slice(0, 64);
}

/** An account opens records, so only the centre's server may tie one to a person. */
export function refuseLinkAuth(): { readonly ok: false; readonly reason: string } {
  return {
    ok: false,
    reason: 'Ghép hồ sơ với tài khoản chưa mở. Không gắn authUid từ trình duyệt.',
  };
}
