/** The sign-in service. The client tells its refusals apart by their message. */
import type { Unread } from '../../src/common/record';
import { text } from '../../src/common/text';
import { type Asked, type Backend, limits, readForm, readJson, sendJson } from './http';
import { malformed, Refusal } from './refusal';
import type { Account } from './store/accounts';
import { lifetimeSeconds, ownerOf, tokenFor } from './tokens';

function refuse(message: string): never {
  throw malformed(message);
}

const usable = (account: Account) => (account.disabled ? refuse('USER_DISABLED') : account);

function emailOf(input: Unread): string {
  const email = text(input.email);
  return /^[^@\s]+@[^@\s]+$/.test(email) ? email : refuse('INVALID_EMAIL');
}

function holderOf(backend: Backend, token: unknown, use: 'id' | 'refresh'): Account {
  const owner = ownerOf(backend, text(token), use);
  return usable((owner && backend.accounts.get(owner.uid)) ?? refuse('TOKEN_EXPIRED'));
}

const operations: Readonly<Record<string, (backend: Backend, input: Unread) => object>> = {
  'accounts:signInWithPassword'(backend, input) {
    const account = backend.accounts.byEmail(emailOf(input));
    if (!account || !backend.accounts.hasPassword(account.uid, text(input.password))) {
      return refuse('INVALID_LOGIN_CREDENTIALS');
    }
    return {
      localId: usable(account).uid,
      email: account.email,
      idToken: tokenFor(backend, account),
      refreshToken: tokenFor(backend, account, 'refresh'),
      expiresIn: String(lifetimeSeconds.id),
    };
  },
  'accounts:lookup'(backend, input) {
    const { uid, email, name } = holderOf(backend, input.idToken, 'id');
    return { users: [{ localId: uid, email, displayName: name }] };
  },
  // No letter leaves this machine, and the answer does not tell whether the account exists.
  'accounts:sendOobCode': (_, input) => ({ email: emailOf(input) }),
  token(backend, input) {
    const account = holderOf(backend, input.refresh_token, 'refresh');
    return {
      access_token: tokenFor(backend, account),
      refresh_token: tokenFor(backend, account, 'refresh'),
      expires_in: String(lifetimeSeconds.id),
    };
  },
};

export async function answerSignIn(
  backend: Backend,
  { request, response }: Asked,
  name: string,
): Promise<void> {
  const operation = operations[name];
  if (!operation) throw new Refusal('unimplemented', 'OPERATION_NOT_ALLOWED');
  const input =
    name === 'token'
      ? Object.fromEntries(await readForm(request, limits.signIn))
      : await readJson(request, limits.signIn);
  const exchange = { kind: 'sign-in', names: [name.replace('accounts:', '')], uid: undefined } as const;
  sendJson(response, await backend.probe.around(exchange, () => operation(backend, input)));
}
