/*
 * Keeps the links between parents and students in `familyLinks` and the child a parent has
 * selected. Proposing and approving share one path: check the role, resolve both keys to live
 * people, look up the pair's record, then write. A link's status is pending, active or revoked,
 * and each change that is written adds an entry to its history. Links listed or changed here leave
 * through `handedLink`, which renames the stored 'revoked'. Selecting a child writes to the user's
 * record first and to the signed-in state after.
 */
import { linkedIds } from '../../../common/centre/link-sides';
import { fields, list } from '../../../common/record';
import { text } from '../../../common/text';
import type { DataOperations } from '../../contract';
import type { Stored, StoredRow } from '../core/collections';
import type { Core } from '../core/core';
import { refusal } from '../core/failure';
import { page } from '../core/paging';
import { adminOnly, save, writeActorGuard } from '../core/writing';

/** Who is linked to whom, the administrator's changes of it, and the parent's choice of a child. */
export function familyOperations(core: Core) {
  const { rights } = core;

  const links = (filters: unknown) => {
    const { status } = fields(filters);
    return core
      .rows('familyLinks')
      .map(handedLink)
      .filter((link) => !status || link.status === status);
  };

  const write = async (link: Stored<'familyLinks'>, status: string): Promise<StoredRow<'familyLinks'>> => {
    const byUid = core.state.user?.uid;
    // The history is extended in a new array, and a link without one starts with this entry.
    const history = [...list(link.history), { status, atMs: core.environment.now(), byUid }];
    return handedLink(await save(core, 'familyLinks', { ...link, status, byUid, history }, adminOnly));
  };

  const familyChange = async (parentKey: unknown, studentKey: unknown, status: 'pending' | 'active') => {
    if (!rights.roleNeed(adminOnly)) throw refusal('Chỉ quản trị demo xác minh liên kết gia đình.');
    const pair = familyPair(core, parentKey, studentKey);
    if (!pair) throw refusal('Chọn đúng hồ sơ phụ huynh và học viên đang hoạt động.');
    // The id is derived from the two people, so the same pair leads back to the same record, also
    // after it was revoked.
    const stored = core.doc('familyLinks', pair.id);
    if (status === 'active' && !stored) throw refusal('Tạo đề xuất chờ xác minh trước khi duyệt.');
    // A proposal never takes back an approval.
    if (stored && (stored.status === status || stored.status === 'active')) {
      return { ...stored, already: true };
    }
    // `pair` is spread last, so the link's own fields are set afresh while the stored history is
    // carried on.
    return write({ ...stored, ...pair }, status);
  };

  return {
    myFamilyLinks: async () => rights.links(),
    async linksFor(uids) {
      // Other users get an empty list here, not a refusal.
      if (!rights.identityAdmin()) return [];
      const wanted = new Set<unknown>(rights.identityIds(uids));
      return core.rows('familyLinks', (row) => linkedIds(row).some((id) => wanted.has(id))).map(handedLink);
    },
    listFamilyLinksPage: async (filters) => page(links(filters), filters),
    countFamilyLinks: async (filters) => links(filters).length,

    familyLinkPropose: async (parentKey, studentKey) => familyChange(parentKey, studentKey, 'pending'),
    familyLinkApprove: async (parentKey, studentKey) => familyChange(parentKey, studentKey, 'active'),

    async familyLinkRevoke(linkId) {
      if (!rights.roleNeed(adminOnly)) throw refusal('Chỉ quản trị demo thu hồi liên kết.');
      const link = core.doc('familyLinks', text(linkId));
      if (!link) throw refusal('Liên kết không còn tồn tại.');
      const shown = handedLink(link);
      // A link that has already ended is returned as it is, without a second history entry.
      return shown.status === 'ended' ? { ...shown, already: true } : write(link, 'revoked');
    },

    async selectChild(studentUid) {
      // Kept as a function because it is asked twice: now, and again by the guard after the pause.
      const isChild = () => rights.roleNeed(['ph']) && rights.childIds().includes(studentUid);
      if (!isChild()) throw refusal('Không có liên kết demo đã được duyệt.');
      const recheck = writeActorGuard(core, isChild);
      // Gives other work a turn, so that a link revoked or a sign-in changed right after the call
      // is noticed by `recheck`.
      await Promise.resolve();
      recheck();
      const { user } = core.state;
      if (!user) return;
      // The write comes first: if storage fails, it throws and the signed-in user and the
      // listeners keep the old choice.
      core.write('users', user.uid, { selectedStudentUid: studentUid });
      // Must be compared before the assignment below, which overwrites the old choice on this same
      // object.
      if (user.selectedStudentUid !== studentUid) core.dropOpenFiles();
      // Changes the user object itself: pages keep it and would not see a new one.
      Object.assign(user, { selectedStudentUid: studentUid });
      core.emit();
    },
  } satisfies Partial<DataOperations>;
}

/** Stored links say `revoked` where every screen asks for `ended`. */
function handedLink(link: StoredRow<'familyLinks'>): StoredRow<'familyLinks'> {
  // Returns a copy, so the stored row keeps its own word.
  return text(link.status) === 'revoked' ? { ...link, status: 'ended' } : link;
}

/** The link's own fields. A contact link names no account, so that it never lets anybody read. */
function familyPair(core: Core, parentKey: unknown, studentKey: unknown) {
  const parent = personOf(core, parentKey, 'ph');
  const student = personOf(core, studentKey, 'hv');
  if (!parent || !student) return null;
  // Two accounts give `demo-ph_hv-chi`. The account `demo-ph` with the people record `pe-dung`
  // gives `pl_udemo-ph__ppe-dung`, where the letter before each id tells an account from a people
  // record with the same id.
  const accounts = parent.type === 'u' && student.type === 'u';
  return {
    id: accounts
      ? `${parent.id}_${student.id}`
      : `pl_${parent.type}${parent.id}__${student.type}${student.id}`,
    kind: accounts ? 'auth' : 'contact',
    parentUid: accounts ? parent.id : '',
    studentUid: accounts ? student.id : '',
    parentPersonId: parent.type === 'p' ? parent.id : '',
    studentPersonId: student.type === 'p' ? student.id : '',
  };
}

/** The account (`u:<uid>`) or people record (`p:<id>`) behind a picker's key, if it is a live one of that role. */
function personOf(core: Core, key: unknown, role: 'ph' | 'hv') {
  // A key that does not fit leaves `type` undefined and `id` empty. The slash is shut out because
  // ids become part of store keys, so `u:a/hv-chi` does not match.
  const [, type, id = ''] = /^([up]):([^/]+)$/.exec(text(key)) ?? [];
  const record: (Stored<'users'> & Stored<'people'>) | undefined = core.store.get(
    type === 'u' ? 'users' : 'people',
    id,
  );
  // A missing `active` counts as live; only an explicit false stops an account.
  const isLive = record && record.active !== false && !record.archived;
  // Accounts name their role in `role`, people records in `kind`.
  return isLive && (type === 'u' ? record.role : record.kind) === role ? { type, id } : null;
}
