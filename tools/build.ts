import { cpSync, mkdirSync, readFileSync, rmSync, writeFileSync } from 'node:fs';
import { dirname, relative } from 'node:path';
import { pathToFileURL } from 'node:url';
import { type BuildOptions, build, type Plugin } from 'esbuild';
import { writeCourseTables } from '../demo/courses/write';
import { writeDemo } from '../demo/write';
import {
  cloudProvider,
  operationalRules,
  operationalScripts,
  phoneScripts,
  portalScripts,
  productionScripts,
  runtimeScripts,
  type Script,
} from '../src/site';
import { asciiScript } from './build/ascii';
import { writeCloudLibrary } from './build/cloud-library';
import { writeCourseMaterials } from './build/course-materials';
import { sourcesOf, writeGlobalTypes } from './build/globals';
import { withoutSeedAccounts, writeHostingFolder } from './build/hosting';
import { writeOperationalPage } from './build/operational-page';
import { writePortalPage } from './build/page';
import { writePdfLibrary } from './build/pdf-library';
import { writePhonePage } from './build/phone-page';
import { exportsOf, plainImport } from './build/plain-exports';

/** The options that build every script of one page into one folder of `dist/`. */
function scriptsOf(
  scripts: readonly Script[],
  folder: string,
  edition: string,
  plugins: readonly Plugin[],
): BuildOptions {
  return {
    entryPoints: scripts.map((script) => ({ in: `script:${script.name}`, out: `${folder}${script.name}` })),
    plugins: [classicScripts(scripts), ...plugins],
    outdir: 'dist',
    write: false,
    bundle: true,
    minify: true,
    format: 'iife',
    target: 'es2020',
    charset: 'utf8',
    define: { EDITION: JSON.stringify(edition) },
    logLevel: 'warning',
  };
}

/** Makes of each row a classic script that sets the row's global. */
export function classicScripts(scripts: readonly Script[]): Plugin {
  return {
    name: 'classic-scripts',
    async setup(plugin) {
      const joined = scripts.filter(({ global, form }) => global && form !== 'value');
      const exports = await exportsOf([...new Set(joined.flatMap(sourcesOf))]);
      plugin.onResolve({ filter: /^script:/ }, ({ path }) => ({ path, namespace: 'script' }));
      plugin.onLoad({ filter: /^script:/, namespace: 'script' }, ({ path }) => {
        const script = scripts.find((row) => `script:${row.name}` === path);
        return script
          ? { contents: entryOf(script, exports), resolveDir: process.cwd(), loader: 'js' }
          : null;
      });
    },
  };
}

function entryOf(script: Script, exports: ReadonlyMap<string, readonly string[]>): string {
  const sources = sourcesOf(script);
  if (!script.global) return sources.map((file) => `import './${file}';`).join('\n');
  const target = `globalThis.${script.global}`;
  if (script.form === 'value') return `import value from './${sources[0]}';\n${target} = value;`;
  const imports = sources
    .map((file, index) => plainImport(`part${index}`, `./${file}`, exports.get(file)))
    .join('\n');
  const members = sources.map((_, index) => `...part${index}`).join(', ');
  // Made anew, the global would lack what pages call on it once they have found it.
  if (script.form === 'adds') return `${imports}\nif (${target}) Object.assign(${target}, { ${members} });`;
  return `${imports}\n${target} = { ${members} };`;
}

/** The server loads the rules as modules. This line goes after the bundle, inside which `module` means something else. */
function moduleExport(script: Script | undefined): string {
  if (!script?.global || script.pageOnly) return '';
  return `if(typeof module==='object'&&module)module.exports=globalThis.${script.global};\n`;
}

async function writeScripts(
  scripts: readonly Script[],
  folder: string,
  edition: string,
  ...plugins: Plugin[]
): Promise<void> {
  const { outputFiles = [] } = await build(scriptsOf(scripts, folder, edition, plugins));
  for (const file of outputFiles) {
    const name = relative(`dist/${folder}`, file.path).replaceAll('\\', '/').replace(/\.js$/, '');
    const script = scripts.find((row) => row.name === name);
    const target = script?.file ? `dist/${script.file}.js` : file.path;
    mkdirSync(dirname(target), { recursive: true });
    writeFileSync(target, file.text + moduleExport(script));
  }
}

/** The whole site anew, without what an earlier build may have left. */
export async function buildFreshSite(): Promise<void> {
  rmSync('dist', { recursive: true, force: true });
  await buildSite();
}

export async function buildSite(): Promise<void> {
  writeGlobalTypes();
  writeCourseTables();
  mkdirSync('dist/lms', { recursive: true });
  await writeScripts(runtimeScripts, 'lms/', 'portal');
  await writeScripts(portalScripts, 'lms/', 'portal');
  await writePortalPage();
  await writeCourseMaterials();
  await writeScripts(phoneScripts, 'mobile/', 'phone');
  await writePhonePage();
  writePdfLibrary();
  writeDemo('dist');
  writeFileSync('dist/demo-data.json', asciiScript(readFileSync('dist/demo-data.json', 'utf8')));
  cpSync('assets', 'dist/lms/assets', { recursive: true });
  await writeScripts(productionScripts, 'operational/production/', 'production');
  await writeScripts(operationalRules, 'operational/', 'portal');
  await writeScripts(operationalScripts, 'operational/', 'operational');
  await writeOperationalPage();
  await writeCloudLibrary();
  writeHostingFolder();
  await writeScripts(
    [cloudProvider],
    'hosting/public/operational/production/',
    'production',
    withoutSeedAccounts,
  );
}

if (import.meta.url === pathToFileURL(process.argv[1] ?? '').href) await buildFreshSite();
