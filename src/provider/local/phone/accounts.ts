import { fields, isRecord } from '../../../common/record';
import { text } from '../../../common/text';
import type { AccountProfile } from '../../contract';
import { knownRoles, roleLabels } from '../../roles';
import { accountFor, demoAccounts, wrongSignIn } from '../accounts/accounts';
import { anonymous, type Core } from '../core/core';
import { refusal } from '../core/failure';
import type { ChildView } from './child-view';

/** The host's memory of the last account. It outlives the browser's storage, so it wins where the two differ. */
export interface AccountMemory {
  read(): unknown;
  /** Answers something truthy once the account is kept. An empty text clears the memory. */
  save(uid: string): unknown;
}

/** Who is signed in on this phone. */
export class PhoneAccounts {
  private readonly core: Core;
  private readonly childView: ChildView;
  private readonly host: { readonly accountMemory?: AccountMemory };

  constructor(core: Core, childView: ChildView, host: { readonly accountMemory?: AccountMemory }) {
    this.core = core;
    this.childView = childView;
    this.host = host;
  }

  private rememberAccount(uid: string): void {
    const { core } = this;
    const { device } = core.environment;
    const { accountMemory } = this.host;
    if (accountMemory && !accountMemory.save(uid)) {
      throw new Error('Không ghi nhớ được tài khoản trên thiết bị. Vui lòng thử lại.');
    }
    try {
      if (uid) device.write(core.settings.accountKey, uid);
      else device.remove(core.settings.accountKey);
    } catch (error) {
      if (!accountMemory) throw error;
    }
  }

  async signIn(email: string, password: string): Promise<void> {
    const { core } = this;
    const account = accountFor(core, email, password);
    if (!account) throw refusal(wrongSignIn);
    const { password: _, ...user } = { ...account, ...core.doc('users', account.uid) };
    if (isStopped(user)) throw refusal('Tài khoản đã ngừng hoạt động.');
    const role = knownRoles.find((known) => known === (user.role || account.role));
    if (!role) throw refusal('Vai trò tài khoản chưa hợp lệ.');

    this.rememberAccount(account.uid);
    core.dropOpenFiles();
    const signed = { ...user, uid: account.uid, role, roleLabel: roleLabels[role] };
    core.state = { ...anonymous, status: 'signed', user: signed };
    this.childView.restoreChildView(signed);
    core.emit();
  }

  async signOut(): Promise<void> {
    const { core } = this;
    this.rememberAccount('');
    core.dropOpenFiles();
    core.state = { ...anonymous };
    core.emit();
  }

  /** Signs the last account in again when the app starts. */
  async resume(): Promise<void> {
    const { core, host } = this;
    try {
      const uid = host.accountMemory?.read() ?? core.environment.device.read(core.settings.accountKey);
      const account = demoAccounts(core).find((row) => row.uid === uid);
      if (!account) return;
      await this.signIn(account.email, account.password).catch(() => this.rememberAccount(''));
    } catch {
      // Without its memory the app starts at the sign-in screen.
    }
  }

  /** The accounts that the sign-in screen offers, as the centre's records now name them. */
  profiles(): readonly AccountProfile[] {
    return demoAccounts(this.core).map((account) => {
      const record = this.core.store.get('users', account.uid);
      return {
        uid: account.uid,
        name: text(record?.name) || account.name,
        role: text(record?.role) || account.role,
        active: fields(record ?? account).active !== false,
      };
    });
  }
}

export function isStopped(user: unknown): boolean {
  return !isRecord(user) || user.active === false || user.authDisabled === true;
}
