import { functions } from './functions';
import { seed } from './seed';
import { emptyServices, type Seed, type Services } from './services';
import { Folder } from './store/folder';

/** The centre as the folder has kept it. An empty folder begins with the seed. */
export async function openServices(path: string): Promise<Services> {
  const folder = new Folder(path);
  const services = emptyServices(folder.contents);
  const { documents } = services;
  documents.derive(functions.derive);
  if (!folder.load(documents)) {
    await seed.fill(services);
    folder.save(documents);
  }
  documents.keep = (changes) => changes.length && folder.save(documents);
  return services;
}

interface Original {
  readonly services: Services;
  readonly contents: ReadonlyMap<string, Uint8Array>;
}

const originals = new WeakMap<Seed, Promise<Original>>();

async function sow(from: Seed): Promise<Original> {
  const contents = new Map<string, Uint8Array>();
  const services = emptyServices(contents);
  services.documents.derive(functions.derive);
  await from.fill(services);
  return { services, contents };
}

/** A seeded centre in memory. A seed runs once: documents are frozen, so all copies can share them. */
export async function freshServices(from = seed): Promise<Services> {
  const original = originals.get(from) ?? sow(from);
  originals.set(from, original);
  const { services, contents } = await original;
  const copy = emptyServices(new Map(contents));
  for (const [path, document] of services.documents.all()) copy.documents.place(path, document);
  copy.documents.derive(functions.derive);
  return copy;
}
