import type { Mount } from '../mount';
import { emulatorSite } from './emulator';
import { functions } from './functions';
import { openServices } from './open';
import { seed } from './seed';
import { backendServer } from './server';
import { hostedOrigin, hostedSite } from './site';

const folder = '.backend';

/** What `npm start` serves of the cloud. Whatever of it cannot start says so in one line, and the rest runs. */
export async function localCloud(): Promise<Mount[]> {
  const services = await openServices(folder).catch((error: Error) =>
    console.error(`No local backend: ${folder}/ can't be opened (${error.message}).`),
  );
  if (!services) return [];
  const backend = backendServer(services, functions);
  const emulator = await emulatorSite(backend).catch((error: Error) =>
    console.error(`No emulator ports this time: ${error.message}. Everything else runs.`),
  );
  const hosted: Mount = {
    ...hostedSite(backend),
    addresses: (origin) => [
      [`${hostedOrigin(origin)}/lms/`, `the portal in its production form; delete ${folder}/ to begin anew`],
      [`${hostedOrigin(origin)}/operational/`, 'the read-only window on the same centre'],
      ...seed.accounts.map(({ email, password, title }) => [`    ${email}  ${password}`, title] as const),
    ],
  };
  return emulator ? [hosted, emulator] : [hosted];
}
