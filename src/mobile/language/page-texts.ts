/** Rewrites the texts of the page, and remembers what the screens wrote so that it can be put back. */

type Rewrite = (element: Element, source: string) => string;

interface Written {
  readonly source: string;
  readonly output: string;
}

const attributes = ['aria-label', 'placeholder', 'title'];
const withAttributes = attributes.map((name) => `[${name}]`).join();
/** What people wrote, what is no language, and the switch, which reads the same in both. */
const leftAlone =
  'script, style, textarea, [contenteditable], .icon, .attempt-text, [data-no-translate], [data-language-switch]';

const written = new WeakMap<Text | Attr, Written>();
let observer: MutationObserver | undefined;

/** Rewrites the page now and, until the next call, whatever changes in it. Without `rewrite` the sources come back. */
export function rewritePage(rewrite?: Rewrite): void {
  // Nothing was ever rewritten: a page that stays Vietnamese pays nothing.
  if (!rewrite && !observer) return;
  observer?.disconnect();
  observer = undefined;
  rewriteTree(document.body ?? document.documentElement, rewrite ?? ((_, source) => source));
  if (!rewrite) return;
  observer = new MutationObserver((changes, self) => {
    for (const node of new Set(changes.flatMap(changedNodes)))
      if (node.isConnected) rewriteTree(node, rewrite);
    // Our own writes.
    self.takeRecords();
  });
  // The whole document: dialogs hang outside the app's element.
  observer.observe(document.documentElement, {
    subtree: true,
    childList: true,
    characterData: true,
    attributeFilter: [...attributes, 'data-no-translate'],
  });
}

function changedNodes({ type, target, addedNodes }: MutationRecord): Node[] {
  return type === 'childList' ? [...addedNodes] : [target];
}

function rewriteTree(root: Node, rewrite: Rewrite): void {
  if (root instanceof Text) rewriteText(root, rewrite);
  if (!(root instanceof Element)) return;
  const texts = document.createTreeWalker(root, NodeFilter.SHOW_TEXT);
  for (let node = texts.nextNode(); node instanceof Text; node = texts.nextNode()) rewriteText(node, rewrite);
  for (const element of [root, ...root.querySelectorAll(withAttributes)]) {
    for (const name of attributes) {
      const attribute = element.getAttributeNode(name);
      if (attribute) write(attribute, (source) => rewrite(element, source));
    }
  }
}

function rewriteText(node: Text, rewrite: Rewrite): void {
  // Most nodes are the white space between tags.
  const parent = node.data.trim() && node.parentElement;
  if (!parent || parent.closest(leftAlone)) return;
  write(node, (source) => {
    const output = rewrite(parent, source);
    // Without a value an option submits its text, and what is stored stays Vietnamese.
    if (parent instanceof HTMLOptionElement && !parent.hasAttribute('value'))
      parent.setAttribute('value', parent.value);
    return output;
  });
}

function write(node: Text | Attr, rewrite: (source: string) => string): void {
  const shown = node.nodeValue ?? '';
  const last = written.get(node);
  // Any other text than our last is the screen's, and the new source.
  const source = last?.output === shown ? last.source : shown;
  const output = rewrite(source);
  if (output !== shown) node.nodeValue = output;
  if (output !== source) written.set(node, { source, output });
  else if (last) written.delete(node);
}
