/** Who is reading. An answer reaches only the person, and the child, for whom it was asked. */
import { text } from '../../common/text';
import type { Provider, ProviderState, SignedUser } from '../contract';
import { policyError, type RefusalCode } from './policy';

type Auth = Pick<Provider, 'state' | 'fileContextEpoch'>;

const roles: readonly string[] = ['admin', 'gv', 'hv', 'ph'];

/** The provider's own user object, so that a change written into it is seen at once. */
export function actorOf({ status, user }: ProviderState): SignedUser | null {
  if (status !== 'signed' || !user?.uid || !roles.includes(user.role)) return null;
  return user.active === false || user.authDisabled === true ? null : user;
}

export function signatureOf(auth: Auth): string | null {
  const actor = actorOf(auth.state);
  const epoch = auth.fileContextEpoch?.() ?? 0;
  return actor && JSON.stringify([actor.uid, actor.role, text(actor.selectedStudentUid), epoch]);
}

/** Changes when somebody else is signed in, or the same person with other rights. The child is no part of it. */
export function sessionIdentity({ status, user }: ProviderState): string {
  return JSON.stringify([
    status,
    text(user?.uid),
    text(user?.role),
    user?.active === false,
    user?.authDisabled === true,
  ]);
}

/** One operation from its start to its answer. */
export class Reading {
  readonly actor: SignedUser | null;
  private readonly signature: string | null;

  constructor(
    private readonly auth: Auth,
    readonly method: string,
  ) {
    this.actor = actorOf(auth.state);
    this.signature = signatureOf(auth);
  }

  needActor(message?: string): SignedUser {
    return this.actor ?? this.refuse('quilo/signed-out', message);
  }

  refuse(code: RefusalCode, message?: string): never {
    throw policyError(this.method, code, message);
  }

  readonly isCurrent = (): boolean => this.signature !== null && this.signature === signatureOf(this.auth);

  assertActor(label = this.method): void {
    if (this.isCurrent()) return;
    throw policyError(
      label,
      'quilo/stale-actor',
      'Phiên đăng nhập đã thay đổi. Tải lại màn hình trước khi đọc tiếp.',
    );
  }

  /** Every wait goes through here. A failure is checked too: its words may tell of the earlier actor's records. */
  guardActor<T>(answer: T | Promise<T>, label?: string): Promise<T> {
    return Promise.resolve(answer).finally(() => this.assertActor(label));
  }

  async list<T>(answer: Promise<T[]>): Promise<T[]> {
    const rows = await this.guardActor(answer);
    if (!Array.isArray(rows))
      this.refuse('quilo/provider-contract', `OEAuth.${this.method} không trả về danh sách hợp lệ.`);
    return rows;
  }
}
