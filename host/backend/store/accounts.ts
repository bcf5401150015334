import { randomBytes, scryptSync } from 'node:crypto';
import { Refusal } from '../refusal';
import type { Documents, Write } from './documents';
import type { Data } from './values';

/** What the sign-in service knows of somebody. The role stands in the `users` record of the same uid. */
export interface Account {
  readonly uid: string;
  readonly email: string;
  readonly name: string;
  readonly disabled: boolean;
}

interface NewAccount extends Partial<Account> {
  readonly uid: string;
  readonly email: string;
  readonly password: string;
}

/** Accounts are documents too, so that they are kept with the rest. No access rule names their collection. */
const collection = '_accounts';

const hash = (password: string, salt: string) => scryptSync(password, salt, 32, { N: 4096 }).toString('hex');

const accountOf = (uid: string, { email, name, disabled }: Data): Account => ({
  uid,
  email: String(email),
  name: String(name),
  disabled: disabled === true,
});

export class Accounts {
  constructor(private readonly documents: Documents) {}

  get(uid: string): Account | undefined {
    const data = this.documents.get(`${collection}/${uid}`);
    return data && accountOf(uid, data);
  }

  byEmail(email: string): Account | undefined {
    const found = this.documents.list(collection).find(([, data]) => data.email === email.toLowerCase());
    return found && accountOf(...found);
  }

  /** Accounts that are added together with one password share its hash: a seed would else take seconds. */
  add(...accounts: readonly NewAccount[]): void {
    const salt = randomBytes(16).toString('hex');
    const passwords = new Set(accounts.map(({ password }) => password));
    const hashes = new Map(Array.from(passwords, (password) => [password, hash(password, salt)]));
    this.documents.commit(
      accounts.map(({ uid, email, password, name = '', disabled = false }) => ({
        path: `${collection}/${uid}`,
        data: { email: email.toLowerCase(), name, disabled, salt, hash: hashes.get(password) },
      })),
    );
  }

  /** The write that locks or unlocks a sign-in, to be committed with the records that tell of it. */
  disabling(uid: string, disabled: boolean): Write {
    const path = `${collection}/${uid}`;
    const data = this.documents.get(path);
    if (!data) throw new Refusal('not-found', 'Không tìm thấy tài khoản đăng nhập.');
    return { path, data: { ...data, disabled } };
  }

  hasPassword(uid: string, password: string): boolean {
    const data = this.documents.get(`${collection}/${uid}`);
    return data?.hash === hash(password, String(data?.salt));
  }
}
