import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { build, transform } from 'esbuild';
import { portalScripts } from '../src/site';
import { sourcesOf } from './globals';
import { checkTemplates } from './template-check';
import { joinTemplates, withParts } from './template-join';

const home = 'src/portal';

/** Writes the portal page: its frame, the scripts of the table, the features' templates and styles, the view model. */
export async function writePortalPage(): Promise<void> {
  const logic = await logicOf(`${home}/component.ts`);
  const features = checkTemplates(logic, templateOf);
  const scripts = portalScripts
    .filter((script) => sourcesOf(script).length > 0)
    .toSorted((a, b) => Number(!a.early) - Number(!b.early))
    .map(({ name, early }) => `<script src="./${name}.js"${early ? '' : ' defer'}></script>`);
  const earlyStart = await scriptOf(`${home}/early-start.ts`);
  const template = joinTemplates(features.map(templateOf));
  const page = readFileSync(`${home}/index.html`, 'utf8')
    .replace(/<script src="\.\/([\w-]+)\.js".*<\/script>\n/g, (tag, name) =>
      existsSync(`dist/lms/${name}.js`) ? tag : '',
    )
    .replace('<!-- scripts -->', () => scripts.join('\n'))
    .replace('<!-- template -->', () =>
      inert('text/x-dc-template', `<div class="ql-page">\n${template}\n</div>`),
    )
    .replace('<!-- early start -->', () => `<script>${earlyStart}</script>`)
    .replace('<!-- logic -->', () =>
      inert('text/x-dc', logic, ` data-dc-script data-props='${previewSize}'`),
    );
  writeFileSync('dist/lms/index.html', page);
  writeFileSync('dist/lms/portal.css', await stylesOf(features));
}

const previewSize = '{"$preview":{"width":1440,"height":960}}';

/** Text that the page carries and the browser neither runs nor parses. */
function inert(type: string, text: string, attributes = ''): string {
  return `<script type="${type}"${attributes}>${text.replace(/<\/(script)/gi, '<\\/$1')}</script>`;
}

async function logicOf(entry: string): Promise<string> {
  const { outputFiles } = await build({
    entryPoints: [entry],
    write: false,
    bundle: true,
    minify: true,
    format: 'iife',
    globalName: 'Page',
    target: 'es2020',
    charset: 'utf8',
    logLevel: 'warning',
  });
  return `${outputFiles[0]?.text ?? ''}var Component=Page.Component;`;
}

async function scriptOf(entry: string): Promise<string> {
  const { outputFiles } = await build({ entryPoints: [entry], write: false, bundle: true, minify: true });
  return outputFiles[0]?.text ?? '';
}

async function stylesOf(features: readonly string[]): Promise<string> {
  const shared = ['tokens', 'base', 'public', 'internal', 'controls', 'lists', 'notebook', 'dialog'].map(
    (name) => readFileSync(`${home}/styles/${name}.css`, 'utf8'),
  );
  const own = features.map((feature) => readBeside(feature, '.css'));
  const { code } = await transform([...shared, ...own].join('\n'), {
    loader: 'css',
    minify: true,
    charset: 'utf8',
  });
  return code;
}

function templateOf(feature: string): string {
  return withParts(readBeside(feature, '.html'), (part) =>
    readFileSync(`${home}/parts/${part}.html`, 'utf8'),
  );
}

function readBeside(feature: string, ending: string): string {
  const file = `${home}/${feature}${ending}`;
  return existsSync(file) ? readFileSync(file, 'utf8') : '';
}
