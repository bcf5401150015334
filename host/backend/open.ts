import { functions } from './functions';
import { seed } from './seed';
import { emptyServices, type Services } from './services';
import { Folder } from './store/folder';

/** The centre as the folder has kept it. An empty folder begins with the seed. */
export async function openServices(path: string): Promise<Services> {
  const folder = new Folder(path);
  folder.claim();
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

let original: Promise<{ services: Services; contents: Map<string, Uint8Array> }> | undefined;

async function seedOriginal() {
  const contents = new Map<string, Uint8Array>();
  const services = emptyServices(contents);
  services.documents.derive(functions.derive);
  await seed.fill(services);
  return { services, contents };
}

/** A seeded centre in memory. The seed runs once: documents are frozen, so all copies can share them. */
export async function freshServices(): Promise<Services> {
  original ??= seedOriginal();
  const { services, contents } = await original;
  const copy = emptyServices(new Map(contents));
  for (const [path, document] of services.documents.all()) copy.documents.place(path, document);
  copy.documents.derive(functions.derive);
  return copy;
}
