import { createHash } from 'node:crypto';
import { copyFileSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { basename, sep } from 'node:path';
import { transform } from 'esbuild';
import { compareText } from '../../src/common/text';
import { phoneScripts, type Script } from '../../src/site';
import { writePhoneFonts } from './phone-fonts';

const home = 'src/mobile';
const target = 'dist/mobile';

/** The style sheets in load order; each may override those before it. */
const sheets = ['app', 'theme', 'usability', 'desktop', 'course-library', 'course-builder', 'brand'];

/** Writes the phone app's page with its fonts, style sheets and pictures. The scripts already stand there. */
export async function writePhonePage(): Promise<void> {
  mkdirSync(`${target}/fonts`, { recursive: true });
  const styles = [
    await writeSheet('fonts/fonts', await writePhoneFonts(`${target}/fonts`)),
    ...(await Promise.all(sheets.map((name) => writeSheet(name, sourceOf(name))))),
  ];
  const earlyTags = phoneScripts.filter(({ early }) => early).map(tagOf);
  const tags = phoneScripts.filter(({ early }) => !early).map(tagOf);
  const page = readFileSync(`${home}/index.html`, 'utf8')
    .replace('<!-- styles -->', () => styles.join('\n'))
    .replace('<!-- early scripts -->', () => earlyTags.join('\n'))
    .replace('<!-- scripts -->', () => tags.join('\n'));
  writeFileSync(`${target}/index.html`, page);
  for (const file of readdirSync(`${home}/images`))
    copyFileSync(`${home}/images/${file}`, `${target}/${file}`);
}

function tagOf({ name, onDemand }: Script): string {
  const address = `./${stamped(`${name}.js`)}`;
  // A browser fetches no script of a type that it does not know.
  return `<script ${onDemand ? 'type="on-demand" ' : ''}src="${address}"></script>`;
}

/**
 * Styles stand beside their code, in any room. A file named like a sheet is that sheet, and so are the files of
 * `styles/<sheet>/` in the order of their names. All others join `theme`, the shared parts of `ui/` first so that a
 * screen can override them.
 */
export function sourceOf(sheet: string): string {
  const files = readdirSync(home, { recursive: true, encoding: 'utf8' })
    .filter((file) => file.endsWith('.css'))
    .sort((a, b) => Number(isSharedPart(b)) - Number(isSharedPart(a)) || compareText(a, b));
  const own = files.filter((file) => sheetNameOf(file) === sheet);
  const others = sheet === 'theme' ? files.filter((file) => !sheets.includes(sheetNameOf(file))) : [];
  // The colours are the portal's, and so is what stays of them in high contrast.
  const portals = (name: string) => (sheet === 'app' ? [`src/portal/styles/${name}.css`] : []);
  const ours = [...own, ...others].map((file) => `${home}/${file}`);
  const paths = [...portals('tokens'), ...ours, ...portals('contrast')];
  return paths.map((path) => readFileSync(path, 'utf8')).join('\n');
}

function sheetNameOf(file: string): string {
  const [room, folder = '', inFolder] = file.split(sep);
  return room === 'styles' && inFolder ? folder : basename(file, '.css');
}

function isSharedPart(file: string): boolean {
  return file.startsWith(`ui${sep}`);
}

async function writeSheet(name: string, source: string): Promise<string> {
  const { code } = await transform(source, { loader: 'css', minify: true, charset: 'utf8' });
  writeFileSync(`${target}/${name}.css`, code);
  return `<link rel="stylesheet" href="./${stamped(`${name}.css`)}">`;
}

/** The address with a version of its content, so that a new release is fetched afresh. */
function stamped(file: string): string {
  const version = createHash('sha256')
    .update(readFileSync(`${target}/${file}`))
    .digest('hex');
  return `${file}?v=${version.slice(0, 10)}`;
}
