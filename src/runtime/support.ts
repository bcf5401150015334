import { render } from 'preact';
import { fields } from '../common/record';
import { carriedModule, compileAhead, markupOf } from './carried';
import { watchFields } from './fields';
import { DCLogic, type Props } from './logic';
import { compile } from './render';
import { parseTemplate } from './template';

const style = document.createElement('style');
style.textContent = 'x-dc{display:none!important}doc-page:not(:defined){visibility:hidden}';
document.head.append(style);

/** Scripts and style sheets that have loaded or failed. */
const settled = new WeakSet<EventTarget>();
for (const type of ['load', 'error'])
  document.addEventListener(type, ({ target }) => target && settled.add(target), true);

// A page is drawn once its scripts have run, unless it says earlier that it can do without them for now.
let isBegun = false;
for (const type of ['x-dc-ready', 'DOMContentLoaded']) document.addEventListener(type, begin);

document.addEventListener('x-dc-needs', (event) => {
  if (event instanceof CustomEvent) compileAhead(String(event.detail));
});

async function begin(): Promise<void> {
  const page = document.querySelector('x-dc');
  if (!page || isBegun) return;
  isBegun = true;
  await fillHead(page.querySelector(':scope > helmet'));
  show(page);
}

/** Moves the nodes as they are: a script made anew would run twice. Resolves when all of them have loaded or failed. */
async function fillHead(helmet: Element | null): Promise<void> {
  const { head } = document;
  const loading: Node[] = [];
  for (const node of [...(helmet?.childNodes ?? [])]) {
    const isSheet = node instanceof HTMLLinkElement && node.relList.contains('stylesheet');
    if ('moveBefore' in head && typeof head.moveBefore === 'function') head.moveBefore(node, null);
    else {
      head.append(node);
      // Older browsers load a style sheet again in its new place.
      if (isSheet) settled.delete(node);
    }
    const isLate = isSheet || (node instanceof HTMLScriptElement && node.async);
    if (isLate && !settled.has(node)) loading.push(node);
  }
  helmet?.remove();
  const settling = loading.map(
    (node) =>
      new Promise((done) => {
        node.addEventListener('load', done);
        node.addEventListener('error', done);
      }),
  );
  await Promise.all(settling);
}

function show(page: Element): void {
  const template = page.querySelector('script[type="text/x-dc-template"]');
  const source = document.querySelector<HTMLScriptElement>('script[data-dc-script]');
  const nodes = parseTemplate(template ? markupOf(template.textContent ?? '') : page.innerHTML);
  let draw = compile(nodes);
  const logic = logicOf(source);

  const root = document.createElement('div');
  root.id = 'dc-root';
  page.replaceWith(root);
  let host = hostIn(root);
  let view = {};
  const renders = DCLogic.mount(logic, (typedInto) => {
    const values = logic.renderVals(typedInto);
    view = Object.assign(typedInto ? view : { ...logic.props }, values);
    const content = draw(view, typedInto && [...new Set([...typedInto, ...Object.keys(values)])]);
    try {
      render(content, host);
    } catch (error) {
      // Preact fails when another script has moved one of its elements. Drawing the page afresh recovers from that.
      console.error(error);
      host = hostIn(root);
      draw = compile(nodes);
      render(draw(view), host);
    }
  });
  watchFields(renders);
  addEventListener('pagehide', ({ persisted }) => persisted || logic.componentWillUnmount());
}

function hostIn(root: Element): Element {
  const host = document.createElement('div');
  host.className = 'sc-host';
  root.replaceChildren(host);
  return host;
}

function logicOf(script: HTMLScriptElement | null): DCLogic {
  const props = propsOf(script?.dataset.props);
  if (!script) return new DCLogic(props);
  const Component = new Function('DCLogic', 'require', `${script.text}\nreturn Component;`)(
    DCLogic,
    carriedModule,
  );
  return new Component(props);
}

/** Members that begin with `$` are for an authoring tool. */
function propsOf(json = ''): Props {
  try {
    return Object.fromEntries(
      Object.entries(fields(JSON.parse(json))).filter(([name]) => !name.startsWith('$')),
    );
  } catch {
    return {};
  }
}
