/** The centre's records of people, with or without an account: what a valid one is, and which may be duplicates. */

import { isStaffRole } from '../../common/centre/staff-role';
import { fields, filled, type Loose, type Rows } from '../../common/record';
import { fold, text, trimmed } from '../../common/text';
import type { FamilyLink, Person, User } from '../../records';

export { fold as noMark } from '../../common/text';

export const KINDS: readonly Person['kind'][] = ['staff', 'hv', 'ph'];
export const NAME_MAX = 80;

export function kindOfRole(role: unknown): Person['kind'] | '' {
  if (isStaffRole(role)) return 'staff';
  return role === 'hv' || role === 'ph' ? role : '';
}

export function normalizePhone(raw: unknown): string {
  return text(raw).replace(/[\s.()-]/g, '');
}

interface Check {
  readonly ok: boolean;
  readonly reasons: readonly string[];
}

const check = (reasons: readonly string[]): Check => ({ ok: reasons.length === 0, reasons });

export function validateCreate(payload: unknown): Check {
  const { kind, name, phone, authUid, email } = fields(payload);
  return check([
    ...nameFaults(name),
    ...(kind === 'hv' || kind === 'ph' ? [] : ['Chỉ tạo hồ sơ học viên hoặc phụ huynh']),
    ...phoneFaults(phone),
    ...(authUid ? ['Hồ sơ mới chưa gắn tài khoản — để trống authUid'] : []),
    ...(email ? ['Không yêu cầu email khi tạo hồ sơ — bỏ trường email'] : []),
  ]);
}

const EDITABLE: readonly string[] = ['name', 'phone', 'archived'];

export function validateUpdate(patch: unknown): Check {
  const { name, phone, archived } = fields(patch);
  return check([
    ...Object.keys(fields(patch))
      .filter((field) => !EDITABLE.includes(field))
      .map((field) => `Không được sửa trường "${field}"`),
    ...(name === undefined ? [] : nameFaults(name)),
    ...(phone === undefined ? [] : phoneFaults(phone)),
    ...(archived === undefined || typeof archived === 'boolean' ? [] : ['Lưu trữ phải là true hoặc false']),
  ]);
}

function nameFaults(name: unknown): string[] {
  if (!trimmed(name)) return ['Thiếu họ tên'];
  return trimmed(name).length > NAME_MAX ? [`Họ tên dài quá ${NAME_MAX} ký tự`] : [];
}

function phoneFaults(phone: unknown): string[] {
  return /^(0[0-9]{9,10})?$/.test(normalizePhone(phone))
    ? []
    : ['Số điện thoại không hợp lệ (để trống hoặc 10–11 số, bắt đầu bằng 0)'];
}

/** Throws the first fault, with the whole check as the error's `peopleGuard`. */
function insist(result: Check): void {
  if (!result.ok) throw Object.assign(new Error(result.reasons[0]), { peopleGuard: result });
}

export function buildCreateData(
  payload: Loose<Person> & { readonly kind: Person['kind'] },
  byUid?: User['uid'],
): Omit<Person, 'id'> {
  insist(validateCreate(payload));
  return {
    kind: payload.kind,
    name: trimmed(payload.name),
    nameNoMark: fold(payload.name),
    phone: normalizePhone(payload.phone),
    authUid: '',
    archived: false,
    byUid: byUid ?? '',
  };
}

export function buildUpdateData(patch: Loose<Person>, byUid?: User['uid']): Partial<Person> {
  insist(validateUpdate(patch));
  const { name, phone, archived } = fields(patch);
  return {
    byUid: byUid ?? '',
    ...(name !== undefined && { name: trimmed(name), nameNoMark: fold(name) }),
    ...(phone !== undefined && { phone: normalizePhone(phone) }),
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
  if (!name) return [];
  return filled(people).filter(
    (person) =>
      !person.archived && fold(person.name) === name && (!phone || normalizePhone(person.phone) === phone),
  );
}

type Proposal = Pick<Person, 'id' | 'kind' | 'name' | 'phone' | 'authUid' | 'archived'>;

/** People records for accounts that have none yet. */
export function proposeFromUsers(accounts: Rows<Loose<User>>): Proposal[] {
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
  const linked = new Set(filled(existing).map(({ authUid }) => text(authUid)));
  return filled(proposals).map(({ id, authUid }) => ({
    id,
    authUid,
    action: linked.has(authUid) ? 'skip' : 'create',
  }));
}

export function linkStatusPatch(status: unknown): Pick<FamilyLink, 'status'> {
  return { status: status === 'active' ? 'active' : 'ended' };
}

/** Fit to be part of an operation id. */
export function sanitizeRequestId(raw: unknown): string {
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
