import { fields } from '../../common/record';
import type { Provider } from '../contract';
import type { Connection } from './connection';
import type { SharedState } from './protocol';
import { statuses } from './status';

type Accounts = Pick<Provider, 'signIn' | 'signOut'>;

/** An account signs in at the server first, and then on the phone, over the server's records. */
export function sharedAccounts(connection: Connection, local: Accounts): Accounts {
  async function signIn(email: string, password: string): Promise<void> {
    connection.reset();
    const sameSession = connection.guard('Tài khoản đã thay đổi. Đăng nhập lại để tiếp tục.');
    const { token, state } = await connection.json<{ token: string; state: SharedState }>('/login', {
      email,
      password,
    });
    sameSession();
    connection.keepToken(token);
    connection.expired = false;
    connection.apply(state, { notify: false });
    return local.signIn(email, password);
  }

  return {
    signIn(email, password) {
      connection.readiness = signIn(email, password);
      return connection.readiness;
    },

    async signOut() {
      // While the token still holds, so that the server stops pushing to this device.
      await globalThis.QuiloNotifications?.beforeSignOut();
      const hadExpired = connection.expired;
      connection.expired = false;
      connection.reset();
      connection.keepToken('');
      await local.signOut();
      connection.readiness = Promise.resolve();
      connection.show(hadExpired ? statuses.signedOutExpired : statuses.signedOut);
    },
  };
}

/** Goes on with the saved token, if it is that of the account which the phone remembers. */
export async function restoreSession(connection: Connection, local: Accounts): Promise<void> {
  const token = connection.savedToken();
  const { user } = connection.provider.state;
  if (!token || !user) {
    if (user) await local.signOut();
    return connection.show(statuses.signedOut);
  }

  const epoch = connection.sessionEpoch;
  try {
    if (uidOf(token) !== user.uid) throw new Error('The token belongs to another account.');
    connection.token = token;
    const { state } = await connection.json<{ state: SharedState }>('/state');
    if (epoch === connection.sessionEpoch) connection.apply(state, { notify: true });
  } catch {
    // Somebody has signed in or out meanwhile: that session is not this one's to end.
    if (epoch !== connection.sessionEpoch && !connection.expired) return;
    connection.keepToken('');
    connection.expired = false;
    connection.show(statuses.expired);
    await local.signOut();
  }
}

function uidOf(token: string): unknown {
  const [claims = ''] = token.split('.');
  return fields(JSON.parse(atob(claims.replace(/-/g, '+').replace(/_/g, '/')))).uid;
}
