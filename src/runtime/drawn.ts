/** What a template hands to Preact. Whatever equals what was drawn the time before is that very node again. */
import { Fragment, h, options, type VNode } from 'preact';
import { type Attributes, writeAttributes } from './attributes';

export type Drawn = VNode<Props> | string | null | undefined;
type Key = string | number;

/** What a template reads: the view, then the current item of each loop around. */
type Scope = readonly unknown[];
export type Read = (scope: Scope) => unknown;

/**
 * `last` is what was drawn in this place the time before, and comes back itself where nothing has changed: so a
 * keystroke pays for what it changes and not for the whole screen.
 */
export type Draw = (scope: Scope, key: Key, last: Drawn) => Drawn;

/** What all elements drawn from one place of the template have in common. */
interface Shape {
  readonly tag: string;
  readonly names: Attributes;
  /** The values of the bound attributes. */
  readonly reads: readonly Read[];
  readonly events: readonly (readonly [name: string, handler: Read])[];
  readonly inside: readonly Draw[];
  /** Somebody may have typed or chosen there, so every render has to look. */
  readonly isField: boolean;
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
  readonly latest: { scope: Scope };
}

const isNode = (drawn: Drawn): drawn is VNode<Props> => typeof drawn === 'object' && drawn !== null;
const none: readonly never[] = [];

export const childrenOf = (drawn: Drawn): readonly Drawn[] => (isNode(drawn) && drawn.props.children) || none;
export const keyOf = (drawn: Drawn): unknown => isNode(drawn) && drawn.key;

/** What the steps answer now; the very list of last time where that is all the same. Runs thousands of times in a render. */
export function renewed<Answer>(
  steps: readonly ((scope: Scope, place: number, last: Answer | undefined) => Answer)[],
  scope: Scope,
  last: readonly Answer[],
): readonly Answer[] {
  let answers: Answer[] | undefined = last.length === steps.length ? undefined : [];
  for (let place = 0, step = steps[0]; step; step = steps[++place]) {
    const answer = step(scope, place, last[place]);
    if (answer !== last[place]) answers ??= last.slice(0, place);
    answers?.push(answer);
  }
  return answers ?? last;
}

export function group(key: Key, children: readonly Drawn[], last: Drawn): Drawn {
  return last && children === childrenOf(last) ? last : h<Props>(Fragment, { key, children });
}

export function element(shape: Shape, scope: Scope, key: Key, last: Drawn): Drawn {
  const before = isNode(last) ? last.props[own] : undefined;
  const latest = before?.latest ?? { scope };
  latest.scope = scope;
  const values = renewed(shape.reads, scope, before?.values ?? none);
  const lastChildren = childrenOf(last);
  const children = renewed<Drawn>(shape.inside, scope, lastChildren);
  if (values === before?.values && children === lastChildren && !shape.isField) return last;

  const props: Record<string, unknown> = { key, children };
  for (const [name, read] of shape.events) props[name] = listener(read, latest);
  const drawn = h<Props>(shape.tag, props);
  drawn.props[own] = { names: shape.names, values, latest };
  return drawn;
}

function listener(read: Read, latest: Own['latest']): (event: Event) => void {
  return (event) => {
    const handler = read(latest.scope);
    if (typeof handler === 'function') handler(event);
  };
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
