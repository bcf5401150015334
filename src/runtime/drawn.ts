/** What a template hands to Preact. Whatever equals what was drawn the time before is that very node again. */
import { Fragment, h, options, type VNode } from 'preact';
import { type Attributes, writeAttributes } from './attributes';

export type Key = string | number;
export type Drawn = VNode<Props> | string | null | undefined;

/** What all elements drawn from one place of the template have in common. */
interface Shape {
  readonly tag: string;
  readonly names: Attributes;
  readonly events: readonly string[];
  /** Somebody may have typed or chosen there, so every render has to look. */
  readonly isField: boolean;
}

interface Content {
  readonly values: readonly unknown[];
  readonly handlers: readonly unknown[];
  readonly children: readonly Drawn[];
}

// Preact's own way with attributes sets properties, resets whole styles and takes "false" for true. It passes over
// symbols, so the attributes travel under one and are written here, before the element enters the document.
const own = Symbol('own');

interface Props {
  children?: readonly Drawn[];
  [own]?: Own;
}

interface Own {
  readonly names: Attributes;
  readonly values: readonly unknown[];
  /** Every render makes new handlers. The element's listeners look them up here, so that alone changes nothing. */
  readonly latest: { handlers: readonly unknown[] };
}

const isNode = (drawn: Drawn): drawn is VNode<Props> => typeof drawn === 'object' && drawn !== null;
const none: readonly Drawn[] = [];

export const childrenOf = (drawn: Drawn): readonly Drawn[] => (isNode(drawn) && drawn.props.children) || none;
export const keyOf = (drawn: Drawn): unknown => isNode(drawn) && drawn.key;

export function group(key: Key, children: readonly Drawn[], last: Drawn): Drawn {
  return last && areSame(children, childrenOf(last)) ? last : h<Props>(Fragment, { key, children });
}

export function element(shape: Shape, key: Key, { values, handlers, children }: Content, last: Drawn): Drawn {
  const before = isNode(last) ? last.props[own] : undefined;
  const latest = before?.latest ?? { handlers };
  latest.handlers = handlers;
  if (before && !shape.isField && areSame(values, before.values) && areSame(children, childrenOf(last)))
    return last;
  const props: Record<string, unknown> = { key, children };
  shape.events.forEach((name, place) => {
    props[name] = (event: Event) => {
      const handler = latest.handlers[place];
      if (typeof handler === 'function') handler(event);
    };
  });
  const drawn = h<Props>(shape.tag, props);
  drawn.props[own] = { names: shape.names, values, latest };
  return drawn;
}

function areSame(now: readonly unknown[], before: readonly unknown[]): boolean {
  return now.length === before.length && now.every((value, place) => value === before[place]);
}

interface Placed {
  readonly props: Props;
  /** Where Preact keeps the element for its add-ons. */
  readonly __e: Element;
}

function isPlaced(node: object): node is Placed {
  return 'type' in node && typeof node.type === 'string';
}

options.diffed = (node) => {
  const attributes = isPlaced(node) && node.props[own];
  if (!attributes) return;
  try {
    writeAttributes(node.__e, attributes.names, attributes.values);
  } catch (error) {
    console.error(error);
  }
};
