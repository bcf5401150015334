/** The shared demo's server beside the built site, in a folder that goes when the test ends. */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { onTestFinished } from 'vitest';
import { password } from '../../demo/settings';
import { listen, siteServer } from '../../host/server';
import { endpoint, sharedDemo } from '../../host/shared-demo';
import type { Unread } from '../../src/common/record';
import type { SharedState } from '../../src/provider/shared-demo/protocol';
import { emailOf, type PhoneRole } from './phone';

export type SharedServer = Awaited<ReturnType<typeof sharedServer>>;

export async function sharedServer() {
  const folder = mkdtempSync(join(tmpdir(), 'quilo-shared-'));
  let mount = sharedDemo(folder);
  const server = siteServer({ mounts: [{ handle: (...given) => mount.handle(...given) }] });
  const origin = await listen(server, 0);
  onTestFinished(() => {
    server.closeAllConnections();
    server.close();
    rmSync(folder, { recursive: true, force: true });
  });

  /** A POST where there is a body. */
  const send = (token: string, path: string, body?: object, headers = {}) =>
    fetch(`${origin}${endpoint}${path}`, {
      method: body ? 'POST' : 'GET',
      headers: { authorization: `Bearer ${token}`, ...headers },
      body: body instanceof Blob ? body : body && JSON.stringify(body),
    });

  const tokens = new Map<PhoneRole, string>();
  async function token(role: PhoneRole): Promise<string> {
    if (!tokens.has(role)) {
      tokens.set(role, (await (await send('', '/login', { email: emailOf(role), password })).json()).token);
    }
    return tokens.get(role) ?? '';
  }

  /** Fails with the status and the server's words, as in `403 Không có quyền…`. */
  async function ask<Reply = Unread>(
    role: PhoneRole,
    path: string,
    body?: object,
    headers = {},
  ): Promise<Reply> {
    const response = await send(await token(role), path, body, headers);
    const reply = await response.json();
    if (!response.ok) throw new Error(`${response.status} ${reply.error}`);
    return reply;
  }

  const state = async () => (await ask<{ state: SharedState }>('admin', '/state')).state;

  /** A request that names its revision, made from the newest. */
  async function commit<Result = Unread>(role: PhoneRole, path: string, body: object): Promise<Result> {
    const { revision } = await state();
    return (await ask<{ result: Result }>(role, path, { revision, ...body })).result;
  }

  return {
    origin,
    folder,
    send,
    token,
    ask,
    state,
    commit,
    write: (role: PhoneRole, method: string, ...args: unknown[]) => commit(role, '/op', { method, args }),
    /** At the same address, knowing only what its folder holds. */
    async restart(): Promise<void> {
      mount = sharedDemo(folder);
    },
  };
}
