import { createHash } from 'node:crypto';
import { copyFileSync, existsSync, mkdirSync, readdirSync, readFileSync, writeFileSync } from 'node:fs';
import { transform } from 'esbuild';
import { phoneScripts } from '../src/site';
import { sourcesOf } from './globals';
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
  const scripts = phoneScripts
    .filter((script) => sourcesOf(script).length > 0)
    .map(({ name }) => `<script src="./${stamped(`${name}.js`)}"></script>`);
  const page = readFileSync(`${home}/index.html`, 'utf8')
    .replace('<!-- styles -->', () => styles.filter(Boolean).join('\n'))
    .replace('<!-- scripts -->', () => scripts.join('\n'));
  writeFileSync(`${target}/index.html`, page);
  for (const file of readdirSync(`${home}/images`))
    copyFileSync(`${home}/images/${file}`, `${target}/${file}`);
}

function sourceOf(sheet: string): string {
  const own = readText(`${home}/styles/${sheet}.css`);
  // The colours are the portal's; each screen brings its own looks.
  if (sheet === 'app') return readText('src/portal/styles/tokens.css') + own;
  return sheet === 'theme' ? own + stylesIn(`${home}/screens`) : own;
}

function stylesIn(folder: string): string {
  const files = readdirSync(folder).filter((file) => file.endsWith('.css'));
  return files.map((file) => readText(`${folder}/${file}`)).join('\n');
}

function readText(file: string): string {
  return existsSync(file) ? readFileSync(file, 'utf8') : '';
}

async function writeSheet(name: string, source: string): Promise<string> {
  if (!source) return '';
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
