/** Logic and templates that a document carries as named, inert text. They cost nothing until they are asked for. */
import { parseTemplate, type TemplateNode } from './template';

const evaluated = new Map<string, unknown>();

/** The `require` of a page's logic: runs a `text/x-dc-module` script once and answers its exports. */
export function carriedModule(name: string): unknown {
  if (!evaluated.has(name)) {
    const module = { exports: {} };
    compiled(name)(module, carriedModule);
    evaluated.set(name, module.exports);
  }
  return evaluated.get(name);
}

/**
 * For a page that knows, while it is being read, that it will need the module. A browser compiles a script with an address
 * on another thread, so the text is given one. The first render waits for it as for any deferred script.
 */
export function compileAhead(name: string): void {
  const code = ['document.currentScript.run=(function(module,require){', carried('module', name), '\n})'];
  const address = URL.createObjectURL(new Blob(code, { type: 'text/javascript' }));
  document.write(`<script defer src="${address}" data-compiles="${name}"></script>`);
  addEventListener('load', () => URL.revokeObjectURL(address), { once: true });
}

function compiled(name: string) {
  const ahead = document.querySelector(`script[data-compiles="${name}"]`);
  return ahead && 'run' in ahead && typeof ahead.run === 'function'
    ? ahead.run
    : new Function('module', 'require', carried('module', name));
}

/** What `<sc-include name="…"/>` stands for: a `text/x-dc-include` script. */
export function carriedTemplate(name: string): readonly TemplateNode[] {
  return parseTemplate(markupOf(carried('include', name)));
}

/** Inside a script, an end tag of a script is written with a backslash. */
export function markupOf(text: string): string {
  return text.replace(/<\\\/(script)/gi, '</$1');
}

/** A long text stands in several scripts of one name. */
function carried(kind: 'module' | 'include', name: string): string {
  const pieces = document.querySelectorAll(`script[type="text/x-dc-${kind}"][data-name="${name}"]`);
  if (pieces.length === 0) throw new Error(`The document carries no ${kind} "${name}".`);
  return Array.from(pieces, (piece) => piece.textContent).join('');
}
