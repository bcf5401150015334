/*
 * Moves a link between a parent and a learner through pending, active and revoked, and lets a
 * parent pick which linked child to view. Proposals and approvals share one path that resolves
 * both picker keys, looks up the link by an id derived from the pair, and writes only when the
 * status changes. Each write adds a line to the link's history. Choosing a child updates the store
 * and the signed user, then announces the change.
 */
import { list, type Unread } from '../../common/record';
import { text } from '../../common/text';
import type { DataOperations } from '../contract';
import type { Core, StoredRow } from './core';
import { refusal } from './failure';
import { handedLink } from './family-reads';
import { adminOnly, save, writeActorGuard } from './writing';

/** The administrator's links between parents and learners, and the parent's choice of a child. */
export function familyOperations(core: Core) {
  const { rights } = core;

  // Appends the new status, time and acting user to the history before saving, so earlier entries
  // stay. The top-level status and `byUid` repeat the newest entry.
  const write = async (link: Unread, status: string): Promise<StoredRow> => {
    const byUid = core.state.user?.uid;
    const history = [...list(link.history), { status, atMs: core.environment.now(), byUid }];
    return handedLink(await save(core, 'familyLinks', { ...link, status, byUid, history }, adminOnly));
  };

  const change = async (parentKey: unknown, studentKey: unknown, status: 'pending' | 'active') => {
    if (!rights.roleNeed(adminOnly)) throw refusal('Chỉ quản trị demo xác minh liên kết gia đình.');
    const pair = familyPair(core, parentKey, studentKey);
    if (!pair) throw refusal('Chọn đúng hồ sơ phụ huynh và học viên đang hoạt động.');
    const stored = core.doc('familyLinks', pair.id);
    if (status === 'active' && !stored) throw refusal('Tạo đề xuất chờ xác minh trước khi duyệt.');
    // A proposal never takes back an approval.
    if (stored && (stored.status === status || stored.status === 'active')) {
      // Nothing is written here, so repeating a request adds no history entry.
      return { ...stored, already: true };
    }
    // The stored link comes first to carry its history along, and the freshly derived pair fields
    // replace the old ones. A revoked link that is proposed again thus becomes pending with its
    // past kept.
    return write({ ...stored, ...pair }, status);
  };

  return {
    familyLinkPropose: async (parentKey, studentKey) => change(parentKey, studentKey, 'pending'),
    familyLinkApprove: async (parentKey, studentKey) => change(parentKey, studentKey, 'active'),

    async familyLinkRevoke(linkId) {
      if (!rights.roleNeed(adminOnly)) throw refusal('Chỉ quản trị demo thu hồi liên kết.');
      const link = core.doc('familyLinks', text(linkId));
      if (!link) throw refusal('Liên kết không còn tồn tại.');
      const shown = handedLink(link);
      // The test uses the status as handed out, while the write starts from the stored link.
      return shown.status === 'ended' ? { ...shown, already: true } : write(link, 'revoked');
    },

    async selectChild(studentUid) {
      const isChild = () => rights.roleNeed(['ph']) && rights.childIds().includes(studentUid);
      if (!isChild()) throw refusal('Không có liên kết demo đã được duyệt.');
      // The same test runs again after the await, because the role or the link may have changed by
      // then.
      const recheck = writeActorGuard(core, isChild);
      await Promise.resolve();
      recheck();
      const { user } = core.state;
      if (!user) return;
      core.write('users', user.uid, { selectedStudentUid: studentUid });
      // The old choice has to be compared before `Object.assign` below overwrites it; afterwards
      // the two would always be equal.
      if (user.selectedStudentUid !== studentUid) core.dropOpenFiles();
      // In place: pages hold on to the signed user.
      Object.assign(user, { selectedStudentUid: studentUid });
      // Comes last, so listeners find both the store and the signed user already changed.
      core.emit();
    },
  } satisfies Partial<DataOperations>;
}

/** The link's own fields. A contact link names no account, so that it never lets anybody read. */
function familyPair(core: Core, parentKey: unknown, studentKey: unknown) {
  const parent = personOf(core, parentKey, 'ph');
  const student = personOf(core, studentKey, 'hv');
  if (!parent || !student) return null;
  // One side that is only a people record is enough to make the whole link a contact link.
  const accounts = parent.type === 'u' && student.type === 'u';
  // Accounts P1 and S1 give the id `P1_S1`. People record 77 with account S1 gives `pl_p77__uS1`;
  // both uid fields are then empty, and the account shows only in the id. The type letters keep an
  // account and a people record with the same id apart.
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
  // The id may not contain a slash, so `u:a/b` doesn't match and leaves the type undefined.
  const [, type, id = ''] = /^([up]):([^/]+)$/.exec(text(key)) ?? [];
  const record = core.store.get(type === 'u' ? 'users' : 'people', id);
  const isLive = record && record.active !== false && !record.archived;
  // Accounts hold the role in `role`, people records in `kind`. A record with no `active` field
  // counts as live.
  return isLive && (type === 'u' ? record.role : record.kind) === role ? { type, id } : null;
}
