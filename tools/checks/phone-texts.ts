/** Finds the Vietnamese texts that the phone can show, by reading the code that its scripts are built from. */
import { readFileSync } from 'node:fs';
import { type AnyNode, parse, type TemplateLiteral } from 'acorn';
import { ancestor } from 'acorn-walk';
import { build } from 'esbuild';
import { type DefaultTreeAdapterTypes, parseFragment } from 'parse5';
import { phoneScripts } from '../../src/site';
import { classicScripts } from '../build';

interface PhoneText {
  /** With `{}` wherever the code puts a value in. */
  readonly text: string;
  readonly file: string;
}

const accented = /[À-ÃÈ-ÊÌÍÒ-ÕÙÚÝà-ãè-êìíò-õùúýĂăĐđĨĩŨũƠơƯưẠ-ỹ]/;
const unaccented =
  /(^|[\s–])(anh|ca|xem|nghe|trang|sau|sao|cho|con|ghi|danh|giao|quay|tin|chung|xong|theo|trong)(\s|$)/i;

export function isVietnamese(text: string): boolean {
  return accented.test(text) || (unaccented.test(text) && /[A-Z\s]/.test(text));
}

/** `besides` are files and folders whose texts are not the app's own words. */
export async function phoneTexts(besides: readonly string[] = []): Promise<PhoneText[]> {
  const found = new Map<string, PhoneText>();
  for (const one of [...(await bundles()).flatMap(textsInBundle), ...textsOfPage()]) {
    const counts = isVietnamese(one.text) && !besides.some((path) => one.file.startsWith(path));
    if (counts && !found.has(one.text)) found.set(one.text, one);
  }
  return [...found.values()];
}

/** Bundled, so that only what the phone uses is left. The shared demo's server counts too: the phone shows its texts. */
async function bundles(): Promise<string[]> {
  const { outputFiles } = await build({
    entryPoints: [
      ...phoneScripts.map(({ name }) => ({ in: `script:${name}`, out: name })),
      { in: 'host/shared-demo/server.ts', out: 'server' },
    ],
    plugins: [classicScripts(phoneScripts)],
    define: { EDITION: '"phone"' },
    packages: 'external',
    platform: 'node',
    format: 'esm',
    outdir: 'dist',
    charset: 'utf8',
    bundle: true,
    write: false,
  });
  return outputFiles.map(({ text }) => text);
}

function textsInBundle(bundle: string): PhoneText[] {
  // The bundler names each module in a comment above it.
  const modules = [...bundle.matchAll(/^\/\/ (\S+)$/gm)].reverse();
  const texts: PhoneText[] = [];
  const note = (node: AnyNode, _: unknown, path: AnyNode[]) => {
    if (isPartOfLonger(path)) return;
    const file = modules.find(({ index }) => index < node.start)?.[1] ?? '';
    texts.push(...textsOf(node, path.at(-2)).map((text) => ({ text, file })));
  };
  const program = parse(bundle, { ecmaVersion: 'latest', sourceType: 'module' });
  ancestor(program, { Literal: note, TemplateLiteral: note });
  return texts;
}

function textsOfPage(): PhoneText[] {
  const file = 'src/mobile/index.html';
  return shownIn(parseFragment(readFileSync(file, 'utf8'))).map((text) => ({ text, file }));
}

function textsOf(node: AnyNode, parent: AnyNode | undefined): string[] {
  const isMarkup = parent?.type === 'TaggedTemplateExpression';
  return wordings(node)
    .flatMap((wording) => (isMarkup ? shownIn(parseFragment(wording)).map(withoutIcons) : [wording]))
    .map((text) => text.trim().replace(/\s+/g, ' '));
}

/** In markup, a value that touches the start of a label is its icon. */
function withoutIcons(text: string): string {
  return text.replace(/^\s*(\{\}\s*)*\{\}(?=\p{Lu})/u, '');
}

/** A plain text inside a template is read with that template. */
function isPartOfLonger(path: readonly AnyNode[]): boolean {
  const above = path.slice(0, -1).reverse();
  const holder = above.findIndex(({ type }) => type !== 'ConditionalExpression');
  return above[holder]?.type === 'TemplateLiteral' && above[holder + 1]?.type !== 'TaggedTemplateExpression';
}

/** These write an element, which cuts the text around it in two. The bundler may number their names. */
const elementMakers = /^(own|badge|icon|wordmark|dotted)\d*$/;

/** Every way in which an expression may read. */
function wordings(node: AnyNode): string[] {
  if (node.type === 'Literal') return [typeof node.value === 'string' ? node.value : '{}'];
  if (node.type === 'TemplateLiteral') return filledIn(node);
  if (node.type === 'ConditionalExpression')
    return [...wordings(node.consequent), ...wordings(node.alternate)];
  const maker = node.type === 'CallExpression' && node.callee.type === 'Identifier' ? node.callee.name : '';
  return [elementMakers.test(maker) ? '<br>' : '{}'];
}

/** Each value takes all its wordings in turn while the others keep their first: all combinations would be thousands. */
function filledIn({ quasis, expressions }: TemplateLiteral): string[] {
  const values = expressions.map(wordings);
  const reading = (varied: number, wording: string) =>
    quasis
      .map(({ value }, place) => `${value.cooked}${place === varied ? wording : (values[place]?.[0] ?? '')}`)
      .join('');
  return [reading(-1, ''), ...values.flatMap((all, place) => all.slice(1).map((one) => reading(place, one)))];
}

const spokenAttributes = ['aria-label', 'placeholder', 'title'];

function shownIn(node: DefaultTreeAdapterTypes.Node): string[] {
  if ('value' in node) return [node.value];
  const attributes = 'attrs' in node ? node.attrs.filter(({ name }) => spokenAttributes.includes(name)) : [];
  const children = 'childNodes' in node ? node.childNodes : [];
  return [...attributes.map(({ value }) => value), ...children.flatMap(shownIn)];
}

/** The texts that stay partly Vietnamese when their holes are filled. */
export function untranslated(texts: readonly PhoneText[], translate: (text: string) => string): PhoneText[] {
  // A value that touches a word is an ending that may be absent, and has an entry of its own.
  const samples = (text: string) => [text, text.replace(/(?<=[\p{L}}])\{\}/gu, '')];
  const isKnown = (sample: string) => !isVietnamese(translate(sample.replaceAll('{}', '7')));
  return texts.filter(({ text }) => !samples(text).some(isKnown));
}
