/**
 * `import * as x` becomes an object with a getter for each export, and a browser compiles every getter when it is first
 * read: more than a thousand at the portal's start. Where the build wants all exports of a module, it names them instead.
 */
import { readFileSync } from 'node:fs';
import { dirname, resolve } from 'node:path';
import { build, type Plugin } from 'esbuild';

/** The names that each of these modules exports, by the path that was given. */
export async function exportsOf(files: readonly string[]): Promise<Map<string, readonly string[]>> {
  const { metafile } = await build({
    entryPoints: files.map((file, place) => ({ in: file, out: `module${place}` })),
    outdir: 'dist',
    write: false,
    bundle: true,
    splitting: true,
    packages: 'external',
    format: 'esm',
    metafile: true,
    logLevel: 'silent',
  });
  return new Map(
    files.map((file, place) => {
      const output = metafile.outputs[`dist/module${place}.js`];
      if (!output) throw new Error(`The exports of ${file} cannot be read.`);
      return [file, output.exports];
    }),
  );
}

/** Code that leaves a plain object `name` with these exports of the module. */
export function plainImport(name: string, path: string, exports: readonly string[] = []): string {
  const imported = exports.map((member) => `${member} as ${name}$${member}`);
  const members = exports.map((member) => `${member}: ${name}$${member}`);
  return `import { ${imported.join(', ')} } from '${path}'; const ${name} = { ${members.join(', ')} };`;
}

const wholeImport = /^import \* as (\w+) from '(\.[^']+)';/gm;

/** Replaces `import * as` by such plain objects in the portal's lists of features. */
export const plainFeatures: Plugin = {
  name: 'plain-features',
  setup(plugin) {
    plugin.onLoad({ filter: /[/\\]features\.ts$/ }, async ({ path: list }) => {
      const source = readFileSync(list, 'utf8');
      const fileOf = (path: string) => resolve(dirname(list), path);
      const exports = await exportsOf(
        Array.from(source.matchAll(wholeImport), ([, , path = '']) => fileOf(path)),
      );
      const contents = source.replace(wholeImport, (_, name: string, path: string) =>
        plainImport(name, path, exports.get(fileOf(path))),
      );
      return { contents, loader: 'ts' };
    });
  },
};
