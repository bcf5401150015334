/*
 * Assembles the portal's page from a frame and named pieces of text, once for each form. Templates
 * and page logic are built once and shared, while script tags and the early start are made per
 * form. All pieces meet in one record whose keys are the words of the frame's placeholder
 * comments. The filled frame is turned into ASCII, cut into short scripts and written with one
 * minified style sheet beside it.
 */
import { existsSync, mkdirSync, readFileSync, writeFileSync } from 'node:fs';
import { transform } from 'esbuild';
import { hostedFolder } from '../../host/backend/site';
import { portalScripts } from '../../src/site';
import { asciiDocument, inPieces } from './ascii';
import { earlyStart, listFeatures, pageLogic } from './page-logic';
import { withParts } from './template/join';
import { partReader } from './template/parts';
import { splitTemplates } from './template/split';

const home = 'src/portal';

/** What differs between the packaged demo and a real centre's portal. */
interface Form {
  /**
   * Compiled into the early start as the constant `EDITION`.
   */
  readonly edition: 'portal' | 'production';
  readonly folder: string;
  /** Where the table's scripts lie, seen from the page. */
  readonly scriptFolder: string;
  readonly styles: readonly string[];
  /**
   * Keyed by the words of a placeholder. An empty text removes the placeholder, whereas a missing
   * key leaves the comment standing in the page.
   */
  readonly pieces: Readonly<Record<string, string>>;
}

const forms: readonly Form[] = [
  {
    edition: 'portal',
    folder: 'dist/lms',
    scriptFolder: './',
    styles: ['demo'],
    pieces: {
      'media controls': '<script src="./android-media-controls.js" defer></script>',
      mode: '<meta name="quilo-android-mode" content="DEMO-OFFLINE">',
      name: 'Quilo LMS Demo',
      preparing: 'Đang chuẩn bị giao diện và dữ liệu mẫu…',
      reload: 'Có thể bấm Tải lại trên thanh app.',
    },
  },
  {
    edition: 'production',
    folder: `${hostedFolder}/lms`,
    scriptFolder: '../operational/production/',
    styles: [],
    pieces: {
      'media controls': '',
      mode: '',
      name: 'Quilo',
      preparing: 'Đang chuẩn bị giao diện…',
      reload: 'Có thể tải lại trang.',
    },
  },
];

/**
 * Writes the portal page in both its forms: its frame, the scripts of the table, the features' templates and styles, the
 * view model. What belongs to the signed-in areas stands last, behind the point at which a visitor's page is drawn.
 */
export async function writePortalPage(): Promise<void> {
  // `listFeatures` throws where two features claim one name, so a clash stops the build before
  // either form is written.
  const [features, logic] = await Promise.all([listFeatures(), pageLogic()]);
  const { main, later } = splitTemplates(
    features.map(({ name, isArea }) => ({ template: templateOf(name), isArea })),
  );
  const shared = {
    template: inert('text/x-dc-template', `<div class="ql-page">\n${unindented(main)}\n</div>`),
    logic: [
      ...logic.shared.map(carriedModule),
      inert('text/x-dc', logic.main, ` data-dc-script data-props='${previewSize}'`),
    ].join('\n'),
    areas: carriedModule(logic.areas),
    'area templates': later
      .map(({ name, text }) => inert('text/x-dc-include', unindented(text), ` data-name="${name}"`))
      .join('\n'),
  };
  const frame = readFileSync(`${home}/index.html`, 'utf8');
  for (const form of forms) {
    const pieces: Form['pieces'] = { ...shared, ...form.pieces, ...(await scriptsOf(form)) };
    mkdirSync(form.folder, { recursive: true });
    // ASCII comes first: `inPieces` cuts after 16,000 UTF-16 units and could otherwise split a
    // surrogate pair. The replacement is a function because a plain string would have its dollar
    // signs read as patterns.
    writeFileSync(
      `${form.folder}/index.html`,
      inPieces(
        asciiDocument(frame.replace(/<!-- ([\w ]+) -->/g, (comment, name) => pieces[name] ?? comment)),
      ),
    );
    writeFileSync(
      `${form.folder}/portal.css`,
      await stylesOf(
        form,
        features.map(({ name }) => name),
      ),
    );
  }
}

async function scriptsOf({ edition, scriptFolder }: Form): Promise<Form['pieces']> {
  // For `support` the demo gets `./support.js`, the production form
  // `../operational/production/support.js`.
  const tag = (name: string, attributes = '') =>
    `<script src="${scriptFolder}${name}.js"${attributes}></script>`;
  const start = await earlyStart(edition);
  return {
    runtime: tag('support'),
    scripts: portalScripts.flatMap(({ name, early }) => (early ? [] : tag(name, ' defer'))).join('\n'),
    'early scripts': portalScripts.flatMap(({ name, early }) => (early ? tag(name) : [])).join('\n'),
    ...Object.fromEntries(start.map(({ name, text }) => [name, `<script>${text}</script>`])),
  };
}

/**
 * Stands in a single-quoted attribute, so its double quotes need no escape, but an apostrophe
 * would end it.
 */
const previewSize = '{"$preview":{"width":1440,"height":960}}';

function carriedModule({ name, text }: { name: string; text: string }): string {
  return inert('text/x-dc-module', text, ` data-name="${name}"`);
}

/** Indentation can go: no template has a text in which it would show. */
const unindented = (template: string) => template.replace(/\n[ \n]+/g, '\n');

/** Text that the page carries and the browser neither runs nor parses. */
function inert(type: string, text: string, attributes = ''): string {
  // A closing script tag within the text would end the element early, so a backslash goes before
  // its slash; a JavaScript string reads both the same. `$1` keeps the tag's case.
  return `<script type="${type}"${attributes}>${text.replace(/<\/(script)/gi, '<\\/$1')}</script>`;
}

async function stylesOf(form: Form, features: readonly string[]): Promise<string> {
  const shared = [
    'tokens',
    'base',
    'contrast',
    'public',
    'internal',
    'controls',
    'lists',
    'notebook',
    'dialog',
    ...form.styles,
  ].map((name) => readFileSync(`${home}/styles/${name}.css`, 'utf8'));
  // The features' sheets follow the shared ones in feature order, so at equal specificity a
  // feature overrides the base.
  const own = features.map((feature) => readBeside(feature, '.css'));
  const { code } = await transform([...shared, ...own].join('\n'), {
    loader: 'css',
    minify: true,
    charset: 'utf8',
  });
  return code;
}

function templateOf(feature: string): string {
  return withParts(readBeside(feature, '.html'), partReader(home));
}

function readBeside(feature: string, ending: string): string {
  const file = `${home}/${feature}${ending}`;
  // A feature may have no template or no sheet of its own; it then adds empty text.
  return existsSync(file) ? readFileSync(file, 'utf8') : '';
}
