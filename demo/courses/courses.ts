import { createHash } from 'node:crypto';
import { existsSync, mkdirSync, readdirSync, readFileSync, renameSync, rmSync, writeFileSync } from 'node:fs';
import { join } from 'node:path';
import { deserialize, serialize } from 'node:v8';
import { type Courses, generate } from './generate';

const cacheFolder = 'generated/courses';

let made: Courses | undefined;

/** The course files and their tables. Printing them takes a while, so they are kept until an input changes. */
export function courses(): Courses {
  made ??= cached(`${inputsDigest()}.bin`);
  return made;
}

function cached(name: string): Courses {
  const file = join(cacheFolder, name);
  if (existsSync(file)) return deserialize(readFileSync(file));
  const fresh = generate();
  mkdirSync(cacheFolder, { recursive: true });
  for (const old of readdirSync(cacheFolder))
    if (!old.startsWith(name)) rmSync(join(cacheFolder, old), { force: true });
  // Test workers may get here together; none must read half a file.
  const unfinished = `${file}.${process.pid}`;
  writeFileSync(unfinished, serialize(fresh));
  renameSync(unfinished, file);
  return fresh;
}

const folders = ['', 'source', 'print', 'recordings'].map((name) => join('demo/courses', name));
const borrowed = ['labels', 'items', 'transcript-file'].map((name) => `src/mobile/courses/media/${name}.ts`);
const packages = [
  'pdfkit',
  'fontkit',
  '@expo-google-fonts/be-vietnam-pro',
  '@iconify-json/fluent-emoji-flat',
];

/** Node's own version counts too: it compresses the pages. */
function inputsDigest(): string {
  const files = [
    ...folders.flatMap((folder) => readdirSync(folder).map((name) => join(folder, name))),
    ...borrowed,
    'src/common/file-types.ts',
    ...packages.map((name) => `node_modules/${name}/package.json`),
  ].filter((file) => /(?<!\.test)\.(ts|json|mp3)$/.test(file));
  const hash = createHash('sha256').update(process.version);
  for (const file of files.sort()) hash.update(file).update(readFileSync(file));
  return hash.digest('hex').slice(0, 16);
}
