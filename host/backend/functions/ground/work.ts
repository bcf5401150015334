import { randomBytes } from 'node:crypto';
import type { Unread } from '../../../../src/common/record';
import { text, trimmed } from '../../../../src/common/text';
import { vietnamTime } from '../../../../src/common/vietnam-time';
import type { SignedUser } from '../../../../src/provider/contract';
import type { CollectionName, Stored, StoredRow } from '../../../../src/provider/local/core/collections';
import type { Core } from '../../../../src/provider/local/core/core';
import { knownRoles } from '../../../../src/provider/roles';
import { activeUids } from '../../../../src/rules/staff/terms';
import { malformed, Refusal } from '../../refusal';
import type { Call } from '../../services';
import { Draft } from './draft';
import { offlineCore } from './offline-core';

export const denied = (message = 'Tài khoản này không có quyền làm thao tác này.') =>
  new Refusal('permission-denied', message);

/** One call at work: who asks, at which moment, over which records. Only a live account gets one. */
export class Work {
  readonly me: SignedUser;
  readonly nowMs = Date.now();
  readonly today = vietnamTime(this.nowMs).date;
  readonly draft: Draft;
  readonly core: Core<Draft>;
  /** What the change log says of this write, beside its name, author and time. */
  audit: Unread = {};

  constructor(readonly call: Call) {
    this.me = signedUser(call);
    this.draft = new Draft(call);
    this.core = offlineCore(this.draft, call.files, this.me, this.nowMs);
  }

  row<Name extends CollectionName>(collection: Name, id: unknown): StoredRow<Name> | null {
    return this.core.doc(collection, trimmed(id));
  }

  rows<Name extends CollectionName>(
    collection: Name,
    test?: (row: Stored<Name>, id: string) => boolean,
  ): StoredRow<Name>[] {
    return this.core.rows(collection, test);
  }

  nameOf(uid: unknown): string {
    return text(this.draft.get('users', text(uid))?.name);
  }

  /** Letters and digits, as the database draws them. */
  newId(): string {
    return randomBytes(10).toString('hex');
  }

  /** A teacher holds a class during the term, a learner while enrolled, a parent through a linked child. */
  holds(record: StoredRow<'classes'>): boolean {
    if (this.me.role === 'gv') return activeUids(record, this.nowMs).includes(this.me.uid);
    return this.core.rights.canClass(record.id);
  }

  /** Only an administrator learns whether a class exists. */
  heldClass(classId: unknown): StoredRow<'classes'> {
    if (!trimmed(classId)) throw malformed('Thiếu mã lớp.');
    const record = this.row('classes', classId);
    if (record && this.holds(record)) return record;
    if (this.me.role === 'admin') throw new Refusal('not-found', 'Lớp không tồn tại.');
    throw denied('Tài khoản không có quyền với lớp này.');
  }
}

/** The token only names the account. Its record is read at every call, so a lock holds for open sign-ins too. */
function signedUser({ caller, documents }: Call): SignedUser {
  if (!caller) throw new Refusal('unauthenticated', 'Chưa đăng nhập.');
  const record = documents.get(`users/${caller.uid}`) ?? {};
  const role = knownRoles.find((known) => known === record.role);
  if (!role) throw denied('Tài khoản chưa được cấp vai trò.');
  if (record.active === false || record.authDisabled === true)
    throw denied('Tài khoản đã ngừng hoặc bị khóa.');
  return { ...caller, role, name: text(record.name), selectedStudentUid: text(record.selectedStudentUid) };
}
