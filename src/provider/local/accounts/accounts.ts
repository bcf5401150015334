/*
 * Signs the demo's shipped accounts in and out. An email and password are checked against the
 * shipped list; then the uid goes to the device, open files are dropped, the state is replaced and
 * the change is emitted. On a later load the stored uid leads back to its account.
 */
import { isRecord, list } from '../../../common/record';
import { fold, text } from '../../../common/text';
import type { SeedAccount } from '../../contract';
import { roleLabels } from '../../roles';
import { anonymous, type Core } from '../core/core';
import { refusal } from '../core/failure';

interface DemoAccount extends SeedAccount {
  readonly password: string;
}

export function demoAccounts(core: Core): readonly DemoAccount[] {
  return list(core.shipped.accounts).filter(isAccount);
}

/**
 * The role must be an own key of `roleLabels`, so an inherited name such as `toString` does not
 * pass as one.
 */
function isAccount(value: unknown): value is DemoAccount {
  return isRecord(value) && text(value.uid) !== '' && Object.hasOwn(roleLabels, text(value.role));
}

export const wrongSignIn = 'Tài khoản demo hoặc mật khẩu chưa đúng. Chọn vai trong thanh DEMO.';

export function accountFor(core: Core, email: string, password: string): DemoAccount | undefined {
  const account = demoAccounts(core).find((row) => fold(row.email) === fold(email));
  // An unknown email and a wrong password both give undefined, so `signIn` answers them alike.
  return account?.password === password ? account : undefined;
}

/** Signs one of the shipped accounts in and remembers it for the next page load. */
export async function signIn(core: Core, email: string, password: string): Promise<void> {
  const { device } = core.environment;
  const account = accountFor(core, email, password);
  if (!account) {
    // Changes the state object itself, so that a page which kept it sees the message.
    Object.assign(core.state, { error: wrongSignIn });
    core.emit();
    throw refusal(wrongSignIn);
  }
  // Written before the state changes: if the device throws here, nobody is signed in halfway.
  device.write(core.settings.accountKey, account.uid);
  core.dropOpenFiles();
  // Shipped fields win over the stored record, and the password is left out of the state.
  const { password: _, ...user } = { ...core.doc('users', account.uid), ...account };
  core.state = {
    ...anonymous,
    status: 'signed',
    user: { ...user, roleLabel: roleLabels[account.role] },
  };
  core.emit();
}

export async function signOut(core: Core): Promise<void> {
  core.environment.device.remove(core.settings.accountKey);
  core.dropOpenFiles();
  core.state = { ...anonymous };
  core.emit();
}

/** The account that this device used last. */
export function rememberedAccount(core: Core): DemoAccount | undefined {
  try {
    const uid = core.environment.device.read(core.settings.accountKey);
    return demoAccounts(core).find((account) => account.uid === uid);
  } catch {
    return undefined;
  }
}
