import { mkdirSync, readdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, posix, relative, resolve } from 'node:path';
import { withParts } from '../build/template/join';
import { partReader } from '../build/template/parts';
import { statementsOf } from '../build/template/source';

const portal = 'src/portal';

/** The compiler's project for the whole code with the templates. */
export const typedProject = 'generated/templates';

/**
 * Writes each feature's template as TypeScript. It may read its own feature's bindings, the frame's, and those of the
 * features in its folder or above that say `export const sharesBindings = true`. Answers the faults of the templates
 * that can't be read at all, and of the forms whose fields no template has.
 */
export function writeTemplateTypes(home = portal, project = typedProject, alsoChecked = ownCode()): string[] {
  const files = readdirSync(home, { recursive: true, encoding: 'utf8' }).map(withSlashes).sort();
  const read = (file: string) => readFileSync(`${home}/${file}`, 'utf8');
  const readPart = partReader(home);
  const modules = files.filter((file) => /(?<!\.test|\.d)\.ts$/.test(file)).map((file) => file.slice(0, -3));
  const sharing = modules.filter((name) => (isFrame(name) ? binds : shares).test(read(`${name}.ts`)));
  const faults: string[] = [];
  const markup: string[] = [];

  rmSync(project, { recursive: true, force: true });
  for (const feature of modules.filter((name) => files.includes(`${name}.html`))) {
    const target = `${project}/${feature}.html.ts`;
    const from = (file: string) => pathFrom(dirname(target), file);
    const bindings = [feature, ...sharing.filter((other) => reaches(other, feature))].map(
      (name) => `use.BindingsOf<typeof import('${from(`${home}/${name}`)}')>`,
    );
    try {
      const template = withParts(read(`${feature}.html`), readPart);
      markup.push(template);
      write(
        target,
        `${statementsOf(template)}
// Written by npm test from ${home}/${feature}.html, line for line.
import * as use from '${from('tools/build/template/uses')}';
type OwnAndSharedBindings = ${[...bindings, '{}'].join('\n  & ')};
declare const view: OwnAndSharedBindings;
`,
      );
    } catch (error) {
      const reason = error instanceof Error ? error.message : String(error);
      faults.push(`${home}/${feature}.html:${reason.replace(/^Line (\d+) of the template:|^/, '$1:')}`);
    }
  }
  const include = ['.', ...alsoChecked.map((path) => pathFrom(project, path))];
  write(`${project}/tsconfig.json`, JSON.stringify({ extends: pathFrom(project, 'tsconfig.json'), include }));
  const ids = new Set(Array.from(markup.join('').matchAll(/ id="([^"]+)"/g), ([, id]) => id));
  return [
    ...faults,
    ...modules.flatMap((name) =>
      fieldsOfForms(read(`${name}.ts`))
        .filter(({ id }) => !ids.has(id))
        .map(({ id, line }) => `${home}/${name}.ts:${line}: no template has the field "${id}"`),
    ),
  ];
}

/** A form reads a field that isn't there as empty, and would save it so. */
function fieldsOfForms(source: string): { id: string; line: number }[] {
  return [...source.matchAll(/\bform(?:<[^>]+>)?\(\{[^}]*\}/g)].flatMap(({ 0: call, index: start }) =>
    [...call.matchAll(/: '([^']+)'/g)].map(({ 1: id = '', index }) => ({
      id,
      line: source.slice(0, start + index).split('\n').length,
    })),
  );
}

/** The compiler's output with the templates' places for those of their generated sources. */
export function withTemplatePlaces(output: string, home = portal, project = typedProject): string {
  return output.replaceAll(
    new RegExp(`^${project}/(.+\\.html)\\.ts\\((\\d+),\\d+\\)`, 'gm'),
    `${home}/$1:$2`,
  );
}

const binds = /^export (?:function|const) bindings\b/m;
const shares = /^export const sharesBindings = true;/m;
const isFrame = (feature: string) => feature.startsWith('frame/');

function reaches(sharer: string, reader: string): boolean {
  return sharer !== reader && (isFrame(sharer) || reader.startsWith(`${posix.dirname(sharer)}/`));
}

function ownCode(): string[] {
  return JSON.parse(readFileSync('tsconfig.json', 'utf8')).include;
}

const withSlashes = (path: string) => path.replaceAll('\\', '/');
const pathFrom = (folder: string, file: string) => withSlashes(relative(folder, resolve(file)));

function write(file: string, text: string): void {
  mkdirSync(dirname(file), { recursive: true });
  writeFileSync(file, text);
}
