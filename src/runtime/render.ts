import { fields, list } from '../common/record';
import { text } from '../common/text';
import type { Attributes } from './attributes';
import { carriedTemplate } from './carried';
import { childrenOf, type Draw, type Drawn, element, group, keyOf, type Read, renewed } from './drawn';
import type { Expression } from './expression';
import { holdsEntry } from './fields';
import {
  isElement,
  isHint,
  loopVariable,
  type Mixed,
  type TemplateElement,
  type TemplateNode,
} from './template';

/** Makes the template ready once; the returned function draws it from a view as often as the page changes. */
export function compile(nodes: readonly TemplateNode[]): (view: object) => Drawn {
  const draw = drawGroup(nodes, []);
  let last: Drawn;
  return (view) => {
    last = draw([view], 0, last);
    return last;
  };
}

/** Every node keeps its place among its siblings, so that a hidden screen never lends its elements to another. */
function drawGroup(nodes: readonly TemplateNode[], loops: readonly string[]): Draw {
  return grouped(nodes.map((node) => drawNode(node, loops)));
}

function grouped(draws: readonly Draw[]): Draw {
  return (scope, key, last) => group(key, renewed<Drawn>(draws, scope, childrenOf(last)), last);
}

function drawNode(node: TemplateNode, loops: readonly string[]): Draw {
  if (!isElement(node)) return drawText(node, loops);
  if (node.tag === 'sc-if') return drawCondition(node, loops);
  if (node.tag === 'sc-for') return drawLoop(node, loops);
  if (node.tag === 'sc-kept') return drawKept(node, loops);
  if (node.tag === 'sc-include') return drawIncluded(node, loops);
  // Preact passes over an unchanged group, but looks into every element. A group around each would cost more than it saves.
  const isFork = node.children.filter(isElement).length > 1;
  const draw = isFork ? grouped([drawElement(node, loops)]) : drawElement(node, loops);
  return isFixed(node) ? (scope, key, last) => last ?? draw(scope, key, last) : draw;
}

function drawText(parts: Mixed, loops: readonly string[]): Draw {
  if (isFixed(parts)) {
    const fixed = parts.join('');
    return () => fixed;
  }
  const read = reader(parts, loops);
  return (scope) => {
    const value = read(scope);
    return typeof value === 'boolean' ? '' : text(value);
  };
}

/** The inside of a block, made ready when it first shows: of forty screens a visitor opens a few. */
function drawInside(block: TemplateElement, loops: readonly string[]): Draw {
  let draw: Draw | undefined;
  return (scope, key, last) => {
    if (!draw) {
      const [only, more] = block.children;
      draw = isElement(only) && !more ? drawNode(only, loops) : drawGroup(block.children, loops);
    }
    return draw(scope, key, last);
  };
}

function drawIncluded(place: TemplateElement, loops: readonly string[]): Draw {
  return drawInside(
    { ...place, children: carriedTemplate(place.attributes.get('name')?.join('') ?? '') },
    loops,
  );
}

function drawCondition(block: TemplateElement, loops: readonly string[]): Draw {
  const shows = reader(block.attributes.get('value') ?? [], loops);
  const inside = drawInside(block, loops);
  return (scope, key, last) => (shows(scope) ? inside(scope, key, last) : null);
}

/** Stays as it was drawn while its condition holds, and reads nothing meanwhile. */
function drawKept(block: TemplateElement, loops: readonly string[]): Draw {
  const isKept = reader(block.attributes.get('while') ?? [], loops);
  const inside = drawInside(block, loops);
  return (scope, key, last) => (last && isKept(scope) ? last : inside(scope, key, last));
}

function drawLoop(block: TemplateElement, loops: readonly string[]): Draw {
  const items = reader(block.attributes.get('list') ?? [], loops);
  const row = drawInside(block, [...loops, loopVariable(block)]);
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

function drawElement({ tag, attributes, children }: TemplateElement, loops: readonly string[]): Draw {
  const own = [...attributes].filter(([name]) => !isHint(name));
  const events = own
    .filter(([name]) => isEvent(name))
    .map(([name, parts]) => [eventName(name), reader(parts, loops)] as const);
  const written = own.filter(([name]) => !isEvent(name));
  // The value comes last: a slider without its limits would cut it.
  const bound = written
    .filter(([, parts]) => !isFixed(parts))
    .sort(([a], [b]) => Number(a === 'value') - Number(b === 'value'));
  const reads = bound.map(([, parts]) => reader(parts, loops));
  const names: Attributes = {
    fixed: written.filter(([, parts]) => isFixed(parts)).map(([name, parts]) => [name, parts.join('')]),
    bound: bound.map(([name]) => name),
    answers: events.map(([name]) => name.slice(2)).filter((name) => /^(?:input|change|click)$/.test(name)),
  };
  const inside = children.map((child) => drawNode(child, loops));
  const shape = { tag, names, reads, events, inside, isField: holdsEntry(tag, names.bound) };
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

function reader(parts: Mixed, loops: readonly string[]): Read {
  const reads = parts.map((part) =>
    typeof part === 'string' ? () => part : evaluator(part.expression, loops),
  );
  const [only, more] = reads;
  return only && !more ? only : (scope) => reads.map((read) => text(read(scope))).join('');
}

function evaluator(expression: Expression, loops: readonly string[]): Read {
  switch (expression.kind) {
    case 'literal':
      return () => expression.value;
    case 'not': {
      const read = evaluator(expression.of, loops);
      return (scope) => !read(scope);
    }
    case 'equal': {
      const [left, right] = [evaluator(expression.left, loops), evaluator(expression.right, loops)];
      return (scope) => left(scope) === right(scope);
    }
    case 'path':
      return pathReader(expression.path, loops);
  }
}

/** Most paths are a name of the view or a field of a row, and a page reads thousands of them in a render. */
function pathReader(path: readonly string[], loops: readonly string[]): Read {
  const place = loops.lastIndexOf(path[0] ?? '') + 1;
  const names = place > 0 ? path.slice(1) : path;
  const [outer = '', inner = ''] = names;
  if (names.length === 1) return (scope) => member(scope[place], outer);
  if (names.length === 2) return (scope) => member(member(scope[place], outer), inner);
  return (scope) => names.reduce(member, scope[place]);
}

function member(value: unknown, name: string): unknown {
  return value === null || value === undefined ? undefined : Object(value)[name];
}
