import { type ComponentChild, Fragment, h, options } from 'preact';
import { fields, list } from '../common/record';
import { text } from '../common/text';
import { type Attributes, writeAttributes } from './attributes';
import { carriedTemplate } from './carried';
import type { Expression } from './expression';
import {
  isElement,
  isHint,
  loopVariable,
  type Mixed,
  type TemplateElement,
  type TemplateNode,
} from './template';

/** What a template reads: the view, then the current item of each loop around. */
type Scope = readonly unknown[];
type Read = (scope: Scope) => unknown;
type Draw = (scope: Scope, key: string | number) => ComponentChild;

/** Makes the template ready once; the returned function draws it from a view as often as the page changes. */
export function compile(nodes: readonly TemplateNode[]): (view: object) => ComponentChild {
  const draw = drawAll(nodes, []);
  return (view) => h(Fragment, null, draw([view]));
}

/** Every node keeps its place among its siblings, so that a hidden screen never lends its elements to another. */
function drawAll(
  nodes: readonly TemplateNode[],
  loops: readonly string[],
): (scope: Scope) => ComponentChild[] {
  const draws = nodes.map((node) => drawNode(node, loops));
  return (scope) => draws.map((draw, place) => draw(scope, place));
}

function drawNode(node: TemplateNode, loops: readonly string[]): Draw {
  if (!isElement(node)) return drawText(node, loops);
  if (node.tag === 'sc-if') return drawCondition(node, loops);
  if (node.tag === 'sc-for') return drawLoop(node, loops);
  if (node.tag === 'sc-include') return drawIncluded(node, loops);
  return isFixed(node) ? drawOnce(node) : drawElement(node, loops);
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
  return (scope, key) => {
    if (!draw) {
      const [only, more] = block.children;
      if (isElement(only) && !more) draw = drawNode(only, loops);
      else {
        const inside = drawAll(block.children, loops);
        draw = (scope, key) => h(Fragment, { key }, inside(scope));
      }
    }
    return draw(scope, key);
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
  return (scope, key) => (shows(scope) ? inside(scope, key) : null);
}

function drawLoop(block: TemplateElement, loops: readonly string[]): Draw {
  const items = reader(block.attributes.get('list') ?? [], loops);
  const row = drawInside(block, [...loops, loopVariable(block)]);
  return (scope, key) => {
    const rows = list(items(scope)).map((item, place) => row([...scope, item], rowKey(item) ?? place));
    return h(Fragment, { key }, rows);
  };
}

/** A row keeps its elements, and what someone has typed there, when the list around it changes. */
function rowKey(item: unknown): string | undefined {
  const { id, key, uid } = fields(item);
  const own = [id, key, uid].find((name) => name !== undefined && name !== null && name !== '');
  return own === undefined ? undefined : `=${own}`;
}

/** Draws a part without bindings once; Preact passes over a component that comes back unchanged. */
function drawOnce(element: TemplateElement): Draw {
  const draw = drawElement(element, []);
  const large = element.children.some(isElement);
  let drawn: ComponentChild;
  let drawnFor: string | number | undefined;
  return (scope, key) => {
    if (key !== drawnFor) {
      drawn = large ? h(Fragment, { key }, draw(scope, key)) : draw(scope, key);
      drawnFor = key;
    }
    return drawn;
  };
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
  const inside = drawAll(children, loops);
  return (scope, key) => {
    const props: Record<string, unknown> = { key };
    for (const [name, read] of events) props[name] = read(scope);
    const drawn = h(tag, props, inside(scope));
    if (isDrawn(drawn)) drawn.props[attributesOf] = { names, values: reads.map((read) => read(scope)) };
    return drawn;
  };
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

// Preact's own way with attributes sets properties, resets whole styles and takes "false" for true. It passes over
// symbols, so the attributes travel under one and are written here, before the element enters the document.
const attributesOf = Symbol('attributes');

interface DrawnElement {
  readonly props: { [attributesOf]?: { readonly names: Attributes; readonly values: readonly unknown[] } };
  /** Where Preact keeps the element for its add-ons. */
  readonly __e: Element;
}

function isDrawn(node: object): node is DrawnElement {
  return 'type' in node && typeof node.type === 'string';
}

options.diffed = (node) => {
  const attributes = isDrawn(node) && node.props[attributesOf];
  if (!attributes) return;
  try {
    writeAttributes(node.__e, attributes.names, attributes.values);
  } catch (error) {
    console.error(error);
  }
};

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
  const [first = '', second = ''] = path;
  const place = loops.lastIndexOf(first) + 1;
  const names = place > 0 ? path.slice(1) : path;
  if (names.length === 0) return (scope) => scope[place];
  if (names.length === 1) {
    const name = place > 0 ? second : first;
    return (scope) => member(scope[place], name);
  }
  return (scope) => names.reduce(member, scope[place]);
}

function member(value: unknown, name: string): unknown {
  return value === null || value === undefined ? undefined : Object(value)[name];
}
