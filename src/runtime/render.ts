import { fields, list } from '../common/record';
import { text } from '../common/text';
import type { Attributes } from './attributes';
import { carriedTemplate } from './carried';
import { childrenOf, type Draw, type Drawn, element, group, keyOf, type Read, renewed } from './drawn';
import { type Expression, namesIn } from './expression';
import { holdsEntry } from './fields';
import { type Pass, Section } from './section';
import {
  isElement,
  isHint,
  loopVariable,
  type Mixed,
  type TemplateElement,
  type TemplateNode,
} from './template';

/** Where a node stands in its template. */
interface Around {
  /** The outermost first. */
  readonly loops: readonly Loop[];
  readonly section: Section;
}

interface Loop {
  readonly variable: string;
  /** The names of the view that its list comes from. */
  readonly sources: readonly string[];
}

/**
 * Makes the template ready once; the returned function draws it from a view as often as the page changes. Told which
 * names have `changed`, it leaves alone what reads none of them.
 */
export function compile(
  nodes: readonly TemplateNode[],
): (view: object, changed?: readonly string[]) => Drawn {
  const pass: Pass = {};
  const draw = drawGroup(nodes, { loops: [], section: new Section(pass) });
  let last: Drawn;
  return (view, changed) => {
    pass.changed = changed;
    last = draw([view], 0, last);
    return last;
  };
}

/** Every node keeps its place among its siblings, so that a hidden screen never lends its elements to another. */
function drawGroup(nodes: readonly TemplateNode[], around: Around): Draw {
  return grouped(nodes.map((node) => drawNode(node, around)));
}

function grouped(draws: readonly Draw[]): Draw {
  return (scope, key, last) => group(key, renewed<Drawn>(draws, scope, childrenOf(last)), last);
}

function drawNode(node: TemplateNode, around: Around): Draw {
  if (!isElement(node)) return drawText(node, around);
  if (node.tag === 'sc-if') return inSection(around, (within) => drawCondition(node, within));
  if (node.tag === 'sc-for') return drawLoop(node, around);
  if (node.tag === 'sc-include') return drawIncluded(node, around);
  // Preact passes over an unchanged group, but looks into every element. A group around each would cost more than it saves.
  const isFork = node.children.filter(isElement).length > 1;
  const drawn = (within: Around) =>
    isFork ? grouped([drawElement(node, within)]) : drawElement(node, within);
  if (!isFixed(node)) return isFork ? inSection(around, drawn) : drawn(around);
  const draw = drawn(around);
  return (scope, key, last) => last ?? draw(scope, key, last);
}

/** A loop's rows belong to the section that the loop stands in: they change with its list. */
function inSection(around: Around, drawn: (within: Around) => Draw): Draw {
  if (around.loops.length > 0) return drawn(around);
  const section = around.section.inner();
  return section.spared(drawn({ ...around, section }));
}

function drawText(parts: Mixed, around: Around): Draw {
  if (isFixed(parts)) {
    const fixed = parts.join('');
    return () => fixed;
  }
  const read = reader(parts, around);
  return (scope) => {
    const value = read(scope);
    return typeof value === 'boolean' ? '' : text(value);
  };
}

/** The inside of a block, made ready when it first shows: of forty screens a visitor opens a few. */
function drawInside(block: TemplateElement, around: Around): Draw {
  let draw: Draw | undefined;
  return (scope, key, last) => {
    if (!draw) {
      const [only, more] = block.children;
      draw = isElement(only) && !more ? drawNode(only, around) : drawGroup(block.children, around);
    }
    return draw(scope, key, last);
  };
}

function drawIncluded(place: TemplateElement, around: Around): Draw {
  return drawInside(
    { ...place, children: carriedTemplate(place.attributes.get('name')?.join('') ?? '') },
    around,
  );
}

function drawCondition(block: TemplateElement, around: Around): Draw {
  const shows = reader(block.attributes.get('value') ?? [], around);
  const inside = drawInside(block, around);
  // A last `null` says "hidden" of this block only: a block inside must not take it for its own and stay away.
  return (scope, key, last) => (shows(scope) ? inside(scope, key, last ?? undefined) : null);
}

function drawLoop(block: TemplateElement, around: Around): Draw {
  const source = block.attributes.get('list') ?? [];
  const items = reader(source, around);
  const loop = { variable: loopVariable(block), sources: sourcesOf(source, around) };
  const row = drawInside(block, { ...around, loops: [...around.loops, loop] });
  return (scope, key, last) => {
    const before = childrenOf(last);
    const lastRows = new Map(before.map((drawn) => [keyOf(drawn), drawn]));
    const rows = list(items(scope)).map((item, place) => {
      const own = rowKey(item) ?? place;
      const lastRow = lastRows.get(own);
      // Two rows with one key must not share their handlers.
      lastRows.delete(own);
      return row([...scope, item], own, lastRow);
    });
    const isSame = rows.length === before.length && rows.every((drawn, place) => drawn === before[place]);
    return group(key, isSame ? before : rows, last);
  };
}

/** A row keeps its elements, and what someone has typed there, when the list around it changes. */
function rowKey(item: unknown): string | undefined {
  const { id, key, uid } = fields(item);
  const own = [id, key, uid].find((name) => name !== undefined && name !== null && name !== '');
  return own === undefined ? undefined : `=${own}`;
}

function isFixed(node: TemplateNode): boolean {
  if (!isElement(node)) return node.every((part) => typeof part === 'string');
  if (node.tag.startsWith('sc-')) return false;
  return [...node.attributes.values()].every(isFixed) && node.children.every(isFixed);
}

function drawElement({ tag, attributes, children }: TemplateElement, around: Around): Draw {
  const own = [...attributes].filter(([name]) => !isHint(name));
  const events = own
    .filter(([name]) => isEvent(name))
    .map(([name, parts]) => [eventName(name), reader(parts, around)] as const);
  const written = own.filter(([name]) => !isEvent(name));
  // The value comes last: a slider without its limits would cut it.
  const bound = written
    .filter(([, parts]) => !isFixed(parts))
    .sort(([a], [b]) => Number(a === 'value') - Number(b === 'value'));
  const reads = bound.map(([, parts]) => reader(parts, around));
  const boundNames = bound.map(([name]) => name);
  const isField = holdsEntry(tag, boundNames);
  const names: Attributes = {
    fixed: written.filter(([, parts]) => isFixed(parts)).map(([name, parts]) => [name, parts.join('')]),
    bound: boundNames,
    wiring: {
      answers: events.map(([name]) => name.slice(2)).filter((name) => /^(?:input|change|click)$/.test(name)),
      sources: isField ? [...new Set(own.flatMap(([, parts]) => sourcesOf(parts, around)))] : [],
    },
  };
  const inside = children.map((child) => drawNode(child, around));
  const shape = { tag, names, reads, events, inside, isField };
  return (scope, key, last) => element(shape, scope, key, last);
}

const isEvent = (name: string) => /^on/i.test(name);

/** Focus and its loss are heard on the elements around a field as well. */
const eventNames = new Map([
  ['onfocus', 'onfocusin'],
  ['onblur', 'onfocusout'],
  ['ondoubleclick', 'ondblclick'],
]);

function eventName(attribute: string): string {
  const name = attribute.toLowerCase();
  return eventNames.get(name) ?? name;
}

function reader(parts: Mixed, around: Around): Read {
  const reads = parts.map((part) =>
    typeof part === 'string' ? () => part : evaluator(part.expression, around),
  );
  const [only, more] = reads;
  return only && !more ? only : (scope) => reads.map((read) => text(read(scope))).join('');
}

function evaluator(expression: Expression, around: Around): Read {
  switch (expression.kind) {
    case 'literal':
      return () => expression.value;
    case 'not': {
      const read = evaluator(expression.of, around);
      return (scope) => !read(scope);
    }
    case 'equal': {
      const [left, right] = [evaluator(expression.left, around), evaluator(expression.right, around)];
      return (scope) => left(scope) === right(scope);
    }
    case 'path':
      return pathReader(expression.path, around);
  }
}

/** Most paths are a name of the view or a field of a row, and a page reads thousands of them in a render. */
function pathReader(path: readonly string[], around: Around): Read {
  const [first = ''] = path;
  const place = around.loops.map(({ variable }) => variable).lastIndexOf(first) + 1;
  if (place === 0) around.section.reads(first);
  const names = place > 0 ? path.slice(1) : path;
  const [outer = '', inner = ''] = names;
  if (names.length === 1) return (scope) => member(scope[place], outer);
  if (names.length === 2) return (scope) => member(member(scope[place], outer), inner);
  return (scope) => names.reduce(member, scope[place]);
}

/** The names of the view that these parts come from, also by way of a loop's variable. */
function sourcesOf(parts: Mixed, { loops }: Around): string[] {
  return parts
    .flatMap((part) => (typeof part === 'string' ? [] : namesIn(part.expression)))
    .flatMap((name) => loops.filter(({ variable }) => variable === name).pop()?.sources ?? name);
}

function member(value: unknown, name: string): unknown {
  return value === null || value === undefined ? undefined : Object(value)[name];
}
