/** The one relation between parents and learners. Only an active link between two accounts lets a parent read. */
import { linkSides } from '../../common/centre/link-sides';
import type { Loose } from '../../common/record';
import { text } from '../../common/text';
import type { FamilyLink, User } from '../../records';

/**
 * auth needs an account on both sides; every other pair is contact.
 */
type LinkKind = 'auth' | 'contact';

/** `u`: a person with an account, `p`: one known only by a people record. */
export interface PersonKey {
  readonly kind: 'u' | 'p';
  /**
   * Trimmed and never empty when the key comes from parseKey.
   */
  readonly id: string;
}

type MaybeKey = PersonKey | null | undefined;

/** What is known of the person behind a key. */
export interface Profile {
  /**
   * A profile without this flag is treated like no profile at all.
   */
  readonly found?: boolean;
  /**
   * checkLink accepts ph on the parent's side and hv on the learner's, and nothing else.
   */
  readonly kind?: string;
  /**
   * Asked only of a person with a u key, where a missing flag counts as inactive.
   */
  readonly active?: boolean;
  readonly archived?: boolean;
  readonly name?: string;
}

/**
 * Check ok first: only the accepted case has the two keys, the kind and the id. Its reason is an
 * empty string, so reason can be read in both cases.
 */
export type LinkCheck =
  | {
      readonly ok: true;
      readonly reason: '';
      readonly parent: PersonKey;
      readonly student: PersonKey;
      readonly kind: LinkKind;
      readonly id: FamilyLink['id'];
    }
  | { readonly ok: false; readonly reason: string };

/**
 * Turns u:A or p:P1 into its parts, and gives null for another prefix or an empty id. The s flag
 * lets the dot match line breaks too, so an id holding one is not rejected here.
 */
export function parseKey(key: unknown): PersonKey | null {
  const [, kind, rest = ''] = /^([up]):(.+)$/s.exec(text(key).trim()) ?? [];
  const id = rest.trim();
  // The pattern lets only u or p through; the comparison is there to narrow the string to the
  // type.
  return id ? { kind: kind === 'u' ? 'u' : 'p', id } : null;
}

export function linkKind(parent: MaybeKey, learner: MaybeKey): LinkKind {
  return parent?.kind === 'u' && learner?.kind === 'u' ? 'auth' : 'contact';
}

/** The server checks a parent's right by the id of an account link, so its form can't change. */
export function linkId(parent: MaybeKey, learner: MaybeKey): FamilyLink['id'] {
  // Without both people there is no id, and callers get an empty string instead of half a key.
  if (!parent || !learner) return '';
  // The parent comes first, so swapping the sides gives another id. Accounts A and B give A_B,
  // while account A with record P2 gives pl_uA__pP2. The letter before each id keeps an account
  // and a record with equal ids apart.
  return linkKind(parent, learner) === 'auth'
    ? `${parent.id}_${learner.id}`
    : `pl_${parent.kind}${parent.id}__${learner.kind}${learner.id}`;
}

/** A contact link carries no account at all, so that it can never let anybody read. */
export function linkBody(
  parent: MaybeKey,
  learner: MaybeKey,
  byUid?: User['uid'] | null,
): Omit<FamilyLink, 'id'> {
  const kind = linkKind(parent, learner);
  // Goes by the kind of the pair, not of the key: in a contact link even the side that has an
  // account gets an empty uid. That account is then named only in the link's id.
  const accountOf = (key: MaybeKey) => (kind === 'auth' && key ? key.id : '');
  // Needs only the key's own kind, since an auth link has no p key and so leaves both record ids
  // empty.
  const recordOf = (key: MaybeKey) => (key?.kind === 'p' ? key.id : '');
  return {
    kind,
    parentUid: accountOf(parent),
    studentUid: accountOf(learner),
    parentPersonId: recordOf(parent),
    studentPersonId: recordOf(learner),
    status: 'active',
    byUid: text(byUid),
  };
}

/**
 * Runs from cheap to costly: both keys are parsed and compared before lookup is called, once for
 * each side. An accepted pair carries the parsed, trimmed keys, and its id and kind are made from
 * those.
 */
export function checkLink(
  parentKey: unknown,
  learnerKey: unknown,
  lookup: (key: PersonKey) => Profile | null | undefined,
): LinkCheck {
  const parent = parseKey(parentKey);
  const student = parseKey(learnerKey);
  if (!parent || !student) return refuse('Chọn đủ phụ huynh và học viên.');
  // The kind counts too, so u:A and p:A pass as two different people.
  if (parent.kind === student.kind && parent.id === student.id)
    return refuse('Không thể liên kết một người với chính mình.');
  const reason = profileRefusal(parent, lookup(parent), student, lookup(student));
  if (reason) return refuse(reason);
  return {
    ok: true,
    reason: '',
    parent,
    student,
    kind: linkKind(parent, student),
    id: linkId(parent, student),
  };
}

function refuse(reason: string): LinkCheck {
  return { ok: false, reason };
}

/**
 * Returns the first reason that applies, or an empty string for none. Existence comes first, then
 * role, archive and account state, with the parent ahead of the learner at each step. An archived
 * parent who is also inactive is therefore reported as archived.
 */
function profileRefusal(
  parentKey: PersonKey,
  parent: Profile | null | undefined,
  studentKey: PersonKey,
  student: Profile | null | undefined,
): string {
  if (!parent?.found) return 'Không tìm thấy hồ sơ phụ huynh.';
  if (!student?.found) return 'Không tìm thấy hồ sơ học viên.';
  if (parent.kind !== 'ph') return 'Hồ sơ được chọn ở ô phụ huynh không phải phụ huynh.';
  if (student.kind !== 'hv') return 'Hồ sơ được chọn ở ô học viên không phải học viên.';
  if (parent.archived) return 'Hồ sơ phụ huynh đang lưu trữ. Khôi phục trước khi liên kết.';
  if (student.archived) return 'Hồ sơ học viên đang lưu trữ. Khôi phục trước khi liên kết.';
  // A p key has no account to be active, so its flag is ignored.
  if (parentKey.kind === 'u' && !parent.active) return 'Tài khoản phụ huynh đang ngừng hoạt động.';
  if (studentKey.kind === 'u' && !student.active) return 'Tài khoản học viên đang ngừng hoạt động.';
  return '';
}

/**
 * Any kind other than auth, a missing one included, gets the contact text, so access is not
 * promised by mistake.
 */
export function effectText(kind: unknown): string {
  return kind === 'auth'
    ? 'Phụ huynh này sẽ xem được lớp, bài tập, điểm danh và nhận xét của học viên sau khi đăng nhập.'
    : 'Liên kết này chỉ để liên hệ. Vì chưa có tài khoản đăng nhập nên chưa xem được dữ liệu học tập.';
}

export function revokeText(kind: unknown): string {
  return kind === 'auth'
    ? 'Phụ huynh sẽ không còn xem được dữ liệu của học viên này. Hồ sơ, bài làm, ghi danh và nhận xét giữ nguyên.'
    : 'Gỡ liên hệ giữa hai hồ sơ. Hồ sơ, bài làm, ghi danh và nhận xét giữ nguyên.';
}

/**
 * Ends a link by status and keeps no other field than who did it; isActive is false for the status
 * ended.
 */
export function revokeBody(byUid?: User['uid'] | null): Pick<FamilyLink, 'status' | 'byUid'> {
  return { status: 'ended', byUid: text(byUid) };
}

/**
 * Only the exact status active counts. A missing row or a missing status is not active.
 */
export function isActive(row: Loose<FamilyLink> | null | undefined): boolean {
  return row?.status === 'active';
}

/** The person keys of a link's two sides. */
export function rowKeys(
  row: Loose<FamilyLink> | null | undefined,
): { parent: string; student: string } | null {
  return row ? linkSides(row) : null;
}
