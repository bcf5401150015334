import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { dirname, relative } from 'node:path';
import { pathToFileURL } from 'node:url';
import { operationalScripts, phoneScripts, portalScripts, type Script } from '../../src/site';

/** The source files of a script, relative to the project. */
export function sourcesOf(script: Script): string[] {
  return [script.source].flat().map((source) => `src/${source}.ts`);
}

const isRule = (file: string) => file.startsWith('src/rules/');

/**
 * Writes the types of the scripts' globals in two files: the rules see only each other's, so that a rule that
 * reaches for a page or a store does not compile.
 */
export function writeGlobalTypes(): void {
  const scripts = [...portalScripts, ...phoneScripts, ...operationalScripts];
  const ruleGlobals = new Set(
    scripts.filter((script) => sourcesOf(script).some(isRule)).map((script) => script.global),
  );
  // Sets, because a rule that portal and phone share is listed by both.
  const rules = new Set<string>();
  const others = new Set<string>();
  for (const script of scripts) {
    const { global, form, type } = script;
    if (!global) continue;
    if (type) {
      others.add(`  var ${global}: ${type} | undefined;`);
      continue;
    }
    for (const source of sourcesOf(script)) {
      const lines = isRule(source) ? rules : others;
      const module = `typeof import('${importPath(source)}')`;
      if (form === 'value') {
        lines.add(`  var ${global}: (${module})['default'] | undefined;`);
        continue;
      }
      const members = form === 'adds' ? `Partial<Members<${module}>>` : `Members<${module}>`;
      lines.add(`  interface ${global} extends ${members} {}`);
      (ruleGlobals.has(global) ? rules : others).add(`  var ${global}: ${global} | undefined;`);
    }
  }
  write('src/rules/globals.d.ts', [...rules]);
  write('src/globals.d.ts', [...others]);
}

function importPath(source: string): string {
  const path = relative(isRule(source) ? 'src/rules' : 'src', source).replaceAll('\\', '/');
  return `./${path.replace(/\.ts$/, '')}`;
}

function write(target: string, lines: readonly string[]): void {
  const text = `// Written by the build from src/site.ts.
type Members<T> = { -readonly [K in keyof T]: T[K] };
declare global {
${lines.join('\n')}
}
export {};
`;
  mkdirSync(dirname(target), { recursive: true });
  if (!existsSync(target) || readFileSync(target, 'utf8') !== text) writeFileSync(target, text);
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) writeGlobalTypes();
