import { type Expression, parseExpression } from './expression';

/** A text cut at its `{{ }}`. */
export type Mixed = readonly (string | Bound)[];

export interface Bound {
  readonly expression: Expression;
  /** Where it stands in the template's text. */
  readonly at: number;
}

export interface TemplateElement {
  readonly tag: string;
  readonly attributes: ReadonlyMap<string, Mixed>;
  readonly children: readonly TemplateNode[];
}

export type TemplateNode = TemplateElement | Mixed;

export function isElement(node: TemplateNode | undefined): node is TemplateElement {
  return node !== undefined && 'tag' in node;
}

const words = (text: string): ReadonlySet<string> => new Set(text.split(' '));
const childless = words('area base br col embed hr img input link meta source track wbr');
const textOnly = words('script style textarea title');
const blocks = words(
  'address article aside blockquote body caption col colgroup dd details dialog div dl dt fieldset figcaption ' +
    'figure footer form h1 h2 h3 h4 h5 h6 header hr legend li main menu nav ol optgroup option p section select ' +
    'summary table tbody td tfoot th thead tr ul',
);
const characters = new Map([
  ['amp', '&'],
  ['lt', '<'],
  ['gt', '>'],
  ['quot', '"'],
  ['apos', "'"],
  ['nbsp', '\u00a0'],
]);

const markup = /<!--[\s\S]*?-->|<![^>]*>|<(\/?)([a-zA-Z][^\s/>]*)/g;
const attribute = /\s*(?:(\/?>)|([^\s=>/]+)(?:\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s>"']+)))?)/y;
const binding = /\{\{([\s\S]*?)\}\}/g;

interface OpenElement extends TemplateElement {
  readonly attributes: Map<string, Mixed>;
  readonly children: TemplateNode[];
  readonly at: number;
}

/**
 * Reads a template. It is stricter than the browser, which drops or moves blocks that stand in a table or a list of
 * options: here every element is closed by its own end tag or by `/>`.
 */
export function parseTemplate(source: string): readonly TemplateNode[] {
  const top: OpenElement = { tag: '', attributes: new Map(), children: [], at: 0 };
  const outer: OpenElement[] = [];
  let parent = top;
  let at = 0;

  const text = (end: number, element = parent) => {
    if (end > at) element.children.push(mixed(source, at, end));
  };
  for (;;) {
    markup.lastIndex = at;
    const found = markup.exec(source);
    text(found?.index ?? source.length);
    if (!found) break;
    at = found.index + found[0].length;
    const [, closing, tag] = found;
    if (!tag) continue;
    if (closing) {
      if (tag !== parent.tag)
        fail(
          source,
          found.index,
          `</${tag}> stands where ${parent.tag ? `</${parent.tag}>` : 'nothing'} is due`,
        );
      at = source.indexOf('>', at) + 1;
      parent = close(parent, outer);
      continue;
    }
    const element: OpenElement = { tag, attributes: new Map(), children: [], at: found.index };
    parent.children.push(element);
    const empty = readAttributes(source, at, element);
    at = attribute.lastIndex;
    if (empty || childless.has(tag)) continue;
    outer.push(parent);
    parent = element;
    if (!textOnly.has(tag)) continue;
    const end = source.indexOf(`</${tag}`, at);
    if (end < 0) break;
    if (tag === 'script' || tag === 'style') element.children.push([source.slice(at, end)]);
    else text(end);
    at = end;
  }
  if (parent !== top) fail(source, parent.at, `<${parent.tag}> is not closed`);
  close(top, outer);
  return top.children;
}

/** Reads on to the end of a start tag; true when the tag closes itself. */
function readAttributes(source: string, start: number, element: OpenElement): boolean {
  attribute.lastIndex = start;
  for (;;) {
    const at = attribute.lastIndex;
    const found = attribute.exec(source);
    if (!found) return fail(source, at, `<${element.tag}> is not written out`);
    const [whole, end, name = '', double, single, bare] = found;
    if (end) return end === '/>';
    if (element.attributes.has(name)) fail(source, at, `<${element.tag}> has "${name}" twice`);
    const value = double ?? single ?? bare ?? '';
    const from = at + whole.length - value.length - (bare === undefined && value ? 1 : 0);
    element.attributes.set(name, mixed(source, from, from + value.length));
  }
}

function mixed(source: string, start: number, end: number): Mixed {
  const text = source.slice(start, end);
  if (!text.includes('{{')) return [decoded(text, source, start)];
  const parts: (string | Bound)[] = [];
  let at = 0;
  for (const found of text.matchAll(binding)) {
    if (found.index > at) parts.push(decoded(text.slice(at, found.index), source, start + at));
    at = found.index + found[0].length;
    const place = start + found.index;
    try {
      parts.push({ expression: parseExpression(found[1] ?? ''), at: place });
    } catch (error) {
      fail(source, place, error instanceof Error ? error.message : String(error));
    }
  }
  if (at < text.length) parts.push(decoded(text.slice(at), source, start + at));
  return parts;
}

function decoded(text: string, source: string, at: number): string {
  if (!text.includes('&')) return text;
  return text.replace(/&(?:#(\d+)|#x([\da-f]+)|([a-z][a-z\d]*));/gi, (whole, decimal, hex, name) => {
    if (decimal) return String.fromCodePoint(Number(decimal));
    if (hex) return String.fromCodePoint(Number.parseInt(hex, 16));
    return characters.get(name) ?? fail(source, at, `write the character itself in place of ${whole}`);
  });
}

function close(element: OpenElement, outer: OpenElement[]): OpenElement {
  if (element.tag !== 'pre') dropUnseenSpace(element);
  return outer.pop() ?? element;
}

/** White space beside a block never shows, and there are thousands of indentations in a page. */
function dropUnseenSpace({ tag, children }: OpenElement): void {
  const isBlock = (node: TemplateNode | undefined) =>
    node ? isElement(node) && blocks.has(node.tag) : blocks.has(tag);
  const kept = children.filter(
    (node, index) =>
      isElement(node) ||
      node.some((part) => typeof part !== 'string' || /[^ \t\r\n]/.test(part)) ||
      !(isBlock(children[index - 1]) || isBlock(children[index + 1])),
  );
  children.splice(0, children.length, ...kept);
}

function fail(source: string, at: number, reason: string): never {
  throw new Error(`Line ${lineAt(source, at)} of the template: ${reason}`);
}

const lineAt = (source: string, at: number) => source.slice(0, at).split('\n').length;

export interface BindingUse {
  /** The member of the view that is read; variables of `sc-for` are no members and left out. */
  readonly name: string;
  readonly line: number;
}

/** Every reading of the view in a template, in the order of its text. */
export function bindingsOf(source: string): readonly BindingUse[] {
  const uses: BindingUse[] = [];
  let [line, counted] = [1, 0];
  const expression = (read: Expression, at: number, variables: readonly string[]): void => {
    if (read.kind === 'not') expression(read.of, at, variables);
    if (read.kind === 'equal') for (const side of [read.left, read.right]) expression(side, at, variables);
    if (read.kind !== 'path') return;
    const [name = ''] = read.path;
    if (variables.includes(name)) return;
    line += lineAt(source.slice(counted, at), at) - 1;
    counted = at;
    uses.push({ name, line });
  };
  const value = (parts: Mixed, variables: readonly string[]) => {
    for (const part of parts) if (typeof part !== 'string') expression(part.expression, part.at, variables);
  };
  const visit = (nodes: readonly TemplateNode[], variables: readonly string[]) => {
    for (const node of nodes) {
      if (!isElement(node)) {
        value(node, variables);
        continue;
      }
      for (const [name, parts] of node.attributes) if (!isHint(name)) value(parts, variables);
      visit(node.children, node.tag === 'sc-for' ? [...variables, loopVariable(node)] : variables);
    }
  };
  visit(parseTemplate(source), []);
  return uses;
}

/** Marks for an authoring tool; no page reads them. */
export const isHint = (name: string): boolean => name.startsWith('hint-') || name === 'data-dc-atomics';

export function loopVariable(loop: TemplateElement): string {
  const [name] = loop.attributes.get('as') ?? [];
  return typeof name === 'string' ? name : 'item';
}
