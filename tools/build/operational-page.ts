/*
 * Builds the folder `dist/operational` from style sources and settings. The sheets and the JSON
 * contents are gathered in two objects whose keys become file names; one loop minifies and writes
 * the sheets, another writes the configuration. The page and the logo are copied unchanged.
 */
import { copyFileSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { transform } from 'esbuild';
import { hidingRules } from '../../src/operational/write-only';
import { cloudProject, cloudWebApp, keyReferenceProof } from '../../src/settings';
import { productionScripts } from '../../src/site';
import { writePhoneFonts } from './phone-fonts';
import { sourceOf } from './phone-page';

const home = 'src/operational';
const target = 'dist/operational';

/**
 * With `keyReferenceProof` undefined, `materialReferenceKeyReady` is false and JSON.stringify
 * leaves the proof's own key out of the file.
 */
const configuration = {
  'firebase-config': { ...cloudWebApp, databaseURL: '', projectId: cloudProject },
  'production-load-order': productionScripts.map(({ name }) => `${name}.js`),
  'operational-settings': {
    policy: 'read-only',
    capabilities: { materialReferenceKeyReady: keyReferenceProof !== undefined },
    keyReferenceProof,
  },
};

/** Writes the read-only window's page with its configuration files and the phone's fonts and styles. */
export async function writeOperationalPage(): Promise<void> {
  mkdirSync(`${target}/fonts`, { recursive: true });
  // The font sheet addresses its files as `./`, so its key must put it in their folder. The
  // appended `hidingRules` come last and win at equal specificity.
  const sheets = {
    'fonts/fonts': await writePhoneFonts(`${target}/fonts`),
    app: ['app', 'theme', 'brand'].map(sourceOf).join('\n'),
    operational: readFileSync(`${home}/operational.css`, 'utf8') + hidingRules,
  };
  for (const [name, source] of Object.entries(sheets)) {
    const { code } = await transform(source, { loader: 'css', minify: true, charset: 'utf8' });
    writeFileSync(`${target}/${name}.css`, code);
  }
  for (const [name, content] of Object.entries(configuration)) {
    writeFileSync(`${target}/${name}.json`, `${JSON.stringify(content, null, 2)}\n`);
  }
  copyFileSync(`${home}/index.html`, `${target}/index.html`);
  copyFileSync('src/mobile/images/quilo-logo.png', `${target}/quilo-logo.png`);
}
