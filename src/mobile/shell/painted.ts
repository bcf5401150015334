/**
 * What a paint wrote, kept apart from what became of it: people type into the page and open parts of it, and scripts fill,
 * filter and translate it. When newer records arrive, only what they change is brought over.
 */
import { patch, patchField } from './patch';

/** It paints itself at every press, so what the page holds of it is no longer what the shell wrote. */
const selfPainted = '[data-course-builder]';

/** The untouched copy of `main`. */
let pristine: Node | undefined;
/** The node on the page for each node of the copy. */
let liveOf = new WeakMap<Node, Node>();

/** Called as soon as `main` is painted, before anything else touches it. */
export function keepPainted(main: Element): void {
  pristine = main.cloneNode(true);
  liveOf = new WeakMap();
  pair(pristine, main);
}

function pair(copy: Node, live: Node): void {
  liveOf.set(copy, live);
  let counterpart = live.firstChild;
  for (let child = copy.firstChild; child && counterpart; child = child.nextSibling) {
    pair(child, counterpart);
    counterpart = counterpart.nextSibling;
  }
}

/** True when the markup says anything new. */
export function bringOver(markup: string): boolean {
  const template = document.createElement('template');
  template.innerHTML = markup;
  return pristine !== undefined && changeChildren(pristine, template.content);
}

/** Elements that say the same stay where they are. What lies between two of them is changed in place or replaced. */
function changeChildren(copy: Node, fresh: Node): boolean {
  const old = [...copy.childNodes];
  let between: Node[] = [];
  let next = 0;
  let hasChanged = false;
  for (const node of [...fresh.childNodes]) {
    const same =
      node instanceof Element ? old.findIndex((one, index) => index >= next && one.isEqualNode(node)) : -1;
    if (same < 0) {
      between.push(node);
      continue;
    }
    if (changeRun(copy, old.slice(next, same), between, old[same])) hasChanged = true;
    between = [];
    next = same + 1;
  }
  return changeRun(copy, old.slice(next), between) || hasChanged;
}

function changeRun(parent: Node, old: readonly Node[], wanted: readonly Node[], before?: Node): boolean {
  const pairs = old.map((node, index) => [node, wanted[index]] as const);
  if (old.length === wanted.length && pairs.every(([node, other]) => isSameThing(node, other))) {
    const changed = pairs.filter(([node, other]) => other && !node.isEqualNode(other));
    for (const [node, other] of changed) if (other) change(node, other);
    return changed.length > 0;
  }
  for (const node of wanted) insert(parent, node, before ?? null);
  for (const node of old) remove(node);
  return true;
}

/** A card may hold an editor that its user has opened, and must not become the card of another record. */
function isSameThing(node: Node, other: Node | undefined): boolean {
  return node.nodeName === other?.nodeName && recordOf(node) === recordOf(other);
}

function recordOf(node: Node): string | null | undefined {
  if (!(node instanceof Element) || !node.matches('article, [data-search]')) return undefined;
  const link = node.matches('[data-params]')
    ? node
    : node.querySelector('[data-inline-params], [data-params]');
  return link?.getAttribute('data-inline-params') ?? link?.getAttribute('data-params');
}

function change(copy: Node, fresh: Node): void {
  const live = liveOf.get(copy);
  if (copy instanceof Element && fresh instanceof Element) {
    if (live instanceof Element && fresh.matches(selfPainted)) {
      patch(live, fresh.innerHTML);
      return;
    }
    for (const name of new Set([...copy.getAttributeNames(), ...fresh.getAttributeNames()])) {
      const value = fresh.getAttribute(name);
      if (copy.getAttribute(name) === value) continue;
      for (const element of [copy, live]) {
        if (!(element instanceof Element)) continue;
        if (value === null) element.removeAttribute(name);
        else element.setAttribute(name, value);
      }
    }
    changeChildren(copy, fresh);
    if (live instanceof Element) patchField(live, copy);
  } else if (copy.nodeValue !== fresh.nodeValue) {
    copy.nodeValue = fresh.nodeValue;
    if (live) live.nodeValue = fresh.nodeValue;
  }
}

function insert(parent: Node, node: Node, before: Node | null): void {
  const live = node.cloneNode(true);
  pair(node, live);
  const place = before && liveOf.get(before);
  const liveParent = liveOf.get(parent);
  liveParent?.insertBefore(live, place?.parentNode === liveParent ? place : null);
  parent.insertBefore(node, before);
}

function remove(node: Node): void {
  const live = liveOf.get(node);
  live?.parentNode?.removeChild(live);
  node.parentNode?.removeChild(node);
}
