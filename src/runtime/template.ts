/*
 * Turns a template's text into a tree of elements and mixed texts, or throws an error that names
 * the line. `nodes` and `element` call each other down the tree, and each leaves the cursor `at`
 * just behind what it has read. The inside of `sc-if` and `sc-for` is skipped at first; a second
 * reader goes through it when `children` is asked for. Positions are offsets in the whole text,
 * which keeps line numbers right inside blocks too.
 */
import { type Expression, parseExpression } from './expression';

/** A text cut at its `{{ }}`. */
export type Mixed = readonly (string | Bound)[];

interface Bound {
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

/**
 * The readers share this expression and its `lastIndex`, so each search sets it first. A `<` with
 * a space behind it stays text, as in `a < b`.
 */
const markup = /<!--[\s\S]*?-->|<![^>]*>|<(\/?)([a-zA-Z][^\s/>]*)/g;
/**
 * Sticky, so nothing between two attributes is skipped unread. A bare value may hold slashes: in
 * `href=/x/>` the value is `/x/` and the tag doesn't close itself.
 */
const attribute = /\s*(?:(\/?>)|([^\s=>/]+)(?:\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s>"']+)))?)/y;
const binding = /\{\{([\s\S]*?)\}\}/g;
const blockEdges = new Map([
  ['sc-if', /<!--[\s\S]*?-->|<(\/?)sc-if\b/g],
  ['sc-for', /<!--[\s\S]*?-->|<(\/?)sc-for\b/g],
]);

/**
 * Reads a template. It is stricter than the browser, which drops or moves blocks that stand in a table or a list of
 * options: here every element is closed by its own end tag or by `/>`.
 */
export function parseTemplate(source: string): readonly TemplateNode[] {
  return new Reader(source, 0, source.length).nodes('');
}

class Reader {
  constructor(
    private readonly source: string,
    private at: number,
    private readonly end: number,
  ) {}

  /** The nodes up to the end tag of `parent` or, for a text that stands by itself, up to its end. */
  nodes(parent: string, closed = parent === ''): TemplateNode[] {
    const nodes: TemplateNode[] = [];
    const start = this.at;
    for (;;) {
      markup.lastIndex = this.at;
      const found = markup.exec(this.source);
      // The search runs over the whole source, so a hit at or beyond `end` belongs to what follows
      // the block.
      const next = found && found.index < this.end ? found : undefined;
      const textEnd = next?.index ?? this.end;
      if (textEnd > this.at) nodes.push(mixed(this.source, this.at, textEnd));
      if (!next) {
        if (!closed) fail(this.source, start, `<${parent}> is not closed`);
        break;
      }
      this.at = textEnd + next[0].length;
      const [, closing, tag] = next;
      if (!tag) continue;
      if (!closing) {
        nodes.push(this.element(tag));
        continue;
      }
      // Inner elements consume their own end tags, so one seen here must be the parent's; a text
      // that stands by itself has none.
      if (closed || tag !== parent) fail(this.source, textEnd, `</${tag}> closes nothing here`);
      this.at = this.source.indexOf('>', this.at) + 1;
      break;
    }
    // Filtering waits until the siblings are complete, since a space is judged by the nodes on
    // both sides of it.
    return parent === 'pre'
      ? nodes
      : nodes.filter((node, place) => !isUnseenSpace(node, place, nodes, parent));
  }

  private element(tag: string): TemplateElement {
    const { source } = this;
    const attributes = new Map<string, Mixed>();
    const empty = this.readAttributes(tag, attributes);
    if (empty || childless.has(tag)) return { tag, attributes, children: [] };
    if (blockEdges.has(tag)) return this.block(tag, attributes);
    if (!textOnly.has(tag)) return { tag, attributes, children: this.nodes(tag) };
    const start = this.at;
    const end = source.indexOf(`</${tag}`, start);
    if (end < 0) fail(source, start, `<${tag}> is not closed`);
    this.at = source.indexOf('>', end) + 1;
    // An empty text would be written into a textarea again with every render.
    if (end === start) return { tag, attributes, children: [] };
    // Code keeps `{{ }}` and `&amp;` as written; in a textarea or a title both are read.
    const isCode = tag === 'script' || tag === 'style';
    return { tag, attributes, children: [isCode ? [source.slice(start, end)] : mixed(source, start, end)] };
  }

  /** Most blocks are screens that a visit never opens, so their inside is read when it is asked for. */
  private block(tag: string, attributes: TemplateElement['attributes']): TemplateElement {
    const { source, at } = this;
    const edge = blockEdges.get(tag) ?? markup;
    edge.lastIndex = at;
    let end = at;
    // Counts only tags of the same name. With one `sc-if` inside another, `depth` goes 1, 2, 1, 0
    // and `end` stops at the outer end tag. A comment leaves group 1 undefined and the depth
    // unchanged.
    for (let depth = 1; depth > 0; ) {
      const found = edge.exec(source);
      if (!found || found.index >= this.end) return fail(source, at, `<${tag}> is not closed`);
      end = found.index;
      if (found[1] !== undefined) depth += found[1] ? -1 : 1;
    }
    this.at = source.indexOf('>', end) + 1;
    let children: readonly TemplateNode[] | undefined;
    return {
      tag,
      attributes,
      get children() {
        // Uses the block's own bounds, as the outer cursor has moved on. `closed` is true because
        // the end tag lies beyond `end`. The result is kept, so later reads give the same nodes.
        children ??= new Reader(source, at, end).nodes(tag, true);
        return children;
      },
    };
  }

  /** Reads on to the end of a start tag; true when the tag closes itself. */
  private readAttributes(tag: string, attributes: Map<string, Mixed>): boolean {
    for (;;) {
      const { source, at } = this;
      attribute.lastIndex = at;
      const found = attribute.exec(source);
      if (!found) return fail(source, at, `<${tag}> is not written out`);
      this.at = attribute.lastIndex;
      const [, end, name = '', double, single, bare] = found;
      if (end) return end === '/>';
      if (attributes.has(name)) fail(source, at, `<${tag}> has "${name}" twice`);
      const value = double ?? single ?? bare ?? '';
      // A quoted value ends one short of the cursor, before its quote: for `id="a"` at offset 0
      // the cursor is 6 and the value runs from 4 to 5.
      const valueEnd = this.at - (bare === undefined && value ? 1 : 0);
      attributes.set(name, mixed(source, valueEnd - value.length, valueEnd));
    }
  }
}

/** White space beside a block never shows, and there are thousands of indentations in a page. */
function isUnseenSpace(
  node: TemplateNode,
  place: number,
  siblings: readonly TemplateNode[],
  parent: string,
): boolean {
  const [space, more] = isElement(node) ? [] : node;
  if (typeof space !== 'string' || more || /[^ \t\r\n]/.test(space)) return false;
  // At either end of the list the parent stands in for the missing neighbour, so the first
  // indentation in a `div` is dropped.
  return [siblings[place - 1], siblings[place + 1]].some((beside) =>
    beside ? isElement(beside) && blocks.has(beside.tag) : blocks.has(parent),
  );
}

function mixed(source: string, start: number, end: number): Mixed {
  const text = source.slice(start, end);
  if (!text.includes('{{')) return [decoded(text, source, start)];
  const parts: (string | Bound)[] = [];
  let at = 0;
  // Gaps of no length add no part, so `{{ a }}` gives one part and `x {{ a }}` two. A `{{` that is
  // never closed finds no match and stays text.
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
  // One pass, so `&amp;lt;` becomes `&lt;` and is not decoded again. An `&` that begins no such
  // reference stays as it is.
  return text.replace(/&(?:#(\d+)|#x([\da-f]+)|([a-z][a-z\d]*));/gi, (whole, decimal, hex, name) => {
    if (decimal) return String.fromCodePoint(Number(decimal));
    if (hex) return String.fromCodePoint(Number.parseInt(hex, 16));
    return characters.get(name) ?? fail(source, at, `write the character itself in place of ${whole}`);
  });
}

function fail(source: string, at: number, reason: string): never {
  throw new Error(`Line ${lineAt(source, at)} of the template: ${reason}`);
}

const lineAt = (source: string, at: number) => source.slice(0, at).split('\n').length;

/** Marks for an authoring tool; no page reads them. */
export const isHint = (name: string): boolean => name.startsWith('hint-') || name === 'data-dc-atomics';

export function loopVariable(loop: TemplateElement): string {
  // `as` counts only when it begins with plain text; without it, or with a binding first, the name
  // is `item`.
  const [name] = loop.attributes.get('as') ?? [];
  return typeof name === 'string' ? name : 'item';
}
