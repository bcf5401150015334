/** The provider's other road: on `localhost` it talks only to emulators, and only on ports that it knows. */
import { once } from 'node:events';
import { createServer } from 'node:http';
import { answer, type Mount, urlOf } from '../mount';
import type { BackendServer } from './server';
import { hostedPage, localProject } from './site';

const ports = { firestore: 18491, auth: 19491, functions: 15491, storage: 19501 };
const host = '127.0.0.1';
const pageAddress = '/hosting/public/lms/';
const scriptAddress = '/host/emulator.js';

/** Listens on all four ports, or fails and holds none. */
export async function emulatorSite(backend: BackendServer): Promise<Mount> {
  const servers = Object.values(ports).map((port) => createServer(backend.handle).listen(port, host));
  const results = await Promise.allSettled(servers.map((server) => once(server, 'listening')));
  const taken = Object.values(ports).filter((_, index) => results[index]?.status === 'rejected');
  if (taken.length) {
    for (const server of servers) server.close();
    throw new Error(`port ${taken[0]} is taken`);
  }
  const endpoints = Object.entries(ports).map(([service, port]) => [service, { host, port }]);
  const script = `window.OE_ENROLL_EMU = ${JSON.stringify({ projectId: localProject, ...Object.fromEntries(endpoints) })};`;
  return {
    async handle(request, response, next) {
      const { pathname } = urlOf(request);
      if (pathname === scriptAddress) return answer(response, 200, script, 'text/javascript');
      if (pathname !== pageAddress) return next();
      return answer(response, 200, await hostedPage('lms', scriptAddress), 'text/html');
    },
    addresses: (origin) => [[`${origin}${pageAddress}`, 'the same centre through the emulator ports']],
  };
}
