import { existsSync, readFileSync, writeFileSync } from 'node:fs';
import { transform } from 'esbuild';
import { portalScripts } from '../src/site';
import { sourcesOf } from './globals';
import { earlyStart, listFeatures, pageLogic } from './page-logic';
import { withParts } from './template-join';
import { splitTemplates } from './template-split';

const home = 'src/portal';

/**
 * Writes the portal page: its frame, the scripts of the table, the features' templates and styles, the view model. What
 * belongs to the signed-in areas stands last, behind the point at which a visitor's page is drawn.
 */
export async function writePortalPage(): Promise<void> {
  const [features, logic, start] = await Promise.all([listFeatures(), pageLogic(), earlyStart()]);
  const { main, later } = splitTemplates(
    features.map(({ name, isArea }) => ({ template: templateOf(name), isArea })),
  );
  const scripts = portalScripts.filter((script) => sourcesOf(script).length > 0);
  const pieces: Readonly<Record<string, readonly string[]>> = {
    scripts: scripts
      .filter(({ early }) => !early)
      .map(({ name }) => `<script src="./${name}.js" defer></script>`),
    'early scripts': scripts
      .filter(({ early }) => early)
      .map(({ name }) => `<script src="./${name}.js"></script>`),
    template: [inert('text/x-dc-template', `<div class="ql-page">\n${main}\n</div>`)],
    logic: [
      ...logic.shared.map(carriedModule),
      inert('text/x-dc', logic.main, ` data-dc-script data-props='${previewSize}'`),
    ],
    ...Object.fromEntries(start.map(({ name, text }) => [name, [`<script>${text}</script>`]])),
    areas: [
      carriedModule(logic.areas),
      ...later.map(({ name, text }) => inert('text/x-dc-include', text, ` data-name="${name}"`)),
    ],
  };
  const page = readFileSync(`${home}/index.html`, 'utf8')
    .replace(/<script src="\.\/([\w-]+)\.js".*<\/script>\n/g, (tag, name) =>
      existsSync(`dist/lms/${name}.js`) ? tag : '',
    )
    .replace(/<!-- ([\w ]+) -->/g, (comment, name) => pieces[name]?.join('\n') ?? comment);
  writeFileSync('dist/lms/index.html', page);
  writeFileSync('dist/lms/portal.css', await stylesOf(features.map(({ name }) => name)));
}

const previewSize = '{"$preview":{"width":1440,"height":960}}';

function carriedModule({ name, text }: { name: string; text: string }): string {
  return inert('text/x-dc-module', text, ` data-name="${name}"`);
}

/** Text that the page carries and the browser neither runs nor parses. */
function inert(type: string, text: string, attributes = ''): string {
  return `<script type="${type}"${attributes}>${text.replace(/<\/(script)/gi, '<\\/$1')}</script>`;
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
